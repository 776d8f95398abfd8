#include "Classes/UI/Bag/BagScreens.h"

#include "Classes/Platform/base/NotBuilt.h"

void BagFrame::RespAddItemGrid() { NOT_BUILT("BagFrame::RespAddItemGrid"); }
void AutoOpenGiftPopFrame::GoShowItem(const Message&) { NOT_BUILT("AutoOpenGiftPopFrame::GoShowItem"); }
void GetRewardFrame::GoShowItem(const Message&) { NOT_BUILT("GetRewardFrame::GoShowItem"); }
void GetRewardFrame::GoShowItemLottery(const Message&) { NOT_BUILT("GetRewardFrame::GoShowItemLottery"); }
void GetRewardFrame::GoShowSepcialItemLottery(const Message&) {
    NOT_BUILT("GetRewardFrame::GoShowSepcialItemLottery");
}
void ItemInfoAlertFrame::RespUseItemInfo(const Message&) { NOT_BUILT("ItemInfoAlertFrame::RespUseItemInfo"); }
void ItemInfoPopFrame::Show(int, uint16_t, int, const std::vector<int32_t>&) {
    NOT_BUILT("ItemInfoPopFrame::Show");
}
void ItemShopFrame::RespShopItem() { NOT_BUILT("ItemShopFrame::RespShopItem"); }
void ItemShopFrame::RespItemLottery(const Message&) { NOT_BUILT("ItemShopFrame::RespItemLottery"); }
void ItemShopFrame::RespSpecialItem() { NOT_BUILT("ItemShopFrame::RespSpecialItem"); }
void ItemShopFrame::ReqSepcialLotteryItem() { NOT_BUILT("ItemShopFrame::ReqSepcialLotteryItem"); }
void ItemShopFrame::Update() { NOT_BUILT("ItemShopFrame::Update"); }
