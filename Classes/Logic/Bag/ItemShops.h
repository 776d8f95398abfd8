// The item shops: what they offer, what was bought today, and the times of the draws.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Classes/Data/ItemFiles.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/BagMessages.h"

// The shops, each with the currency that it takes. `GuildShop` isn't handled here, but in the guild's own
// screens.
enum PROPS_SHOP_TYPE {
    PropsShop = 11,  // thanks
    Best3Shop = 12,  // receipts
    GuildShop = 13,  // pledges
};

class ItemShops {
public:
    void clear(bool newUser);  // called at each login, see PerAccount.h
    void fill(const MSG_RESP_ROLEINFO& role);
    void newDay();
    void update(float seconds);

    // --- Offers
    void RespShopItemInfo(const MSG_RESP_SHOPITEMINFO& message);
    const std::vector<ShopItem>* GetShopItems(int shop) const;  // null unless it is PropsShop or Best3Shop
    // `index` is an item's slot in the shop, here and below.
    const ShopItem* GetShopItemByIndex(int shop, int index) const;  // null: nothing is on offer there
    int GetShopItemIndexByID(int shop, uint16_t id) const;          // -1: not on offer
    // Buys an item `count` times for `total`. Takes the price and marks a limited item as sold before the
    // server answers. If no item arrives, the mark is removed, and the price is paid back unless the server
    // has sent a new balance since.
    void buy(int shop, int index, int count, int total);
    // Only sends the request. Returns false if that isn't possible. `count` is only used for the `Best3Shop`.
    bool ReqBuyShopItem(int shop, int index, int count) const;
    void settled(int shop);                   // the server has sent the player's balance for this shop
    int GetRefreshCreditNum(int shop) const;  // how many refreshes were paid today
    void ReqRefreshShopItem(int shop) const;

    // --- Goods
    const T_Goods_Info* GetGoodsDBInfo(int shop, uint16_t id);  // null for unknown goods and for `GuildShop`
    bool IsShopPropsNumLimit(int shop) const;                   // whether each good can be bought only once
    // Returns how many of these goods, which are sold for credits, the player has bought today.
    int GetCashGoodBought(uint16_t id) const;
    void SetCashGoodInfo(uint16_t id, int bought);
    void RespBuyShopItemEx(const MSG_RESP_BUYSHOPITEMEX& message);

    // --- Draws. `GetItemLotteryTime`: seconds until a draw is free; `GetSpecialItemTime`: seconds until the
    // rare items change; -1: not known
    void RespItemLotteryTime(const MSG_RESP_ITEMLOTTERYTIME& message);
    void RespItemLottery(const MSG_RESP_ITEMLOTTERY& message);
    void RespSpecialItemInfo(const MSG_RESP_SPECIALITEMINFO& message);
    void RespSpecialItemLottery(const MSG_RESP_SPECIALITEMLOTTERY& message);
    void ReqSepcialLotteryItem() const;
    float GetItemLotteryTime() const { return m_lotteryTime; }
    float GetSpecialItemTime() const { return m_specialTime; }

private:
    struct Order {
        int shop, index;
        uint16_t item;
        int held;        // how many of the item the player had before
        int total;       // the price, which is paid back if no item arrives
        float patience;  // seconds until the order counts as failed
    };
    void addToBalance(int shop, int amount);
    void markSold(const Order& order, bool sold);
    bool advance(Order& order, float seconds);

    std::vector<Order> m_orders;
    std::vector<ShopItem> m_offer, m_best3Offer;
    int m_refreshes = 0;                       // how many refreshes were paid today
    std::map<uint16_t, T_Goods_Info> m_goods;  // goods of the item shop that were looked up
    std::map<uint16_t, int> m_cashGoodsBought;
    std::vector<uint16_t> m_specialItems;  // the rare items of the draws
    float m_lotteryTime = -1, m_specialTime = -1;
};
extern PerAccount<ItemShops> playerItemShops;
