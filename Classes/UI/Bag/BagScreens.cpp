#include "Classes/UI/Bag/BagScreens.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"

namespace {

enum : uint32_t { TextThreeADay = 42017 };

// `automatic`: the gift was opened by `ItemGifts::AutoOpenGift`.
void showGift(const MSG_RESP_GETITEMGIFT& gift, bool automatic) {
    auto* list = AutoOpenGiftPopFrame::Instance();
    if (automatic && (BagFrame::Instance()->IsShow() || list->IsShow())) {
        BagFrame::Instance()->SetPopFrame(list);
        return list->GoShowItem(gift);
    }
    playerItemGifts->autoOpening = false;
    GetRewardFrame::Instance()->GoShowItem(gift);
}

void installQuestions() {
    // The OK button shows how many the player has of the item that helps.
    const auto showUses = [](int question, uint16_t item, uint32_t label) {
        Alerts::shown(question, [=](const AlertArgs&) {
            if (int uses = playerItemUse->CanUseItem(item))
                AlertFrame::Instance()->SetBtnLabel(nameAndCount(GetTextInfo(label), uses));
        });
    };
    showUses(AlertTasksPause, NewTaskSlip, Texts::Refresh);
    showUses(AlertBuyHeroPlace, HeroPlaceItem, Texts::Open);
    Alerts::shown(AlertItemUse, [](int /*target*/, int value) {
        if (value == NewTaskSlip) AlertFrame::Instance()->SetNote(GetTextInfo(TextThreeADay));
        playerItemUse->SetPendingUse(ItemUse::itemOf(value));
    });
}

}  // namespace

void InstallBag() {
    installQuestions();
    ItemNews::cellsBought.listen([] {
        if (BagFrame::Instance()->IsShow()) BagFrame::Instance()->RespAddItemGrid();
    });
    ItemNews::used.listen([](const MSG_RESP_USEITEMINFO& m) {
        playerNotices->tell([=] { ItemInfoAlertFrame::Instance()->RespUseItemInfo(m); });
    });
    ItemNews::giftOpened.listen(showGift);
    // The window with the reward opens the shop again.
    ItemNews::drawn.listen([](auto& m) {
        Screens::close("ItemShopFrame", false);
        GetRewardFrame::Instance()->GoShowItemLottery(m);
    });
    ItemNews::specialDrawn.listen([](auto& m) {
        Screens::close("ItemShopFrame", false);
        GetRewardFrame::Instance()->GoShowSepcialItemLottery(m);
    });
    Screens::add("BagFrame", [] { return BagFrame::Instance(); });
    Screens::add("GetRewardFrame", [] { return GetRewardFrame::Instance(); });
    Screens::add("ItemInfoAlertFrame", [] { return ItemInfoAlertFrame::Instance(); });
    Screens::add("ItemInfoPopFrame", [] { return ItemInfoPopFrame::Instance(); });
    Screens::add("AutoOpenGiftPopFrame", [] { return AutoOpenGiftPopFrame::Instance(); });
    Screens::add("ItemUsePopFrame", [] { return ItemUsePopFrame::Instance(); });
    Screens::add("ItemBatchBuyPopFrame", [] { return ItemBatchBuyPopFrame::Instance(); });
    CItemMgr::onCountChanged([](ItemInfo) {
        if (BagFrame::Instance()->IsShow()) BagFrame::Instance()->newShow();
    });
}
