// Goblins who offer to stay in the town for a while: what they pay, how many can stay, and the price to end
// their work at once.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Table.h"

struct T_GoblinEvent {
    uint8_t Type = 0;  // what the goblin pays: an E_CostType
    uint16_t ListId = 0, BuildingId = 0;
    std::vector<ItemInfo> Item;
    // `BaseYield`: coins or dew. `DoubleCash`: credits to get twice as much. `ProductionTime`: seconds.
    int32_t BaseYield = 0, DoubleCash = 0, ProductionTime = 0;
};

struct GoblinTable {
    Table<T_GoblinEvent> events{Duplicates::FirstStays};
    std::vector<std::pair<int8_t, int8_t>> numbers;  // of builders, and of tents that they allow
    uint32_t priceDivisor = 1, basePrice = 0;

    const T_GoblinEvent* GetGoblinEventInfo(uint16_t id) const { return events.find(id); }
    int GetGoblinEventNum(int32_t builders) const;      // how many goblins can have tents
    int32_t GoblinTimeExchange(int32_t seconds) const;  // the price in credits
};
const GoblinTable& goblinTable();
