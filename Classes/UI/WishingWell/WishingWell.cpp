// Installs the wishing well, and handles its messages.
#include "Classes/Logic/WishingWell/WishingWell.h"

#include "Classes/Data/WishingWellTable.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/WishingWell/WishingWellFrame.h"
#include "Classes/UI/WishingWell/WishingWellSelectFrame.h"

namespace {

constexpr uint32_t TextWell = 40022;

void listen() {
    Messages::on<MSG_RESP_WISHING_WELL_THEME>([](auto& m) {
        wishingWell->Server_RespWishingWellTheme(m);
        WishingWellFrame::Instance()->Refresh();
        ActivityExFrame::Instance()->refreshLinkTabs();
    });
    Messages::on<MSG_RESP_WISHING>([](auto& m) {
        wishingWell->Server_RespWishingWellWishing(m);
        WishingWellFrame::Instance()->RespWishingWellWishing(m);
        ActivityExFrame::Instance()->refreshLinkTabs();
    });
    Messages::on(*wishingWell, &WishingWell::Server_RespWishingWellRewards);
}

}  // namespace

void InstallWishingWell() {
    Screens::add("WishingWellFrame", [] { return WishingWellFrame::Instance(); });
    Screens::add("WishingWellSelectFrame", [] { return WishingWellSelectFrame::Instance(); });
    ActivityExFrame::lead(WellTab, {TextWell, "WishingWellFrame", [] { return wishingWell->hasNews(); }});
    listen();
    PlayerHub::onTick([](float seconds) {
        // Also runs while the window is closed, since the fair shows when the box can be opened.
        if (wishingWell->update(seconds)) wishingWell->request();
        WishingWellFrame::Instance()->Update();
    });
    PlayerHub::onNewDay([] {
        wishingWell->forget();
        wishingWell->request();
    });
    EventHelpFrame::wishingWellText = [] {
        const auto* theme = wishingWellTable().GetWishingWellTheme(wishingWell->theme().theme);
        return wishingWell->isOpen() && theme ? uint32_t(theme->Text1) : 0;
    };
}
