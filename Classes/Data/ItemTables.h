// Tables of items, of the player's resources, and of the ranks that he gets for battle power.
#pragma once

#include "Classes/Data/Items.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

class ItemTables {
public:
    explicit ItemTables(TableRegistry& registry);

    // The functions for items and the bag don't read their table: the game has read it while it was loading.
    // `GetItemDBInfo` returns null for an unknown id.
    const T_ItemInfo* GetItemDBInfo(uint16_t id) const { return m_items.find(id); }
    void AddItemInfo(T_ItemInfo row);
    const Table<T_ItemInfo>& items() const { return m_items; }
    // The steps in which the bag can be enlarged.
    const std::vector<T_BagGridInfo>& bagSteps() const { return m_bagSteps; }
    int freeBagCells() const;  // the cells that all players have
    // Returns the step after this number of cells; null after the last one.
    const T_BagGridInfo* nextBagStep(int cells) const;
    // Returns the price in credits for one draw or for ten in the item shop.
    int32_t drawPrice(bool ten) const { return ten ? m_tenDraws : m_oneDraw; }

    const PlayerResInfo* GetPlayerResInfo(uint8_t kind);  // by its `Id`; null for an unknown one

    // Return a rank: by its position in the list, from 0 (null for an unknown one); or the highest rank that
    // this battle power reaches.
    const T_NobilityInfo* GetNobilityInfo(int32_t index);
    const T_NobilityInfo* GetNobilityInfoByBattlePower(int32_t power);
    const std::vector<T_NobilityInfo>& nobility();

private:
    bool loadItems(const Row& root);
    bool loadNobility(const Row& root);

    TableRegistry& m_registry;
    Table<T_ItemInfo> m_items{Duplicates::FirstStays};
    std::vector<T_BagGridInfo> m_bagSteps;
    int32_t m_oneDraw = 0, m_tenDraws = 0;
    Table<PlayerResInfo> m_resources;
    std::vector<T_NobilityInfo> m_nobility;
};

ItemTables& itemTables();
