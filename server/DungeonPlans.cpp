#include "server/DungeonPlans.h"

#include <algorithm>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/UnitKinds.h"

namespace sample {

namespace {

using namespace Houses;
constexpr uint8_t Bramble = 101, Boulder = 102, Umbrella = 103;
// The kinds for Grumbles are rows of assets/tables/buildings.xml.
constexpr PlannedHouse houses[] = {
    {.letter = 'L', .ofPlayers = GreatLamp, .ofGrumbles = 22, .tiles = 5},
    {.letter = 'M', .ofPlayers = PennyMill, .ofGrumbles = 23, .tiles = 3},
    {.letter = 'C', .ofPlayers = CoinCellar, .ofGrumbles = 24, .tiles = 3},
    {.letter = 'D', .ofPlayers = DewPress, .ofGrumbles = 26, .tiles = 3},
    {.letter = 'E', .ofPlayers = DewCistern, .ofGrumbles = 27, .tiles = 3},
    {.letter = 'Y', .ofPlayers = DrillYard, .ofGrumbles = 28, .tiles = 4},
    {.letter = 'P', .ofPlayers = HeroPorch, .ofGrumbles = 29, .tiles = 3},
    {.letter = 'A', .ofPlayers = CallingBell, .ofGrumbles = 0, .tiles = 4},
    {.letter = 'K', .ofPlayers = SpellKitchen, .ofGrumbles = 0, .tiles = 4},
    {.letter = 'H', .ofPlayers = DrillSchool, .ofGrumbles = 0, .tiles = 4},
    {.letter = 'S', .ofPlayers = SlingerTower, .ofGrumbles = 30, .tiles = 3},
    {.letter = 'B', .ofPlayers = BoltTower, .ofGrumbles = 31, .tiles = 3},
    {.letter = 'O', .ofPlayers = SoupTower, .ofGrumbles = 32, .tiles = 3},
    {.letter = 'T', .ofPlayers = ChimeTower, .ofGrumbles = 33, .tiles = 3},
    {.letter = 'm', .ofPlayers = Mousetrap, .ofGrumbles = 51, .tiles = 1},
    {.letter = '#', .ofPlayers = HedgeWall, .ofGrumbles = 34, .tiles = 1},
    {.letter = 'b', .ofPlayers = Bramble, .ofGrumbles = 0, .tiles = 2},
    {.letter = 'r', .ofPlayers = Boulder, .ofGrumbles = 0, .tiles = 2},
    {.letter = 'u', .ofPlayers = Umbrella, .ofGrumbles = 0, .tiles = 2},
};

// "The First Evening", then three valleys with eight stages each. A plan has the level of its buildings, its
// heroes with their levels, the soldiers of each yard with their number, and the map in letters of `houses`.
// The comments have the names of the stages, and what players can find out there.
const DungeonPlan plans[] = {
    // The First Evening: one Great Lamp, one mill, one press, and a few Grumbles who are easy to beat. The
    // middle of the map stays free.
    {.level = 1,
     .heroes = {{ButtonGrumble, 1}, {CupGrumble, 1}, {CupGrumble, 1}, {ButtonGrumble, 1}},
     .map = R"(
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
    // The Last Street Lamp: a Slinger Tower that reaches only a part of the town, and one hero.
    {.level = 1, .heroes = {{CupGrumble, 2}}, .map = R"(
PPP....MMM
PPP....MMM
PPP....MMM
LLLLL
LLLLL........DDD
LLLLL........DDD
LLLLL..SSS...DDD
LLLLL..SSS
.......SSS)"},
    // Somebody's Garden: the hedge is open on one side.
    {.level = 1, .heroes = {{CupGrumble, 2}}, .map = R"(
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
    // The Wet Bridge: two groups of buildings, and mousetraps on the direct path between them. Attackers can
    // also walk around it.
    {.level = 2, .map = R"(
......SSS.......CCC
......SSS.......CCC
LLLLL.SSS.......CCC.SSS
LLLLL.....m...m.....SSS
LLLLL.......m.......SSS
LLLLL.SSS..m....EEE
LLLLL.SSS.......EEE
......SSS.......EEE)"},
    // Soup Grumble's Porch: a strong hero in one corner of the town, and a Coin Cellar in the opposite one.
    {.level = 2, .heroes = {{SoupGrumble, 2}}, .map = R"(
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
    // The Lost Laundry: a long row of towers that can't help each other. From its end they can be destroyed
    // one after the other.
    {.level = 4, .map = R"(
SSS.....SSS.....SSS
SSS.....SSS.....SSS
SSS.....SSS.....SSS

###################
....MMM...LLLLL..DDD
....MMM...LLLLL..DDD
....MMM...LLLLL..DDD
..........LLLLL
..........LLLLL)"},
    // Postbox Crossing: a Soup Tower in the middle, which hits whole groups.
    {.level = 5, .soldiers = {{Pebbler, 8}}, .map = R"(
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
    // The Long Fence: a hedge with one gate, and mousetraps behind it. A Ram Team can break through
    // elsewhere.
    {.level = 7, .map = R"(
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
    // The Inn without a Door: the hedges have no gate. Attackers can choose where to break through.
    {.level = 3, .heroes = {{SoupGrumble, 5}}, .soldiers = {{Panhead, 8}}, .map = R"(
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
    // The First Apple: the Coin Cellar is outside of the hedge and seems easy to rob, but three towers reach
    // it.
    {.level = 7, .map = R"(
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
    // Ladder Lane: three gardens in a row, with their gates in turn at the bottom and at the top.
    {.level = 6, .soldiers = {{Pebbler, 20}}, .map = R"(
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
    // The Scarecrow's Watch: a single Bolt Tower in the middle, which shoots far.
    {.level = 9, .map = R"(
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
    // Sock Grumble's Tree: this hero comes out when attackers are within reach of his porch. It is best to
    // lure him out early, far from the towers.
    {.level = 5, .heroes = {{SockGrumble, 10}}, .soldiers = {{Panhead, 12}}, .map = R"(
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
    // The Cider Press: two Soup Towers, which shoot far, but can't hit units close to them.
    {.level = 7, .soldiers = {{Pebbler, 24}}, .map = R"(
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
    // Hollow Hedge: two hedges, with mousetraps between them.
    {.level = 8, .map = R"(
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
    // The Beehive Wall: hedges around every building except the yard.
    {.level = 7, .soldiers = {{BigLadle, 6}}, .map = R"(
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
    // The Last Apple: the towers guard the road on the right, and the Great Lamp is far from them on the
    // left.
    {.level = 6, .heroes = {{SockGrumble, 14}}, .soldiers = {{Pebbler, 12}}, .map = R"(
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
    // Roof Street: Chime Towers on both sides of a road. They hit units around them.
    {.level = 7, .map = R"(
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
    // The Chimney Steps: three hedges across the town, one behind the other. Each has an open end, so
    // attackers can walk around it.
    {.level = 7, .soldiers = {{Pebbler, 20}}, .map = R"(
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
    // The School Bell: three yards full of soldiers. Those of the two outer yards don't notice attacks on
    // each other's.
    {.level = 6, .soldiers = {{Panhead, 16}, {Pebbler, 12}, {BigLadle, 3}}, .map = R"(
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
    // Sofa Grumble's Parlour: a slow hero, with Bolt Towers and Chime Towers around the Great Lamp.
    {.level = 6, .heroes = {{SofaGrumble, 14}}, .map = R"(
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
    // The Ballroom: the open middle is full of mousetraps.
    {.level = 9, .map = R"(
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
    // The Clock That Still Goes: towers in a circle, like the hours of a clock. There are none at three and
    // four o'clock.
    {.level = 7, .soldiers = {{Pebbler, 16}}, .map = R"(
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
    // The Old Lamp Room: three Coin Cellars, and the heroes' porches between them.
    {.level = 6, .heroes = {{SockGrumble, 14}, {SoupGrumble, 14}}, .map = R"(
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
    // The Bottom of the Fog: the three large Grumbles, and every kind of tower.
    {.level = 5,
     .heroes = {{SoupGrumble, 10}, {SofaGrumble, 10}, {SockGrumble, 10}},
     .soldiers = {{Panhead, 6}},
     .map = R"(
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

static_assert(std::size(plans) == 1 + Valleys * StagesInValley);

// The floors of the guardians' steps, which repeat: a porch in front of the lamp, two paths around a hedge,
// and a ring of hedges.
constexpr std::string_view floors[] = {R"(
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

const DungeonPlan& planOf(int valley, int number) {
    return plans[valley ? StagesInValley * (valley - 1) + number : 0];
}
std::string_view mapOfFloor(int floor) { return floors[size_t(floor) % std::size(floors)]; }

}  // namespace sample
