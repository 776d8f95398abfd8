// The towns of rivals: first their plans, then how they grow. Begin reading at `updateRival`.
#include "server/Rivals.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>
#include <vector>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "server/Barracks.h"
#include "server/DungeonPlans.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Town.h"

namespace sample {

namespace {

// The plans of the towns: each letter is a plot of 4 x 4 tiles with a building of `plannedAs`; - and | are
// hedges. Towns grow from the Great Lamp L outwards, roughly. Towers B, O and T are Slinger Towers at first.
constexpr const char* plans[World::Rivals] = {
    // One long row of houses, with the lamp near its end.
    R"(
b.S.P.S.
YLCMEDPB
.S.A.T.r
PK.S.HMC
u...YDS.
S.P..P.S)",
    // Houses at the left, a line of towers at the right, and free ground between them.
    R"(
MDP..S.u
CL...BS.
EPM..S..
YAK..TS.
DPC..O..
b.HY...r
P.S.P...)",
    // A horseshoe, open at the bottom.
    R"(
u.SPS.b
SMCLEDS
BY...YT
PA...KP
MS...SD
rC...H.
P..S..P)",
    // A long diagonal, with the lamp at its upper end.
    R"(
LPS....u
SCMA...
.EDSY..b
b..PSKM.
...DTPHS
r...YBCP
..P.S.PM)",
    // Four quarters around the lamp, each with something else in it.
    R"(
SM..u.PD
YP.S..SA
...CLE..
r.S..S.b
KM....DH
SPB..TYC
P.M..P..)",
    // A row of towers, and a wall behind it.
    R"(
S.TS.S.B
--.--.--
b.PCLEP.
.MAS..YD
uPK.H.Mr
..D.Y.C.
P.S.P.SM)",
    // The lamp in one corner.
    R"(
LSP.M.Cu
SMA.S..
E.YK..Dr
P..TS.
D.B.YHPS
Cb..P.M.
..S.P..S)",
    // No order, and many gaps.
    R"(
S.M.P.S
.C.D.Y.u
P.S.S.M
bE.L.A.r
D.B.T.P
.Y.K.H.
S.M.P.C
.P...P.)",
    // Long and narrow.
    R"(
uSPSr
MCADS
.ELS.
YPMPY
DTKSB
b.HMC
PSMSP)",
    // A wall from top to bottom, with a gap at its lower end.
    R"(
.S|P.b.
YM|CPS.
AS|LEDr
K.|S.M.
HP|BYPT
u.|DCS.
S..PS.M)",
    // Most towers in one group.
    R"(
M.P.D.Pu
YCLEA..b
.SSS.K.M
.STB.YPD
r..H..C.
P..S.P.B)",
    // The lamp at the top, and most other houses below it.
    R"(
.b.L.u.
..SES..
.MPCDA.
SYP.MKS
BDPHTPYC
r..S.M..
M.P..S.P)",
    // The lamp at the bottom, behind most other houses.
    R"(
u.MSD..b
MYPCPAD
S.B.T.S
.P.H.P.r
.SKESY.
..CLM..
.P...PS)",
    // A crossroads with a tower at each end.
    R"(
r..S..u
.MPCPD.
.A.E.Y.
S..L..S
.K.S.H.
.DYPMT.
b.CBP..
P..S..P)"};

constexpr const char* names[World::Rivals] = {
    "Hetty Brine",     "Barnaby Lint",  "Clara Quince", "Wendel Tallow",    "Minna Skillet",
    "Rufus Hobnail",   "Effie Cork",    "Ambrose Suet", "Greta Hatpin",     "Osbert Fern",
    "Lila Gooseberry", "Humphrey Snug", "Nora Plumbob", "Caspar Thimblerig"};

using namespace Houses;
constexpr int CellsOfTile = 2;  // a tile is 2 x 2 cells

struct House {
    uint8_t kind;
    int x, y;           // in tiles
    int lampLevel = 1;  // the level of the Great Lamp that allows it
};

bool isTower(uint8_t kind) {
    return typeOf(*tables().GetBuildInfo(kind)) == HouseType::Defence && kind != HedgeWall;
}

