#include "server/DungeonTowns.h"

#include <algorithm>
#include <set>

#include "Classes/Data/StaticDB.h"
#include "server/DungeonPlans.h"

namespace sample {

constexpr int MapWidth = 42;  // in tiles of 2 x 2 cells
constexpr int HighestLevel = 10;

Stage::Stage(int32_t dungeon) : dungeon(dungeon) {
    if (const T_DungenInfo* row = tables().GetDungenInfo(uint16_t(dungeon))) {
        coins = int32_t(row->Gold);
        dew = int32_t(row->Crystal);
        ribbons = int32_t(row->Honor);
        keepsakes = int32_t(row->HeroChip);
    }
    if (dungeon <= FirstEvening) return;
    const int chapter = chapterOf(dungeon);
    difficulty = std::min(chapter / 10, 2);
    valley = std::clamp(chapter % 10, 1, Valleys);
    number = std::clamp(dungeon % 100, 1, StagesInValley);
}

DungeonTown::DungeonTown(const Stage& stage) : m_ofGrumbles(true) {
    constexpr int levelsHarder = 5, heroLevelsHarder = 15;  // levels that each further difficulty adds
    const DungeonPlan& plan = planOf(stage.valley, stage.number);
    const auto level = uint8_t(std::min(plan.level + levelsHarder * stage.difficulty, HighestLevel));
    build(plan.map, level);
    store('C', 'M', stage.coins);  // in Coin Cellars or Penny Mills
    store('E', 'D', stage.dew);    // in Dew Cisterns or Dew Presses
    for (size_t i = 0; i < plan.heroes.size(); ++i)
        heroes.push_back({.kind = plan.heroes[i].kind,
                          .building = houseOf('P', i),
                          .level = uint8_t(plan.heroes[i].level + heroLevelsHarder * stage.difficulty),
                          .id = uint8_t(i + 1)});
    for (size_t i = 0; const uint16_t yard = houseOf('Y', i); ++i)
        for (const DungeonPlan::Soldiers& group : plan.soldiers)
            soldiers.push_back({.kind = group.kind, .count = group.count, .building = yard, .level = level});
}

DungeonTown::DungeonTown(int floor, const std::vector<uint16_t>& sitters) {
    // Floor 0 is off the middle: its guide shows a place in front of the middle, and lets the first hero
    // enter there.
    const int right = floor ? 0 : -2, down = floor ? 0 : 7;
    build(mapOfFloor(floor), uint8_t(std::min(1 + floor / 3, HighestLevel)), right, down);
    for (size_t i = 0; i < sitters.size(); ++i)
        if (const uint16_t porch = houseOf('P', i))
            heroes.push_back({.kind = sitters[i],
                              .building = porch,
                              .level = uint8_t(1 + 2 * floor),
                              .id = uint8_t(i + 1)});
}

void DungeonTown::build(std::string_view map, uint8_t level, int right, int down) {
    std::vector<std::string_view> rows;
    map.remove_prefix(1);  // the line break at the beginning
    while (!map.empty()) {
        rows.push_back(map.substr(0, map.find('\n')));
        map.remove_prefix(std::min(rows.back().size() + 1, map.size()));
    }
    size_t width = 0;
    for (std::string_view row : rows) width = std::max(width, row.size());
    const int left = (MapWidth - int(width)) / 2 + right, top = (MapWidth - int(rows.size())) / 2 + down;

    std::set<std::pair<int, int>> taken;  // tiles of buildings whose first tile was read before
    for (int y = 0; y < int(rows.size()); ++y)
        for (int x = 0; x < int(rows[size_t(y)].size()); ++x) {
            const PlannedHouse* kind = plannedAs(rows[size_t(y)][size_t(x)]);
            if (!kind || taken.contains({x, y})) continue;
            for (int i = 0; i < kind->tiles * kind->tiles; ++i)
                taken.insert({x + i % kind->tiles, y + i / kind->tiles});
            const int path = kind->tiles > 1;  // around the building; hedges and traps have none
            houses.push_back({.stored = 0,
                              .id = uint16_t(houses.size() + 1),
                              .x = uint16_t(2 * (left + x) + path),
                              .y = uint16_t(2 * (top + y) + path),
                              .level = uint8_t(level - 1),
                              .kind = kindOf(kind->letter)});
        }
}

void DungeonTown::store(char first, char second, int32_t amount) {
    for (char letter : {first, second}) {
        const uint8_t kind = kindOf(letter);
        const auto count = int32_t(std::ranges::count(houses, kind, &House::kind));
        if (!count) continue;
        for (House& house : houses)
            if (house.kind == kind) house.stored = amount / count;
        return;
    }
}

uint8_t DungeonTown::kindOf(char letter) const {
    return m_ofGrumbles ? plannedAs(letter)->ofGrumbles : plannedAs(letter)->ofPlayers;
}

uint16_t DungeonTown::houseOf(char letter, size_t index) const {
    for (const House& house : houses)
        if (house.kind == kindOf(letter) && index-- == 0) return house.id;
    return 0;
}

void sendSoldiers(Account& me, const DungeonTown& town, Number<MSG_RESP_ECTYPESOLDIER> id) {
    auto record = blank<MSG_RESP_ECTYPESOLDIER>(id);
    for (const DungeonTown::Soldiers& group : town.soldiers)
        record.soldiers[record.count++] = {
            .barracks = group.building, .soldier = group.kind, .count = group.count, .level = group.level};
    me.send(record, record.soldiers, record.count);
}

}  // namespace sample
