// The towns on the Fog Road, in the Team Dungeon and on the guardians' steps (the camp dungeon).
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "server/Feature.h"

struct T_CampDungeonInfo;

namespace sample {

// --- Ids of stages on the Fog Road

constexpr int32_t FirstEvening = 0;  // the stage before all valleys
// Chapters 1 to 3 are the valleys at the first difficulty, 11 to 13 at the second, and 21 to 23 at the third.
// `number`: of the stage in its chapter, from 1.
constexpr uint16_t stageIn(int chapter, int number) {
    return uint16_t(chapter == 1 ? number : chapter * 100 + number);
}
constexpr uint16_t chapterOf(int32_t stage) { return uint16_t(stage < 100 ? 1 : stage / 100); }

// A stage of the Fog Road: where it is, and what it pays.
struct Stage {
    explicit Stage(int32_t dungeon);

    int32_t dungeon;
    // `difficulty`: 0 to 2. `valley`: 1 to 3, or 0 for "The First Evening". `number`: 1 to 8 in the valley.
    int difficulty = 0, valley = 0, number = 0;
    int32_t coins = 0, dew = 0, ribbons = 0, keepsakes = 0;
};

struct DungeonTown {
    explicit DungeonTown(const Stage& stage);
    // A floor of the guardians' steps. `sitters`: the kinds of the heroes who defend it.
    DungeonTown(int floor, const std::vector<uint16_t>& sitters);

    struct House {
        int32_t stored;       // coins or dew that can be robbed
        uint16_t id, x, y;    // `x` and `y`: cells
        uint8_t level, kind;  // levels count from 0
    };
    struct Hero {
        uint16_t kind, building;  // `building`: id of his porch
        uint8_t level, id;
    };
    static uint8_t skillOf(const Hero& hero) { return uint8_t(hero.level / 10); }  // counts from 0
    struct Soldiers {
        uint16_t kind, count, building;  // `building`: id of their yard
        uint8_t level;
    };
    std::vector<House> houses;
    std::vector<Hero> heroes;
    std::vector<Soldiers> soldiers;
    bool forTeam = false;                      // Team Dungeon: porches are hidden
    const T_CampDungeonInfo* floor = nullptr;  // guardians' steps: how strong its heroes are

private:
    // Builds the houses of a map in letters (DungeonPlans.h), `right` and `down` tiles from the middle.
    void build(std::string_view map, uint8_t level, int right = 0, int down = 0);
    // Divides `amount` among the buildings of the first letter; if there are none, among those of the second.
    void store(char first, char second, int32_t amount);
    uint8_t kindOf(char letter) const;
    // Returns the id of a building with this letter. `index` counts these buildings from 0. If there are
    // fewer, returns 0.
    uint16_t houseOf(char letter, size_t index) const;

    bool m_ofGrumbles = false;  // whether Grumbles live here: their buildings have kinds of their own
};

// Sends all buildings, in as many records as needed.
template <class Record>
void sendHouses(Account& me, const DungeonTown& town, Number<Record> id = {}) {
    auto record = blank<Record>(id);
    for (size_t i = 0; i < town.houses.size(); ++i) {
        const DungeonTown::House& house = town.houses[i];
        record.buildings[record.count++] = {.value = house.stored,
                                            .id = house.id,
                                            .x = int16_t(house.x),
                                            .y = int16_t(house.y),
                                            .level = house.level,
                                            .staticId = house.kind};
        const bool isLast = i + 1 == town.houses.size();
        if (!isLast && size_t(record.count) < std::size(record.buildings)) continue;
        record.isLast = isLast;
        me.send(record, record.buildings, record.count);
        record.count = 0;
    }
}
void sendSoldiers(Account& me, const DungeonTown& town, Number<MSG_RESP_ECTYPESOLDIER> id);

// --- Dungeons.cpp

// Called when a battle has brought a star or loot. If the battle costs an attempt that wasn't taken yet,
// takes it.
void spendDungeonAttempt(Account& me);
int roadStars(Account& me, int difficulty = 0);  // stars of this difficulty and harder ones
bool hasAllStars(Account& me, uint16_t dungeon);

}  // namespace sample
