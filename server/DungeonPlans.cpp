#include "server/DungeonPlans.h"

#include <algorithm>

namespace sample {

namespace {

constexpr PlannedHouse houses[] = {{'L', 1, 22, 5},    // Great Lamp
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
const DungeonPlan plans[] = {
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

}  // namespace

const PlannedHouse* plannedAs(char letter) {
    const auto* house = std::ranges::find(houses, letter, &PlannedHouse::letter);
    return house == std::end(houses) ? nullptr : house;
}

const DungeonPlan& planOf(int valley, int number) { return plans[valley ? 8 * (valley - 1) + number : 0]; }
std::string_view stepsOf(int floor) { return steps[size_t(floor) % std::size(steps)]; }

}  // namespace sample
