#include "Classes/UI/Bag/BagScreens.h"

#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Platform/base/NotBuilt.h"
#include "Classes/UI/Base/Screens.h"

void InstallBag() {
    Screens::add("BagFrame", [] { return BagFrame::Instance(); });
    Screens::add("GetRewardFrame", [] { return GetRewardFrame::Instance(); });
    Screens::add("ItemInfoAlertFrame", [] { return ItemInfoAlertFrame::Instance(); });
    Screens::add("ItemInfoPopFrame", [] { return ItemInfoPopFrame::Instance(); });
    Screens::add("AutoOpenGiftPopFrame", [] { return AutoOpenGiftPopFrame::Instance(); });
    CItemMgr::onItem([](ItemInfo) {
        if (BagFrame::Instance()->IsShow()) BagFrame::Instance()->newShow();
    });
}

void ItemShopFrame::RespShopItem() { NOT_BUILT("ItemShopFrame::RespShopItem"); }
void ItemShopFrame::RespItemLottery(const Message&) { NOT_BUILT("ItemShopFrame::RespItemLottery"); }
void ItemShopFrame::RespSpecialItem() { NOT_BUILT("ItemShopFrame::RespSpecialItem"); }
void ItemShopFrame::ReqSepcialLotteryItem() { NOT_BUILT("ItemShopFrame::ReqSepcialLotteryItem"); }
void ItemShopFrame::Update() { NOT_BUILT("ItemShopFrame::Update"); }
