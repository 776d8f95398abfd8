// Goblins who offer to stay in the town for a while: what they pay, how many can stay, and the price to end
// their work at once.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Table.h"

// A goblin's offer.
struct T_GoblinEvent {
    uint8_t Type = 0;            // what the goblin pays: an `E_CostType`
    uint16_t ListId = 0;         // id of this row; they count from 1 without gaps
    uint16_t BuildingId = 0;     // kind of his tent
    std::vector<ItemInfo> Item;  // what he pays if `Type` is `CostItem`
    int32_t BaseYield = 0;       // how much he pays of any other `Type`
    int32_t DoubleCash = 0;      // credits to get twice as much
    int32_t ProductionTime = 0;  // seconds
};

struct GoblinTable {
    Table<T_GoblinEvent> events{Duplicates::FirstStays};
    // How many goblins can have tents in a town with this number of builders.
    struct Limit {
        int8_t builders, tents;
    };
    std::vector<Limit> limits;
    uint32_t secondsPerCredit = 1, basePrice = 0;  // for the price of ending a goblin's work at once

    const T_GoblinEvent* GetGoblinEventInfo(uint16_t id) const { return events.find(id); }  // null: unknown
    int GetGoblinEventNum(int32_t builders) const;      // how many goblins can have tents
    int32_t GoblinTimeExchange(int32_t seconds) const;  // credits to end his work when `seconds` are left
};
const GoblinTable& goblinTable();
