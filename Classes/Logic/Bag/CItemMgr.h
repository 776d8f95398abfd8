// The player's bag: what he owns, and whether more of it still fits. What can be done with it stands beside it:
//
//     ItemUse.h      using and selling
//     ItemGifts.h    opening parcels
//     ItemShops.h    what the item shops offer, and the draws
//     Classes/Data/ItemKinds.h    what an item is
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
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
    AddTooFull = 3,    // more items than places already
    AddStackFull = 4,  // the player has been told
};

class CItemMgr {
public:
    static CItemMgr* Instance();
    // Before a login.
    void Clear();
    void fill(const MSG_RESP_ROLEINFO& role);

    // --- What there is. An entry takes a place, also one of count 0 that the login's list may hold.
    using Items = std::map<uint16_t, ItemInfo>;
    void InitAllItem(const MSG_RESP_INITALLITEM& message);
    void InitRunes(const MSG_RESP_INITRUNES& message);
    // The new total of one item. Screens are told unless more is to follow.
    void UpdateOneItem(ItemInfo item, bool refresh);
    // One less, before the server says so: the screen behind asks at once.
    void takeOne(uint16_t id);
    // Screens that show how many there are of an item.
    static void onCountChanged(std::function<void(ItemInfo)> refresh);
    const Items& GetItems() const { return m_items; }
    const ItemInfo* GetItemByID(uint16_t id) const { return find(m_items, id); }
    const ItemInfo* GetRunesByID(uint16_t id) const { return find(m_runes, id); }
    bool isOwned(uint16_t id) const { return GetItemByID(id) || GetRunesByID(id); }
    int GetItemNumByID(uint16_t id) const;  // or of a rune
    int GetRunesNumByID(uint16_t id) const;
    void GetRunes(std::vector<ItemInfo>& runes) const;
    void GetItemByTypeID(uint8_t group, std::vector<ItemInfo>& items) const;
    void GetItemByItemType(int32_t kind, std::vector<ItemInfo>& items) const;
    bool IsNewItem(uint16_t id) const { return m_new.contains(id); }
    void RemoveNewItemFlag(uint16_t id) { m_new.erase(id); }

    // --- Its places
    int GetItemGridNum() const;  // never more than there can be
    int GetEmptyItemGridNum() const { return std::max(GetItemGridNum() - int(m_items.size()), 0); }
    bool IsBagItemOverFlow() const { return GetItemGridNum() < int(m_items.size()); }
    static int maxCells();                // that can be bought
    int GetUnlockedItemGridCost() const;  // credits
    void ReqUnLockItemGrid(FormBase* screen) const;
    void RespAddItemGrid(const MSG_RESP_ADDITEMGRID& message);
    // Without the house for the luggage nothing fits; the player is told.
    static bool IsPropsHouseBuilt();

    // --- Does it fit?
    bool stackFull(uint16_t id, int more) const;  // without a word
    ADDITEM_ERROR CheckAddItemToBagValid(uint16_t id, int count) const;
    ADDITEM_ERROR CheckAddRuneToRuneBagValid(uint16_t id, int count) const;
    ADDITEM_ERROR CheckAddBunchItemToBagValid(const std::vector<ItemInfo>& items) const;
    ADDITEM_ERROR CheckAddBunchRuneToRuneBagValid(const std::vector<ItemInfo>& runes) const;
    void ShowAddItemErrorTip(ADDITEM_ERROR error, FormBase* screen) const;
    // These tell the player, and offer to buy room. True: it doesn't fit.
    bool CheckItemIsFull(uint16_t id, int count, FormBase* screen) const;
    bool CheckBunchItemsIsFull(const std::vector<ItemInfo>& items, FormBase* screen) const;
    bool CheckBagGridIsFull(int cells, FormBase* screen) const;
    bool judgeHeroIsFull(int heroes, FormBase* screen) const;
    // Items that stand for a hero; hero 0 stands for whichever it will be.
    bool CheckHeroPropsIsFull(int hero, int count, FormBase* screen) const;
    bool CheckLimitHeroPropsIsFull(int count, FormBase* screen) const;

private:
    CItemMgr() = default;

    static const ItemInfo* find(const Items& items, uint16_t id);
    static int freeCells();
    void offerCells(FormBase* screen, bool pay) const;
    bool heroPropsFull(const std::vector<uint16_t>& items, int count, FormBase* screen) const;

    Items m_items, m_runes;
    Items m_new;  // marked until they are looked at
    int16_t m_boughtCells = 0;
};
