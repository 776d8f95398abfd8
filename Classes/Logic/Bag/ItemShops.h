// The item shops: what they offer, what was bought today, and the times of the draws.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Classes/Data/ItemFiles.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/BagMessages.h"

enum PROPS_SHOP_TYPE { PropsShop = 11, Best3Shop = 12, GuildShop = 13 };

class ItemShops {
public:
    void clear(bool newUser);
    void fill(const MSG_RESP_ROLEINFO& role);
    void newDay();
    void update(float seconds);

    // --- Offers
    void RespShopItemInfo(const MSG_RESP_SHOPITEMINFO& message);
    const std::vector<ShopItem>* GetShopItems(int shop) const;  // null unless it is PropsShop or Best3Shop
    const ShopItem* GetShopItemByIndex(int shop, int index) const;
    int GetShopItemIndexByID(int shop, uint16_t id) const;  // -1: not on offer
    // Buys an item: takes the price and marks a limited item as sold before the server answers. If no item
    // arrives, the mark is removed, and the price is paid back unless the server has sent a new balance
    // since.
    void buy(int shop, int index, int count, int total);
    int GetRefreshCreditNum(int shop) const;  // how many refreshes were paid today
    void ReqRefreshShopItem(int shop) const;
    void settled(int shop);  // the server has sent the player's balance for this shop
    // Only sends the request. `count` matters in the Best3Shop alone.
    bool ReqBuyShopItem(int shop, int index, int count) const;

    // --- Goods
    const T_Goods_Info* GetGoodsDBInfo(int shop, uint16_t id);
    bool IsShopPropsNumLimit(int shop) const;       // whether each good can be bought only once
    int GetCashGoodBought(uint16_t id) const;       // how many the player has bought today
    void SetCashGoodInfo(uint16_t id, int bought);  // sets how many the player has bought today
    void RespBuyShopItemEx(const MSG_RESP_BUYSHOPITEMEX& message);

    // --- Draws. Their times in seconds; -1: none is known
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
        int held,        // how many of the item the player had before
            total;       // the price, which is paid back if no item arrives
        float patience;  // seconds until the order counts as failed
    };
    void pay(int shop, int total);
    void mark(const Order& order, bool bought);

    std::vector<Order> m_orders;
    std::vector<ShopItem> m_offer, m_best3Offer;
    int m_refreshes = 0;                       // number of refreshes that were paid today
    std::map<uint16_t, T_Goods_Info> m_goods;  // goods of the item shop that were looked up
    std::map<uint16_t, int> m_cashGoodsBought;
    std::vector<uint16_t> m_specialItems;
    float m_lotteryTime = -1, m_specialTime = -1;
};
extern PerAccount<ItemShops> playerItemShops;
