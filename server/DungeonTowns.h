// The towns on the Fog Road, in the Team Dungeon and on the guardians' steps.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "server/Feature.h"

struct T_CampDungeonInfo;

namespace sample {

// A stage of the Fog Road: where it is, and what it pays.
struct Stage {
    explicit Stage(int32_t dungeon);

    int32_t dungeon;
    // `difficulty`: 0 to 2. `valley`: 1 to 3, or 0 for "The First Evening". `number`: 1 to 8 in the valley.
    int difficulty = 0, valley = 0, number = 0;
    int32_t coins = 500, dew = 500, ribbons = 0, keepsakes = 0, experience = 0;
};

struct DungeonTown {
    explicit DungeonTown(const Stage& stage);
    // A floor of the camp dungeon. `sitters`: the kinds of the heroes who defend it.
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
    void build(std::string_view map, uint8_t level, int right = 0, int down = 0);  // tiles from the middle
    void store(char first, char second, int32_t amount);
    uint8_t idOf(char letter) const;
    uint16_t next(char letter, size_t place) const;

    // Whether Grumbles live here: their buildings have other kinds, `lair` of PlannedHouse.
    bool m_grumbles = false;
};

// Sends all buildings, in as many records as needed. The last one tells the client that it can add up what
// they store.
template <class Record>
void sendHouses(Account& me, const DungeonTown& town, Number<Record> id = {}) {
    auto record = blank<Record>(id);
    for (size_t i = 0; i < town.houses.size(); ++i) {
        const DungeonTown::House& house = town.houses[i];
        record.buildings[record.count++] = {house.stored,     house.id,    int16_t(house.x),
                                            int16_t(house.y), house.level, house.kind};
        const bool last = i + 1 == town.houses.size();
        if (!last && size_t(record.count) < std::size(record.buildings)) continue;
        record.storage = last;
        me.send(record, record.buildings, record.count);
        record.count = 0;
    }
}
void sendSoldiers(Account& me, const DungeonTown& town, Number<MSG_RESP_ECTYPESOLDIER> id);

// Called when a battle has brought a star or loot. Takes the attempt that the battle costs, if it costs one and
// hasn't taken it yet.
void spendDungeonAttempt(Account& me);
int roadStars(Account& me, int difficulty = 0);  // stars of this difficulty and harder ones
bool hasAllStars(Account& me, uint16_t dungeon);

}  // namespace sample
