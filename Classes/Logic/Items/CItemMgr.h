// The player's bag and the item shops, as their neighbours call them. Nothing fills or empties them yet.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

struct ShopItem {
    uint16_t id = 0;
    uint8_t bought = 0;
};

// What a shop asks for its goods.
struct T_Goods_Info {
    uint8_t count = 1;  // per purchase
    int32_t price = 0;  // of one
};

enum E_ItemShop { PropsShop = 11, Best3Shop = 12 };

class CItemMgr {
public:
    static CItemMgr* Instance();

    // How many the player owns; runes count in their own bag.
    int GetItemNumByID(uint16_t id) const;
    int GetRuneNumByID(uint16_t id) const;
    void SetItemNum(uint16_t id, int count) { m_items[id] = count; }
    // Null for shops without goods of their own.
    const std::vector<ShopItem>* GetShopItems(int shop) const;
    const T_Goods_Info* GetGoodsDBInfo(int shop, uint16_t item) const;
    void SetShopItems(int shop, std::vector<ShopItem> items) { m_shops[shop] = std::move(items); }
    void SetGoods(int shop, uint16_t item, T_Goods_Info goods) { m_goods[{shop, item}] = goods; }

    // How often it may still be used today.
    int CanUseItem(uint16_t id) const;
    bool CheckUseItemValid(uint16_t id) const;
    bool ConfirmUseFromAlert(const std::vector<int>& values);
    void SellItem(uint16_t id, uint16_t count);

private:
    std::map<uint16_t, int> m_items;
    std::map<int, std::vector<ShopItem>> m_shops;
    std::map<std::pair<int, uint16_t>, T_Goods_Info> m_goods;
};
