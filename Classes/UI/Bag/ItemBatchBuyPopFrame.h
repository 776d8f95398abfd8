// Asks how many of a good to buy: for receipts, or for pledges in the guild's shop.
#pragma once

#include <functional>

#include "Classes/Data/RewardKinds.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountStepper.h"

class ItemBatchBuyPopFrame : public BaseFrame {
public:
    ItemBatchBuyPopFrame();
    static ItemBatchBuyPopFrame* Instance() { return single<ItemBatchBuyPopFrame>(); }

    // Opens for a good of `Best3Shop` or `GuildShop` (ItemShops.h), unless the player has no room for it.
    // `count` is chosen at first.
    void BuyItem(int shop, uint16_t item, uint16_t count);
    // Sets the function that buys from the guild's shop.
    static void onGuildShop(std::function<void(uint16_t item, int count)> buy);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    bool _checkBuyItemValid(int shop, uint16_t item, int count) const;
    // How its shop sells the good.
    struct Offer {
        int price = 0;  // of one purchase
        E_RewardType currency{};
        int64_t held = 0;   // how much of the currency the player has
        int allowed = 0;    // most purchases: the shop's daily limit, or what the bag can hold
        int mostItems = 0;  // how many pieces a player can have
    };
    Offer currentOffer() const;
    void showTotal();
    void buy();

    int m_shop = 0;
    uint16_t m_item = 0;  // 0: none yet; otherwise the tables have this item
    int m_first = 1;      // the number that is chosen at first
    CountStepper m_count;
};
