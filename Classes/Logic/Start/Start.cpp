#include "Classes/Logic/Start/Start.h"

#include "Classes/Auth/AuthManager.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Logic/Start/Connection.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Login/LoginFrame.h"

namespace {

// With a configuration asked for anew, but the model as it is: nobody was logged in yet.
void connectAgain(const AlertArgs&) {
    if (IsVelmoraVersion()) return LoginFrame::Instance()->VelmoraLogin();
    GameLogic::Instance()->SetConSrvStep(ConnectNone, true);
    GameLogic::Instance()->LoginByAccount();
}

void support(const AlertArgs&) {
    if (g_Lang <= 1)
        PlatformImpl::getInstance()->BrowserToJump(clientConfig().liveChat);
    else
        PlatformImpl::getInstance()->OpenGrowserSkip(clientConfig().submitBug);
}

}  // namespace

void InstallStart() {
    InstallConnection();
    InstallPlayerReplies();
    InstallAccount();
    InstallHome();
    InstallSpells();

    for (int kind : {1, 40}) Alerts::ok(kind, [](const AlertArgs&) { LoginAgain(); });
    for (int kind : {7, 8, 12}) Alerts::ok(kind, connectAgain);
    for (int kind : {33, 35}) Alerts::ok(kind, [](const AlertArgs&) { PartnerLogout(); });
    Alerts::ok(11, support);
    Alerts::ok(34, [](const AlertArgs&) { GameLogic::Instance()->Exit(); });

    // Each at once: a second one in the same frame counts, too.
    javaEvents().purchaseVerified = [](int product) {
        GetMainPlayer()->OnVerifyPurchaseBack(product);
        GetMainPlayer()->DoVerifyPurchaseBack();
    };
    PlayerHub::on(PlayerHub::Tick::SceneSkins, [](float seconds) { sceneSkins->update(seconds); });
}
