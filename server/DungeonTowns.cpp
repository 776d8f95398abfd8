#include "server/DungeonTowns.h"

#include <algorithm>
#include <map>
#include <set>
#include <string_view>

namespace sample {

namespace {

struct Plan {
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
struct Kind {
    char letter;
    uint8_t id, lair;  // in our towns, and in the Grumbles'
    int tiles;
};
constexpr Kind kinds[] = {{'L', 1, 22, 5},    // Great Lamp
                          {'M', 4, 23, 3},    // Penny Mill
                          {'C', 6, 24, 3},    // Coin Cellar
                          {'D', 5, 26, 3},    // Dew Press
                          {'E', 7, 27, 3},    // Dew Cistern
                          {'Y', 3, 28, 4},    // Drill Yard
                          {'P', 15, 29, 3},   // Hero Porch
                          {'S', 8, 30, 3},    // Slinger,
                          {'B', 9, 31, 3},    // Bolt,
                          {'O', 10, 32, 3},   // Soup
                          {'T', 18, 33, 3},   // and Chime Tower
                          {'m', 51, 51, 1},   // Mousetrap
                          {'#', 20, 34, 1}};  // Hedge Wall

// The first evening, then three valleys of eight. Each has a thought for the player to find.
const Plan plans[] = {
    // The First Evening. One lamp, one mill, and a handful of Grumbles who have never fought. The middle of
    // the map stays free.
    {1, {{1211, 1}, {1201, 1}, {1201, 1}, {1211, 1}}, {}, R"(
.....PPP..MMM.PPP
.....PPP..MMM.PPP
.....PPP..MMM.PPP

LLLLL
LLLLL
LLLLL
LLLLL
LLLLL
.....PPP..DDD.PPP
.....PPP..DDD.PPP
.....PPP..DDD.PPP)"},
    // The Last Street Lamp. A pebbler's tower that sees only half of the houses, and somebody on a porch for
    // whom one soldier alone is no match.
    {1, {{1201, 2}}, {}, R"(
PPP....MMM
PPP....MMM
PPP....MMM
LLLLL
LLLLL........DDD
LLLLL........DDD
LLLLL..SSS...DDD
LLLLL..SSS
.......SSS)"},
    // Somebody's Garden. The hedge is new in front, and nobody has planted the back.
    {1, {{1201, 2}}, {}, R"(
##############
#
#.........MMM
#..LLLLL..MMM
#..LLLLL..MMM
#..LLLLL
#..LLLLL..DDD
#..LLLLL..DDD
#.........DDD
#.PPP.SSS
#.PPP.SSS
#.PPP.SSS
##############)"},
    // The Wet Bridge. Two banks and a narrow way between them, with mousetraps on it. One can also walk
    // round.
    {2, {}, {}, R"(
......SSS.......CCC
......SSS.......CCC
LLLLL.SSS.......CCC.SSS
LLLLL.....m...m.....SSS
LLLLL.......m.......SSS
LLLLL.SSS..m....EEE
LLLLL.SSS.......EEE
......SSS.......EEE)"},
    // Soup Grumble's Porch. He is strong, and he sleeps. Half of the town is out of his hearing.
    {2, {{571, 2}}, {}, R"(
PPP.......SSS
PPP.......SSS
PPP.......SSS

....LLLLL
....LLLLL
....LLLLL
....LLLLL
....LLLLL.....MMM.DDD
..............MMM.DDD
..............MMM.DDD

................CCC
................CCC
................CCC)"},
    // The Lost Laundry. A long line of towers, each alone: from its end they fall one after the other.
    {4, {}, {}, R"(
SSS.....SSS.....SSS
SSS.....SSS.....SSS
SSS.....SSS.....SSS

###################
....MMM...LLLLL..DDD
....MMM...LLLLL..DDD
....MMM...LLLLL..DDD
..........LLLLL
..........LLLLL)"},
    // Postbox Crossing. The soup tower in the middle likes crowds. Send few at a time, and they are under it
    // before it boils.
    {5, {}, {{2, 8}}, R"(
.......SSS
.......SSS
MMM....SSS....DDD
MMM...........DDD
MMM...........DDD

YYYY
YYYY...OOO
YYYY...OOO
YYYY...OOO

.............LLLLL
CCC..........LLLLL
CCC..........LLLLL
CCC..........LLLLL
.............LLLLL)"},
    // The Long Fence. One gate, and traps behind it. A Ram Team makes a gate of its own.
    {7, {}, {}, R"(
####################
#..................#
#........CCC..EEE..#
#.LLLLL..CCC..EEE..#
#.LLLLL..CCC..EEE..#
#.LLLLL............#
#.LLLLL.SSS....SSS.#
#.LLLLL.SSS....SSS.#
#.......SSS....SSS.#
#..................#
#........mmm.......#
#########..#########)"},
    // The Inn without a Door. Whoever wants in has to say which wall he likes least.
    {3, {{571, 5}}, {{1, 8}}, R"(
####################
#.SSS...MMM....SSS.#
#.SSS...MMM....SSS.#
#.SSS...MMM....SSS.#
#.....########.....#
#YYYY.#LLLLL.#.....#
#YYYY.#LLLLL.#.DDD.#
#YYYY.#LLLLL.#.DDD.#
#YYYY.#LLLLL.#.DDD.#
#.....#LLLLL.#.....#
#.....########.....#
#.SSS...PPP....SSS.#
#.SSS...PPP....SSS.#
#.SSS...PPP....SSS.#
####################)"},
    // The First Apple. The coin cellar lies outside, so easy to take. Three towers think so, too.
    {7, {}, {}, R"(
.......CCC
.......CCC
.......CCC

#################
..SSS..SSS..SSS
..SSS..SSS..SSS
..SSS..SSS..SSS

......LLLLL
MMM...LLLLL..DDD
MMM...LLLLL..DDD
MMM...LLLLL..DDD
......LLLLL)"},
    // Ladder Lane. Three gardens in a row, each with its door on the other side.
    {6, {}, {{2, 20}}, R"(
##########.###########
#......#......#......#
#.SSS..#......#LLLLL.#
#.SSS..#.CCC..#LLLLL.#
#.SSS..#.CCC..#LLLLL.#
#...EEE#.CCC..#LLLLL.#
#...EEE#......#LLLLL.#
#...EEE#......#......#
###.#############.####

..MMM.....SSS..YYYY
..MMM.....SSS..YYYY
..MMM.....SSS..YYYY
...............YYYY)"},
    // The Scarecrow's Watch. One Bolt Tower sees everything, and is alone with it. Kites are faster.
    {9, {}, {}, R"(
.........MMM
.........MMM
.........MMM......CCC
..................CCC
........#######...CCC
LLLLL...#.....#
LLLLL...#.BBB.#
LLLLL...#.BBB.#
LLLLL...#.BBB.#
LLLLL...#.....#
........#######...EEE
..................EEE
..................EEE
.........DDD
.........DDD
.........DDD)"},
    // Sock Grumble's Tree. He comes out when somebody touches his yard. Call him early, far from the towers.
    {5, {{572, 10}}, {{1, 12}}, R"(
.........CCC
.........CCC
.........CCC...TTT
...............TTT
...............TTT
YYYY.....LLLLL.....SSS
YYYY.....LLLLL.....SSS
YYYY.....LLLLL.....SSS
YYYY.....LLLLL
.........LLLLL.TTT
PPP............TTT
PPP......EEE...TTT
PPP......EEE
.........EEE)"},
    // The Cider Press. Soup flies far, but never at one's own feet.
    {7, {}, {{2, 24}}, R"(
......EEE...EEE.YYYY
......EEE...EEE.YYYY
......EEE...EEE.YYYY
................YYYY

.....#####.#####
DDD..#OOO...OOO#..DDD
DDD..#OOO...OOO#..DDD
DDD..#OOO...OOO#..DDD
.....#####.#####

........LLLLL
MMM.....LLLLL.....MMM
MMM.....LLLLL.....MMM
MMM.....LLLLL.....MMM
........LLLLL)"},
    // Hollow Hedge. Two hedges, and mousetraps in the hollow between them.
    {8, {}, {}, R"(
###################
#.....m.....m.....#
#.................#
#..#############..#
#m.#SSS.....SSS#.m#
#..#SSS.....SSS#..#
#..#SSSLLLLLSSS#..#
#..#...LLLLLDDD#..#
#m.#...LLLLLDDD#.m#
#..#...LLLLLDDD#..#
#..#CCCLLLLLTTT#..#
#..#CCC.....TTT#..#
#m.#CCC.....TTT#.m#
#..#############..#
#.................#
#.....m.....m.....#
###################)"},
    // The Beehive Wall. A cell for every house. Whoever opens one has opened one.
    {7, {}, {{5, 6}}, R"(
#################
#SSS#CCC#CCC#BBB#
#SSS#CCC#CCC#BBB#
#SSS#CCC#CCC#BBB#
#################
#MMM#.LLLLL.#DDD#
#MMM#.LLLLL.#DDD#
#MMM#.LLLLL.#DDD#
#####.LLLLL.#####
#OOO#.LLLLL.#SSS#
#OOO#########SSS#
#OOO#..YYYY.#SSS#
#####..YYYY.#####
.......YYYY
.......YYYY)"},
    // The Last Apple. All towers look at the road. The lamp stands with its back to the fog.
    {6, {{572, 14}}, {{2, 12}}, R"(
.........#SSS
.........#SSS
.........#SSS
..EEE.CCC.YYYYSSS
..EEE.CCC.YYYYSSS
..EEE.CCC.YYYYSSS
..........YYYY....SSS
.........PPP......SSS
.........PPP..BBB.SSS
LLLLL....PPP..BBB
LLLLL.........BBB
LLLLL.MMM
LLLLL.MMM
LLLLL.MMM.###########)"},
    // Roof Street. Chime towers on both sides of the road. They ring at whoever passes, and at nobody who
    // doesn't.
    {7, {}, {}, R"(
TTT...TTT...TTT
TTT...TTT...TTT
TTT...TTT...TTT..LLLLL
.................LLLLL
.................LLLLL
.................LLLLL
.................LLLLL
TTT...TTT...TTT
TTT...TTT...TTT
TTT...TTT...TTT

...CCC...EEE...MMM
...CCC...EEE...MMM
...CCC...EEE...MMM)"},
    // The Chimney Steps. Each step has a wall, and each wall ends somewhere.
    {7, {}, {{2, 20}}, R"(
..SSS....SSS
..SSS....SSS
..SSS....SSS

##############
........CCC....BBB
........CCC....BBB
........CCC....BBB

......##############
..OOO.....EEE
..OOO.....EEE
..OOO.....EEE

##############

.....LLLLL..TTT.YYYY
.....LLLLL..TTT.YYYY
.....LLLLL..TTT.YYYY
.....LLLLL......YYYY
.....LLLLL)"},
    // The School Bell. Three yards full of pupils. Those from one yard don't know what happens in the next.
    {6, {}, {{1, 16}, {2, 12}, {5, 3}}, R"(
YYYY.....YYYY.....YYYY
YYYY.....YYYY.....YYYY
YYYY.....YYYY.....YYYY
YYYY.....YYYY.....YYYY

...SSS..........SSS
...SSS..........SSS
...SSS..LLLLL...SSS
........LLLLL
........LLLLL
........LLLLL
CCC.....LLLLL......EEE
CCC................EEE
CCC......TTT.......EEE
.........TTT
.........TTT)"},
    // Sofa Grumble's Parlour. He is slow. Everything else here is quick.
    {6, {{573, 14}}, {}, R"(
#####################
#........PPP........#
#.BBB....PPP....BBB.#
#.BBB....PPP....BBB.#
#.BBB...........BBB.#
#.......LLLLL.......#
#.......LLLLL.......#
#.TTT...LLLLL...TTT.#
#.TTT...LLLLL...TTT.#
#.TTT...LLLLL...TTT.#
#...................#
#.CCC...........EEE.#
#.CCC.....mm....EEE.#
#.CCC...........EEE.#
##########..#########)"},
    // The Ballroom. The floor is clear, and that is the trick: dance along the walls.
    {9, {}, {}, R"(
SSS......SSS......SSS
SSS.CCC..SSS..EEE.SSS
SSS.CCC..SSS..EEE.SSS
....CCC.......EEE

.........m.m
........m.m.m
BBB...............BBB
BBB......m.m......BBB
BBB...............BBB
........m.m.m
.........m.m

OOO.....LLLLL.....OOO
OOO.....LLLLL.....OOO
OOO.....LLLLL.....OOO
........LLLLL
........LLLLL)"},
    // The Clock That Still Goes. Towers at every hour but four. It is always a quarter past three somewhere.
    {7, {}, {{2, 16}}, R"(
..........SSS
..........SSS
.....SSS..SSS..SSS
.....SSS.......SSS
.....SSS.......SSS
..........CCC
..TTT.....CCC.....TTT
..TTT.....CCC.....TTT
..TTT.............TTT
....YYYY.LLLLL
BBB.YYYY.LLLLL
BBB.YYYY.LLLLL
BBB.YYYY.LLLLL
.........LLLLL
..TTT
..TTT.....EEE
..TTT.....EEE
..........EEE
.....SSS.......SSS
.....SSS.......SSS
.....SSS..SSS..SSS
..........SSS
..........SSS)"},
    // The Old Lamp Room. Three cellars in the light, and the heroes in the dark between them.
    {6, {{572, 14}, {571, 14}}, {}, R"(
######################
#........CCC.........#
#.CCC....CCC.....CCC.#
#.CCC....CCC.....CCC.#
#.CCC............CCC.#
#....PPP.....PPP.....#
#....PPP.....PPP.....#
#....PPP.....PPP.....#
.................SSS.#
#..EEE..LLLLL....SSS.#
#..EEE..LLLLL....SSS.#
#..EEE..LLLLL........#
#.......LLLLL........#
#.OOO...LLLLLTTT.BBB.#
#.OOO........TTT.BBB.#
#.OOO........TTT.BBB.#
#....................#
######################)"},
    // The Bottom of the Fog. Everybody is here. Nobody is on time.
    {5, {{571, 10}, {573, 10}, {572, 10}}, {{1, 6}}, R"(
#########################
#PPP..BBB..PPP.......PPP#
#PPP..BBB..PPP.......PPP#
#PPP..BBB..PPP.......PPP#
#CCC.................EEE#
#CCC.................EEE#
#CCC...###########...EEE#
#......#m.......m#......#
#YYYY..#..LLLLL..#..YYYY#
#YYYY..#..LLLLL..#..YYYY#
#YYYY..#..LLLLL..#..YYYY#
#YYYY..#..LLLLL..#..YYYY#
#......#..LLLLL..#......#
#......#m.......m#......#
#......###########......#
#OOO....................#
#OOO..TTT..SSS..TTT.....#
#OOO..TTT..SSS..TTT.....#
#.....TTT..SSS..TTT.....#
#.......................#
#########################)"},
};

// The guardians' steps: first a landing with a porch, then two ways around a wall, then a ring.
constexpr std::string_view steps[] = {R"(
......PPP
......PPP
......PPP

SSS..LLLLL..SSS
SSS..LLLLL..SSS
SSS..LLLLL..SSS
.....LLLLL
.....LLLLL)",
                                      R"(
PPP..........PPP
PPP...SSS....PPP
PPP...SSS....PPP
......SSS

##############

SSS..LLLLL..OOO
SSS..LLLLL..OOO
SSS..LLLLL..OOO
.....LLLLL
.....LLLLL)",
                                      R"(
PPP.####.####.PPP
PPP.#.......#.PPP
PPP.#.LLLLL.#.PPP
....#.LLLLL.#
SSS.#.LLLLL.#.BBB
SSS...LLLLL...BBB
SSS.#.LLLLL.#.BBB
....#.......#
....####.####
......PPP
......PPP
......PPP)"};

const Kind* kindOf(char letter) {
    const auto* kind =
        std::find_if(std::begin(kinds), std::end(kinds), [=](const Kind& k) { return k.letter == letter; });
    return kind == std::end(kinds) ? nullptr : kind;
}

constexpr int Ground = 42, HighestLevel = 10;  // tiles; a tile is 2 x 2 cells

}  // namespace

Stage::Stage(int32_t dungeon) : dungeon(dungeon) {
    if (dungeon <= 0) return;
    const int chapter = dungeon < 100 ? 1 : dungeon / 100;
    difficulty = std::min(chapter / 10, 2);
    valley = std::clamp(chapter % 10, 1, 3);
    number = std::clamp(dungeon % 100, 1, 8);
    const int more = difficulty + 1;
    coins = 500 * valley * more * (8 + number);
    dew = 400 * valley * more * (8 + number);
    ribbons = 20 * more * number;
    keepsakes = number % 4 ? 0 : 5 * more;
    experience = 100 * valley * more * number;
}

DungeonTown::DungeonTown(const Stage& stage) : m_grumbles(true) {
    const Plan& plan = plans[stage.valley ? 8 * (stage.valley - 1) + stage.number : 0];
    const auto level = uint8_t(std::min(plan.level + 5 * stage.difficulty, HighestLevel));
    build(plan.map, level);
    store('C', 'M', stage.coins);
    store('E', 'D', stage.dew);
    for (size_t i = 0; i < plan.heroes.size(); ++i)
        heroes.push_back({plan.heroes[i].kind, next('P', i),
                          uint8_t(plan.heroes[i].level + 15 * stage.difficulty), uint8_t(i + 1)});
    for (size_t yard = 0; const uint16_t building = next('Y', yard); ++yard)
        for (const Plan::Soldiers& group : plan.soldiers)
            soldiers.push_back({group.kind, group.count, building, level});
}

DungeonTown::DungeonTown(int floor, const std::vector<uint16_t>& sitters) {
    // The guide looks at a place in front of the middle, and lets the first hero land there.
    const int right = floor ? 0 : -2, down = floor ? 0 : 7;
    build(steps[size_t(floor) % std::size(steps)], uint8_t(std::min(1 + floor / 3, HighestLevel)), right,
          down);
    for (size_t i = 0; i < sitters.size(); ++i)
        if (const uint16_t porch = next('P', i))
            heroes.push_back({sitters[i], porch, uint8_t(1 + 2 * floor), uint8_t(i + 1)});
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
            const Kind* kind = kindOf(rows[size_t(y)][size_t(x)]);
            if (!kind || taken.contains({x, y})) continue;
            for (int i = 0; i < kind->tiles * kind->tiles; ++i)
                taken.insert({x + i % kind->tiles, y + i / kind->tiles});
            const int path = kind->tiles > 1;  // round houses
            houses.push_back({0, uint16_t(houses.size() + 1), uint16_t(2 * (left + x) + path),
                              uint16_t(2 * (top + y) + path), uint8_t(level - 1), idOf(kind->letter)});
        }
}

// Shared among the stores, or the mills where there are none.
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
    return m_grumbles ? kindOf(letter)->lair : kindOf(letter)->id;
}

// 0: there are fewer.
uint16_t DungeonTown::next(char letter, size_t place) const {
    for (const House& house : houses)
        if (house.kind == idOf(letter) && place-- == 0) return house.id;
    return 0;
}

void sendSoldiers(Account& me, const DungeonTown& town, uint16_t id) {
    MSG_RESP_ECTYPESOLDIER record{};
    for (const DungeonTown::Soldiers& group : town.soldiers)
        record.soldiers[record.count++] = {group.building, group.kind, group.count, group.level, 0};
    record.head = {uint16_t(8 + 8 * record.count), id};
    me.send(record);
}

}  // namespace sample
