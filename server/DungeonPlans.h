// The maps of the towns on the Fog Road and of the guardians' steps, drawn in letters.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace sample {

constexpr int Valleys = 3, StagesInValley = 8;  // on the Fog Road, at each difficulty

struct DungeonPlan {
    int level;  // level of buildings and soldiers at the lowest difficulty
    struct Hero {
        uint16_t kind;
        int level;
    };
    std::vector<Hero> heroes;  // on the porches: line by line, from the left
    struct Soldiers {
        uint16_t kind, count;
    };
    std::vector<Soldiers> soldiers;  // in each yard
    std::string_view map;            // begins with a line break
};

// A kind of building, and its letter on the maps here and in Rivals.cpp. Here each letter is a tile, and a
// building covers `tiles` by `tiles` of them.
struct PlannedHouse {
    char letter;
    uint8_t ofPlayers;   // the building's kind in players' towns, one of `Houses`
    uint8_t ofGrumbles;  // the building's kind in towns of Grumbles; 0: they don't have such a building
    int tiles;
};
const PlannedHouse* plannedAs(char letter);  // null: no building

// Returns the plan of a stage of the Fog Road. Both numbers count from 1; valley 0 is "The First Evening".
const DungeonPlan& planOf(int valley, int number);
// Returns the map of a floor of the guardians' steps. It begins with a line break.
std::string_view mapOfFloor(int floor);

}  // namespace sample
