// The screens of the bag and of rewards, as the player's items call them; and the item shop, which isn't
// built yet.
#pragma once

#include "Classes/UI/Bag/AutoOpenGiftPopFrame.h"
#include "Classes/UI/Bag/BagFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemInfoAlertFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"

void InstallBag();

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
