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
    std::string_view map;
};

// A kind of building, and its letter on the maps here and in Rivals.cpp. Here each letter is a tile, and a
// building covers `tiles` by `tiles` of them.
struct PlannedHouse {
    char letter;
    uint8_t id,  // the kind in players' towns
        lair;    // the kind in towns of Grumbles; 0: they don't have it
    int tiles;
};
const PlannedHouse* plannedAs(char letter);  // null: no building

const DungeonPlan& planOf(int valley, int number);  // valley 0: "The First Evening"
std::string_view stepsOf(int floor);                // the map of a floor of the guardians' steps

}  // namespace sample