// Reads a plan, and places the town in the middle of the hill.
std::vector<House> drawn(std::string_view plan) {
    constexpr int hill = 42, plot = 4;  // widths in tiles
    plan.remove_prefix(1);              // each plan begins with a line break
    const int columns = int(plan.find('\n')), rows = 1 + int(std::ranges::count(plan, '\n'));
    const int left = (hill - plot * columns) / 2;
    int x = left, y = (hill - plot * rows) / 2;
    std::vector<House> houses;
    for (char letter : plan) {
        if (letter == '\n') {
            x = left;
            y += plot;
            continue;
        }
        if (letter == '-') {
            for (int i = 0; i < plot; ++i) houses.push_back({HedgeWall, x + i, y + 1});
        } else if (letter == '|') {
            for (int i = 0; i < plot; ++i) houses.push_back({HedgeWall, x + 1, y + i});
        } else if (const PlannedHouse* kind = plannedAs(letter)) {
            // A free tile beside houses that don't fill their plot.
            const int path = kind->tiles < plot ? 1 : 0;
            houses.push_back({kind->ofPlayers, x + path, y + path});
        }
        x += plot;
    }
    return houses;
}

// Returns the first level of the Great Lamp that allows `count` buildings of this kind.
int lampLevelFor(uint8_t kind, int count) {
    for (uint8_t level = 1;; ++level) {
        const T_BuildLvlInfo* lamp = tables().GetBuildLvlInfo(GreatLamp, level);
        if (!lamp) return level;
        const auto most = lamp->BuildingNum.find(kind);
        if (most == lamp->BuildingNum.end() || most->second >= count) return level;
    }
}

// Returns the buildings of a plan, those nearest to the lamp first. All walls are built together.
std::vector<House> housesOf(std::string_view plan) {
    std::vector<House> houses = drawn(plan);
    const House lamp = *std::ranges::find(houses, GreatLamp, &House::kind);
    std::ranges::stable_sort(
        houses, {}, [&](const House& house) { return std::hypot(house.x - lamp.x, house.y - lamp.y); });
    std::map<uint8_t, int> counts;
    const auto hedges = int(std::ranges::count(houses, HedgeWall, &House::kind));
    for (House& house : houses) {
        if (house.kind == HedgeWall) {
            constexpr int firstWalls = 2;  // towns have no walls below this level of the Great Lamp
            house.lampLevel = std::max(lampLevelFor(HedgeWall, hedges), firstWalls);
        } else {
            const uint8_t kind = isTower(house.kind) ? uint8_t(SlingerTower) : house.kind;
            house.lampLevel = lampLevelFor(kind, ++counts[kind]);
        }
    }
    return houses;
}

// The level of a town's lamp rises with every fourth size. Each size in between adds a quarter of the
// buildings that the next level allows, but no hedges.
constexpr int SmallestTown = 2, LargestTown = 36, SizesALevel = 4;

void build(Account& rival, int size) {
    const int lampLevel = 1 + (size - SmallestTown) / SizesALevel;
    const int quarters = (size - SmallestTown) % SizesALevel;
    Town& town = rival.get<Town>();
    town = Town(rival);
    // Buildings so far: those that the lamp's next level allows, and Hero Porches.
    int upcoming = 0, porches = 0;
    for (const House& house : housesOf(plans[rival.userId - FirstRival])) {
        const bool isUpcoming = house.lampLevel == lampLevel + 1 && house.kind != HedgeWall;
        const bool isBuiltEarly = isUpcoming && upcoming % SizesALevel < quarters;
        if (isUpcoming) ++upcoming;
        if (house.lampLevel > lampLevel && !isBuiltEarly) continue;
        int level = std::max(lampLevel - house.lampLevel + 1, 1);
        // Stores are two levels ahead, since they have to hold the town's savings.
        if (house.kind == CoinCellar || house.kind == DewCistern) level += 2;
        constexpr int grownUp = 4;  // level at which a tower becomes that of the plan
        const uint8_t kind = isTower(house.kind) && level < grownUp ? uint8_t(SlingerTower) : house.kind;
        const T_BuildInfo& row = *tables().GetBuildInfo(kind);
        const int path = row.Size > 1 ? 1 : 0;  // width of the path around the building, in cells
        Building& built =
            town.add(kind, uint16_t(CellsOfTile * house.x + path), uint16_t(CellsOfTile * house.y + path));
        built.level = int8_t(std::min(level, int(row.Levels.size())) - 1);
        if (kind == HeroPorch) built.stored = ++porches;  // the id of the hero on the porch
        constexpr int hours = 2;  // mills and presses contain what they produce in this time
        if (kind == PennyMill || kind == DewPress)
            built.stored = hours * levelOf(built)->Resource_Productivity;
    }
    rival.get<Barracks>() = Barracks(rival);
}

