// A battle on a town, as the player's game tells of it.
#pragma once

#include "server/Town.h"

struct MSG_RESP_FINISHBATTLE;

namespace sample {

struct Raid {
    uint32_t seed = 7, next = 0;  // neighbour
    bool begun = false, lampFell = false;
    int percent = 0;  // destroyed
    int32_t money = 0, crystal = 0;
    std::map<int32_t, int> theirs, ours, spells;  // lost and used: how many, or for heroes their level
    std::vector<uint8_t> sent;                    // heroes
    // Who is there: houses and heroes by their ids.
    std::vector<Building> houses;
    std::map<uint32_t, uint16_t> fighters;
    int32_t dungeon = -1;  // on the Fog Road
    auto fields() {
        return std::tie(seed, next, begun, lampFell, percent, money, crystal, theirs, ours, spells, sent,
                        houses, fighters, dungeon);
    }
};

// The battle's seed, and what the reports about it will name.
void setOutTo(Account& me, std::vector<Building> houses, std::map<uint32_t, uint16_t> fighters);

// Dungeons.cpp: what the stage pays.
void finishDungeon(Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m);

}  // namespace sample
