// The player's bag: its items, and whether more of them fit. Other files handle what he can do with them:
//
//     ItemUse.h      using
//     ItemSale.h     selling
//     GearUpgrade.h  upgrading equipment and runes
//     ItemGifts.h    opening parcels
//     ItemShops.h    what the item shops offer, and the draws
//     Classes/Data/ItemKinds.h    what an item is
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <vector>

#include "Classes/Data/Goods.h"

class FormBase;
struct MSG_RESP_ROLEINFO;
struct MSG_RESP_ADDITEMGRID;
struct MSG_RESP_INITALLITEM;
struct MSG_RESP_INITRUNES;

// Whether something still fits.
enum ADDITEM_ERROR {
    AddFits = 0,
    AddUnknownItem = 1,
    AddNoCell = 2,
    AddTooFull = 3,    // the bag already has more items than cells
    AddStackFull = 4,  // the check has already shown a message about it
};

class CItemMgr {
public:
    static CItemMgr* Instance();
    // Called before a login.
    void Clear();
    void fill(const MSG_RESP_ROLEINFO& role);  // reads how many cells the player has bought

    // --- Contents. Each entry of `m_items` takes a cell, even one with a count of 0.
    using Items = std::map<uint16_t, ItemInfo>;
    void InitAllItem(const MSG_RESP_INITALLITEM& message);
    void InitRunes(const MSG_RESP_INITRUNES& message);
    // Sets the count of an item, and calls the functions that `onCountChanged` has added.
    void UpdateOneItem(ItemInfo item);
    static void onCountChanged(std::function<void(ItemInfo)> refresh);
    void setCount(ItemInfo item);  // sets the count, but calls none of these functions
    // Takes one item before the server does, since the calling screen shows the count at once.
    void takeOne(uint16_t id);
    const Items& GetItems() const { return m_items; }
    const ItemInfo* GetItemByID(uint16_t id) const { return find(m_items, id); }
    const ItemInfo* GetRunesByID(uint16_t id) const { return find(m_runes, id); }
    // True also for an entry with a count of 0.
    bool isOwned(uint16_t id) const { return GetItemByID(id) || GetRunesByID(id); }
    int GetItemNumByID(uint16_t id) const;  // accepts the id of a rune, too
    int GetRunesNumByID(uint16_t id) const;
    void GetRunes(std::vector<ItemInfo>& runes) const;
    void GetItemByTypeID(uint8_t group, std::vector<ItemInfo>& items) const;   // by `GroupType` of the table
    void GetItemByItemType(int32_t kind, std::vector<ItemInfo>& items) const;  // by `ItemType` of the table
    bool IsNewItem(uint16_t id) const { return m_new.contains(id); }
    void RemoveNewItemFlag(uint16_t id) { m_new.erase(id); }

    // --- Cells
    int GetItemGridNum() const;  // number of cells: the free and the bought ones
    int GetEmptyItemGridNum() const { return std::max(GetItemGridNum() - int(m_items.size()), 0); }
    bool IsBagItemOverFlow() const { return GetItemGridNum() < int(m_items.size()); }
    static int maxCells();  // the free cells, and all that can be bought
    bool canGrow() const { return GetItemGridNum() < maxCells(); }
    int GetUnlockedItemGridCost() const;             // price of the next cells, in credits
    void ReqUnLockItemGrid(FormBase* screen) const;  // asks the player whether he buys more cells
    void RespAddItemGrid(const MSG_RESP_ADDITEMGRID& message);
    // Whether the Luggage Room is built. If it isn't, a message says so.
    static bool IsPropsHouseBuilt();

    // --- Does it fit? (BagRoom.cpp)
    // Whether the player's stack of an item can't take `more` pieces. Shows no message.
    bool stackFull(uint16_t id, int more) const;
    ADDITEM_ERROR CheckAddItemToBagValid(uint16_t id, int count) const;
    ADDITEM_ERROR CheckAddRuneToRuneBagValid(uint16_t id, int count) const;
    ADDITEM_ERROR CheckAddBunchItemToBagValid(const std::vector<ItemInfo>& items) const;
    ADDITEM_ERROR CheckAddBunchRuneToRuneBagValid(const std::vector<ItemInfo>& runes) const;
    // Tells the player why something doesn't fit. If cells are missing, asks whether he buys more, but only
    // in the town, and with a `screen`.
    void ShowAddItemErrorTip(ADDITEM_ERROR error, FormBase* screen) const;
    // These return true if something doesn't fit, and then show why or offer more room. For an unknown item,
    // `CheckItemIsFull` returns true and shows nothing.
    bool CheckItemIsFull(uint16_t id, int count, FormBase* screen) const;
    bool CheckBunchItemsIsFull(const std::vector<ItemInfo>& items, FormBase* screen) const;
    bool CheckBagGridIsFull(int cells, FormBase* screen) const;
    bool judgeHeroIsFull(int heroes, FormBase* screen) const;
    // These return true if items that can be swapped for heroes don't fit. `hero` 0: it is a random hero, so
    // that each of these items has to fit. `CheckLimitHeroPropsIsFull` is about the heroes of the limited
    // offer.
    bool CheckHeroPropsIsFull(int hero, int count, FormBase* screen) const;
    bool CheckLimitHeroPropsIsFull(int count, FormBase* screen) const;

private:
    CItemMgr() = default;

    static const ItemInfo* find(const Items& items, uint16_t id);
    // Tells the player that cells are missing, or asks whether he buys more.
    void tellNoCell(FormBase* screen, bool mayBuy) const;
    // These return true if something doesn't fit, and then tell the player.
    bool tellIfTooFull() const;
    bool tellIfStackFull(uint16_t id, int more) const;
    bool heroPropsFull(const std::vector<uint16_t>& items, int count, FormBase* screen) const;

    Items m_items, m_runes;
    std::set<uint16_t> m_new;  // items that screens mark as new
    int16_t m_boughtCells = 0;
};
