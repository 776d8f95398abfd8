// Buys several of one good, for receipts or for the player's pledges to his club.
#pragma once

#include "Classes/Data/RewardKinds.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountStepper.h"

class ItemBatchBuyPopFrame : public BaseFrame {
public:
    ItemBatchBuyPopFrame();
    static ItemBatchBuyPopFrame* Instance() { return single<ItemBatchBuyPopFrame>(); }

    // From Best3Shop or GuildShop, with so many to begin with.
    void BuyItem(int shop, uint16_t item, uint16_t count);
    // How the club's shop is asked: its own feature says so.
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
        int64_t held = 0;   // of the currency
        int allowed = 0;    // purchases, by the shop's limit or the room in the bag
        int mostItems = 0;  // that anybody can have
    };
    Offer offer() const;
    void showTotal();
    void buy();

    int m_shop = 0;
    uint16_t m_item = 0;
    int m_first = 1;
    CountStepper m_count;
};
