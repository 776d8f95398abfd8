// What the towns on the Fog Road look like, and the guardians' steps: drawn in letters.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace sample {

struct DungeonPlan {
    int level;
    struct Hero {
        uint16_t kind;
        int level;
    };
    std::vector<Hero> heroes;  // on the porches, in the order of reading
    struct Soldiers {
        uint16_t kind, count;
    };
    std::vector<Soldiers> soldiers;  // in each yard
    std::string_view map;
};

// One letter a tile; a house is as many wide and high as it needs.
struct PlannedHouse {
    char letter;
    uint8_t id, lair;  // in our towns, and in the Grumbles'
    int tiles;
};
const PlannedHouse* plannedAs(char letter);  // null: nothing stands there

const DungeonPlan& planOf(int valley, int number);  // valley 0: the first evening
std::string_view stepsOf(int floor);

}  // namespace sample
