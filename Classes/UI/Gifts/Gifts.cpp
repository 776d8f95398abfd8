// Installs the screens of gift bags and limited packs.
#include "Classes/Logic/Gifts/GiftTasks.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Gifts/GiftBagFrame.h"
#include "Classes/UI/Gifts/LimPackAlertFrame.h"
#include "Classes/UI/Gifts/LimPackFrame.h"

namespace {

// Called when the player has agreed to pay. `gift`: the pack's id. Its options are numbered from 1.
bool buy(int gift, uint8_t option) {
    if (!limitedPacks->isActive() || limitedPacks->LimPackIsTimeOut(gift)) {
        say(Texts::Over);
        return false;
    }
    RequestTriggerGiftBuy(uint16_t(gift), option);
    return true;
}

// What happens when the player buys a pack in this window. The pack may have expired while he was asked
// whether to pay.
template <class Screen>
PaidAction buyFrom() {
    PaidAction action;
    action.run = buy;
    action.closed = [](const PaidArgs&) {
        if (limitedPacks->isActive()) Screen::Instance()->RefreshBtn();
    };
    action.back = [](const PaidArgs& args) {
        if (!limitedPacks->isActive()) return say(Texts::Over);
        const int gift = int(args[0]);  // id of the pack
        if (limitedPacks->LimPackIsTimeOut(gift)) return LimPackFrame::Instance()->Show();
        Screen::Instance()->ShowFrame();
    };
    return action;
}

}  // namespace

void InstallGiftScreens() {
    Screens::add("GiftBagFrame", [] { return GiftBagFrame::Instance(); });
    GiftTasks::pagesChanged.listen([] { GiftBagFrame::Instance()->Refresh(); });
    GiftTasks::pageChanged.listen([](uint8_t mark) { GiftBagFrame::Instance()->RefreshMark(mark); });
    PlayerHub::on(PlayerHub::Tick::GiftBag, [](float) { GiftBagFrame::Instance()->Update(); });

    Screens::add("LimPackFrame", [] { return LimPackFrame::Instance(); });
    Screens::add("LimPackAlertFrame", [] { return LimPackAlertFrame::Instance(); });
    LimitedPacks::changed.listen([] {
        LimPackFrame::Instance()->Refresh();
        LimPackAlertFrame::Instance()->Refresh();
    });
    PlayerHub::on(PlayerHub::Tick::LimitedPacks, [](float seconds) {
        limitedPacks->_UpdateLimPackTime(seconds);
        LimPackFrame::Instance()->Update();
        LimPackAlertFrame::Instance()->Update();
    });
    PaidActions::on(PayTriggerGift, buyFrom<LimPackFrame>());
    PaidActions::on(PayTriggerGiftPopup, buyFrom<LimPackAlertFrame>());
    Notices::on(Notices::LimitedPack, [] { return LimPackAlertFrame::Instance()->CheckToShow(); });
}