void addHeroes(Account& rival, int size) {
    constexpr uint16_t families[] = {MartaRye,    TamParcel, GrannyThistle, OldBodkin,
                                     WispCaraway, Burl,      FennRushlight};
    std::vector<Hero>& crew = rival.get<Heroes>().crew;
    crew.clear();
    const int count = std::min<int>(1 + size / 4, std::size(families));
    for (int i = 0; i < count; ++i)
        crew.push_back({.exp = uint32_t(50 * (size - 1) * size),
                        .talent = talentOf(i + 1),
                        .kind = families[size_t(rival.userId + i) % std::size(families)],
                        .id = uint8_t(i + 1)});
}

struct Hoard {
    double counted = 0;          // when the coins and dew were last increased
    int32_t coins = 0, dew = 0;  // what the rival has if nobody has robbed him
};

// Adds what the rival has earned to his coins and dew. Their limits depend on the day, and differ between
// rivals: 75 to 125 percent of his town's worth in coins, and 30 to 80 percent in dew.
void save(Account& rival, int size) {
    Hoard& hoard = rival.get<Hoard>();
    const double earned = savedSince(hoard.counted);
    const int worth = 4'000 * size + 200 * size * size;
    const auto day = int64_t(now() / ms(Day));
    const int64_t chance = rival.userId * 19 + day * 23;
    const auto fill = [&](Money kind, int32_t& full, int64_t percent) {
        int32_t& has = rival.get<Purse>()[kind];
        const double part = full ? double(has) / full : 0;
        full = int32_t(worth * percent / 100);
        has = int32_t(std::lround(full * std::min(part + earned, 1.)));
    };
    fill(Coins, hoard.coins, 75 + chance % 51);
    fill(Dew, hoard.dew, 30 + chance * 7 % 51);
}

struct Acquaintance {
    double began = 0;  // when the player first met a rival
};

struct Standing {
    int size = 0;  // size of the rival's town; 0: it isn't built yet
};

}  // namespace

std::span<const PlayerStart> rivals() {
    static const std::vector<PlayerStart> all = [] {
        std::vector<PlayerStart> made;
        for (const char* name : names)
            made.push_back({.userId = FirstRival + int64_t(made.size()),
                            .name = name,
                            .level = SmallestTown,
                            .town = ""});  // `build` adds the houses
        return made;
    }();
    return all;
}

double savedSince(double& counted) {
    constexpr double aMinute = ms(Minute), halfADay = ms(12 * Hour);  // in milliseconds, like `now`
    const double passed = counted > 0 ? now() - counted : halfADay;
    if (passed < aMinute) return 0;
    counted = now();
    return std::min(passed / halfADay, 1.0);
}

void updateRival(Account& rival, Account& player) {
    if (!isRival(rival.userId)) return;
    double& began = player.get<Acquaintance>().began;
    if (!began) began = now();
    const auto days = int((now() - began) / ms(Day));
    const Profile& playersProfile = player.get<Profile>();
    const int lampLevel = highestLevel(player, GreatLamp);
    // One size every other day, up to half the lamp's level.
    const int grown = std::min(days / 2, lampLevel / 2);
    // Some rivals are one size ahead, and some one behind.
    constexpr int ahead[] = {0, 0, 1, -1, 0, 1, -1};
    const int size = std::clamp(std::max<int>(lampLevel, playersProfile.level) + grown +
                                    ahead[size_t(rival.userId - FirstRival) % std::size(ahead)],
                                SmallestTown, LargestTown);
    if (std::exchange(rival.get<Standing>().size, size) != size) {
        build(rival, size);
        addHeroes(rival, size);
    }
    save(rival, size);
    rival.get<Purse>()[Ribbons] = 3 + size * size / 12;
    // The rival has the player's level, and a tenth less battle power.
    Profile& profile = rival.get<Profile>();
    profile.level = playersProfile.level;
    profile.extraPower = playersProfile.extraPower - int32_t(playersProfile.battlePower() / 10);
}

}  // namespace sample
