#include "Classes/Logic/Start/Start.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Logic/Start/Connection.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/device/PlatformImpl.h"

namespace {

// Opens the live chat, which is in Chinese, or a page where players of other languages report a problem.
void openSupport(const AlertArgs&) {
    if (g_Lang == Language::NoneYet || g_Lang == Language::Chinese)
        PlatformImpl::getInstance()->BrowserToJump(clientConfig().liveChat);
    else
        PlatformImpl::getInstance()->OpenGrowserSkip(clientConfig().submitBug);
}

}  // namespace

void InstallStart() {
    InstallConnection();
    InstallPlayerReplies();
    InstallAccount();

    for (int kind : {AlertConnectionLost, AlertWaitAndRetry})
        Alerts::ok(kind, [](const AlertArgs&) { LoginAgain(); });
    Alerts::ok(AlertAccountLocked, openSupport);
    Alerts::ok(AlertClientRefused, [](const AlertArgs&) { GameLogic::Instance()->Exit(); });

    // Handled at once, so that a second purchase in the same frame counts, too.
    javaEvents().purchaseVerified = [](int product) {
        GetMainPlayer()->OnVerifyPurchaseBack(product);
        GetMainPlayer()->DoVerifyPurchaseBack();
    };
    PlayerHub::on(PlayerHub::Tick::SceneSkins, [](float seconds) { sceneSkins->update(seconds); });
}
