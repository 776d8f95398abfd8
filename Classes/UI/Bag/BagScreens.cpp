#include "Classes/UI/Bag/BagScreens.h"

#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Platform/base/Screens.h"

void InstallBag() {
    Screens::add("BagFrame", [] { return BagFrame::Instance(); });
    Screens::add("GetRewardFrame", [] { return GetRewardFrame::Instance(); });
    Screens::add("ItemInfoAlertFrame", [] { return ItemInfoAlertFrame::Instance(); });
    Screens::add("ItemInfoPopFrame", [] { return ItemInfoPopFrame::Instance(); });
    Screens::add("AutoOpenGiftPopFrame", [] { return AutoOpenGiftPopFrame::Instance(); });
    Screens::add("ItemUsePopFrame", [] { return ItemUsePopFrame::Instance(); });
    Screens::add("ItemBatchBuyPopFrame", [] { return ItemBatchBuyPopFrame::Instance(); });
    CItemMgr::onItem([](ItemInfo) {
        if (BagFrame::Instance()->IsShow()) BagFrame::Instance()->newShow();
    });
}
