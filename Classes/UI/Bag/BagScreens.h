// The screens of the bag, of rewards and of the item shop, as the player's items call them. Not built yet.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class Message;

class BagFrame : public BaseFrame {
public:
    static BagFrame* Instance() { return single<BagFrame>(); }
    void RespAddItemGrid();  // more places

    BagFrame() : BaseFrame("Bag.xml") {}
};

// Lists what came out of gifts that are opened one after the other.
class AutoOpenGiftPopFrame : public BaseFrame {
public:
    static AutoOpenGiftPopFrame* Instance() { return single<AutoOpenGiftPopFrame>(); }
    void GoShowItem(const Message& gift);

    AutoOpenGiftPopFrame() : BaseFrame("AutoOpenGiftPop.xml") {}
};

// Presents what was won.
class GetRewardFrame : public BaseFrame {
public:
    static GetRewardFrame* Instance() { return single<GetRewardFrame>(); }
    void GoShowItem(const Message& gift);
    void GoShowItemLottery(const Message& draw);
    void GoShowSepcialItemLottery(const Message& draw);

    GetRewardFrame() : BaseFrame("GetReward.xml") {}
};

// What the use of an item gave.
class ItemInfoAlertFrame : public BaseFrame {
public:
    static ItemInfoAlertFrame* Instance() { return single<ItemInfoAlertFrame>(); }
    void RespUseItemInfo(const Message& result);

    ItemInfoAlertFrame() : BaseFrame("ItemInfoAlert.xml") {}
};

enum { ItemInfoOwned = 1 };  // with how many there are

class ItemInfoPopFrame : public BaseFrame {
public:
    static ItemInfoPopFrame* Instance() { return single<ItemInfoPopFrame>(); }
    void Show(int kind, uint16_t item, int count, const std::vector<int32_t>& values);

    ItemInfoPopFrame() : BaseFrame("ItemInfoPop.xml") {}

private:
    using BaseFrame::Show;
};

class ItemShopFrame : public BaseFrame {
public:
    static ItemShopFrame* Instance() { return single<ItemShopFrame>(); }
    void RespShopItem();
    void RespItemLottery(const Message& draw);
    void RespSpecialItem();
    void ReqSepcialLotteryItem();
    void Update();  // its countdowns

    ItemShopFrame() : BaseFrame("ItemShop.xml") {}
};
