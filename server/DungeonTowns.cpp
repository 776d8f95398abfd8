#include "server/DungeonTowns.h"

#include <algorithm>
#include <set>

#include "server/DungeonPlans.h"

namespace sample {

constexpr int Ground = 42, HighestLevel = 10;  // `Ground` is in tiles of 2 x 2 cells

Stage::Stage(int32_t dungeon) : dungeon(dungeon) {
    if (dungeon <= 0) return;
    const int chapter = dungeon < 100 ? 1 : dungeon / 100;
    difficulty = std::min(chapter / 10, 2);
    valley = std::clamp(chapter % 10, 1, Valleys);
    number = std::clamp(dungeon % 100, 1, StagesInValley);
    const int more = difficulty + 1;
    coins = 500 * valley * more * (8 + number);
    dew = 200 * valley * more * (8 + number);
    if (valley * more * number == 1) coins -= 1'000;  // since a new town can't store much
    ribbons = 20 * more * number;
    keepsakes = number % 4 ? 0 : 5 * more;
    experience = 100 * valley * more * number;
}

DungeonTown::DungeonTown(const Stage& stage) : m_grumbles(true) {
    const DungeonPlan& plan = planOf(stage.valley, stage.number);
    const auto level = uint8_t(std::min(plan.level + 5 * stage.difficulty, HighestLevel));
    build(plan.map, level);
    store('C', 'M', stage.coins);
    store('E', 'D', stage.dew);
    for (size_t i = 0; i < plan.heroes.size(); ++i)
        heroes.push_back({.kind = plan.heroes[i].kind,
                          .building = next('P', i),
                          .level = uint8_t(plan.heroes[i].level + 15 * stage.difficulty),
                          .id = uint8_t(i + 1)});
    for (size_t yard = 0; const uint16_t building = next('Y', yard); ++yard)
        for (const DungeonPlan::Soldiers& group : plan.soldiers)
            soldiers.push_back(
                {.kind = group.kind, .count = group.count, .building = building, .level = level});
}

DungeonTown::DungeonTown(int floor, const std::vector<uint16_t>& sitters) {
    // Floor 0 is off the middle: its guide shows a place in front of the middle, and lets the first hero
    // enter there.
    const int right = floor ? 0 : -2, down = floor ? 0 : 7;
    build(stepsOf(floor), uint8_t(std::min(1 + floor / 3, HighestLevel)), right, down);
    for (size_t i = 0; i < sitters.size(); ++i)
        if (const uint16_t porch = next('P', i))
            heroes.push_back({.kind = sitters[i],
                              .building = porch,
                              .level = uint8_t(1 + 2 * floor),
                              .id = uint8_t(i + 1)});
}

void DungeonTown::build(std::string_view map, uint8_t level, int right, int down) {
    std::vector<std::string_view> rows;
    for (map.remove_prefix(1); !map.empty();) {
        rows.push_back(map.substr(0, map.find('\n')));
        map.remove_prefix(std::min(rows.back().size() + 1, map.size()));
    }
    size_t width = 0;
    for (std::string_view row : rows) width = std::max(width, row.size());
    const int left = (Ground - int(width)) / 2 + right, top = (Ground - int(rows.size())) / 2 + down;

    std::set<std::pair<int, int>> taken;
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
                              .kind = idOf(kind->letter)});
        }
}

// Divides `amount` among the buildings of the first kind; if there are none, among those of the second.
void DungeonTown::store(char first, char second, int32_t amount) {
    for (char letter : {first, second}) {
        const uint8_t kind = idOf(letter);
        const auto count =
            std::count_if(houses.begin(), houses.end(), [=](const House& h) { return h.kind == kind; });
        if (!count) continue;
        for (House& house : houses)
            if (house.kind == kind) house.stored = amount / int32_t(count);
        return;
    }
}

uint8_t DungeonTown::idOf(char letter) const {
    return m_grumbles ? plannedAs(letter)->lair : plannedAs(letter)->id;
}

// Returns the id of a building of this kind, counted by `place` from 0; 0 if there are fewer.
uint16_t DungeonTown::next(char letter, size_t place) const {
    for (const House& house : houses)
        if (house.kind == idOf(letter) && place-- == 0) return house.id;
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
