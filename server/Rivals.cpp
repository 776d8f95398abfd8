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
struct House {
    uint8_t kind;
    int x, y;       // tiles
    int light = 1;  // the level of the Great Lamp that allows it
};

bool isTower(uint8_t kind) {
    return typeOf(*tables().GetBuildInfo(kind)) == HouseType::Defence && kind != HedgeWall;
}

std::vector<House> drawn(std::string_view plan) {
    constexpr int ground = 42, plot = 4;  // a tile is 2 x 2 cells
    plan.remove_prefix(1);
    const int left = (ground - plot * int(plan.find('\n'))) / 2;
    int x = left, y = (ground - plot * int(1 + std::ranges::count(plan, '\n'))) / 2;
    std::vector<House> houses;
    for (char letter : plan) {
        const PlannedHouse* kind = plannedAs(letter);
        if (letter == '-' || letter == '|') {
            for (int i = 0; i < plot; ++i)
                houses.push_back({HedgeWall, x + (letter == '-' ? i : 1), y + (letter == '|' ? i : 1)});
        } else if (kind) {
            const int path = kind->tiles < plot;
            houses.push_back({kind->id, x + path, y + path});
        }
        x = letter == '\n' ? left : x + plot;
        y += letter == '\n' ? plot : 0;
    }
    return houses;
}

// The first level of the Great Lamp that allows `count` buildings of this kind.
int lampLevelFor(uint8_t kind, int count) {
    for (uint8_t level = 1;; ++level) {
        const T_BuildLvlInfo* lamp = tables().GetBuildLvlInfo(GreatLamp, level);
        if (!lamp) return level;
        const auto most = lamp->BuildingNum.find(kind);
        if (most == lamp->BuildingNum.end() || most->second >= count) return level;
    }
}

// The buildings of a plan, those nearest to the lamp first. All walls are built together.
std::vector<House> housesOf(std::string_view plan) {
    std::vector<House> houses = drawn(plan);
    const House lamp = *std::ranges::find(houses, GreatLamp, &House::kind);
    std::ranges::stable_sort(
        houses, {}, [&](const House& house) { return std::hypot(house.x - lamp.x, house.y - lamp.y); });
    std::map<uint8_t, int> counts;
    const auto hedges = int(std::ranges::count(houses, HedgeWall, &House::kind));
    for (House& house : houses) {
        const uint8_t kind = isTower(house.kind) ? uint8_t(SlingerTower) : house.kind;
        house.light =
            kind == HedgeWall ? std::max(lampLevelFor(kind, hedges), 2) : lampLevelFor(kind, ++counts[kind]);
    }
    return houses;
}

// With each size a town gets a quarter of what the next level of the lamp allows.
constexpr int SmallestTown = 2, LargestTown = 36, Steps = 4;

void build(Account& rival, int size) {
    const int light = 1 + (size - SmallestTown) / Steps, steps = (size - SmallestTown) % Steps;
    Town& town = rival.get<Town>();
    town = Town(rival);
    int next = 0, porches = 0;
    for (const House& house : housesOf(plans[rival.userId - FirstRival])) {
        // Each size adds a quarter of the buildings for the lamp's next level, but no hedges.
        const bool isNext = house.light == light + 1 && house.kind != HedgeWall;
        const bool isBegun = isNext && next++ % Steps < steps;
        if (house.light > light && !isBegun) continue;
        int level = std::max(light - house.light + 1, 1);
        // Stores are two levels ahead, since they have to hold the town's savings.
        if (house.kind == CoinCellar || house.kind == DewCistern) level += 2;
        constexpr int grownUp = 4;  // level at which a tower becomes that of the plan
        const uint8_t kind = isTower(house.kind) && level < grownUp ? uint8_t(SlingerTower) : house.kind;
        const int path = tables().GetBuildInfo(kind)->Size > 1;
        Building& built = town.add(kind, uint16_t(2 * house.x + path), uint16_t(2 * house.y + path));
        built.level = int8_t(std::min(level, int(tables().GetBuildInfo(kind)->Levels.size())) - 1);
        if (kind == HeroPorch) built.stored = ++porches;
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
    for (int i = 0; i < std::min<int>(1 + size / 4, std::size(families)); ++i)
        crew.push_back({.exp = uint32_t(50 * (size - 1) * size),
                        .talent = uint16_t(10 * i + 11),
                        .kind = families[size_t(rival.userId + i) % std::size(families)],
                        .id = uint8_t(i + 1)});
}

struct Hoard {
    double counted = 0;          // when the coins and dew were last increased
    int32_t coins = 0, dew = 0;  // what the rival has if nobody has robbed him
};

// Sets the rival's coins and dew. What he has at most depends on the day, and differs between rivals.
void save(Account& rival, int size, int64_t day) {
    Hoard& hoard = rival.get<Hoard>();
    const double rest = savedSince(hoard.counted);
    const int worth = 4'000 * size + 200 * size * size;
    const int64_t chance = rival.userId * 19 + day * 23;
    const auto fill = [&](Money kind, int32_t& full, int64_t percent) {
        int32_t& has = rival.get<Purse>()[kind];
        const double part = full ? double(has) / full : 0;
        full = int32_t(worth * percent / 100);
        has = int32_t(std::lround(full * std::min(part + rest, 1.)));
    };
    fill(Coins, hoard.coins, 75 + chance % 51);
    fill(Dew, hoard.dew, 30 + chance * 7 % 51);
}

struct Acquaintance {
    double began = 0;  // when the player first met a rival
};

struct Standing {
    int size = 0;
};

}  // namespace

std::span<const PlayerStart> rivals() {
    static const std::vector<PlayerStart> all = [] {
        std::vector<PlayerStart> made;
        for (const char* name : names)
            made.push_back({.userId = FirstRival + int64_t(made.size()),
                            .name = name,
                            .level = SmallestTown,
                            .town = ""});
        return made;
    }();
    return all;
}

double savedSince(double& counted) {
    constexpr double aMinute = ms(Minute), halfADay = ms(12 * Hour);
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
    // Some rivals are one size ahead, and some one behind.
    constexpr int ahead[] = {0, 0, 1, -1, 0, 1, -1};
    const Profile& his = player.get<Profile>();
    const int lamp = highestLevel(player, GreatLamp);
    const int size = std::clamp(std::max<int>(lamp, his.level) + std::min(days / 2, lamp / 2) +
                                    ahead[size_t(rival.userId - FirstRival) % std::size(ahead)],
                                SmallestTown, LargestTown);
    if (std::exchange(rival.get<Standing>().size, size) != size) build(rival, size), addHeroes(rival, size);
    save(rival, size, int64_t(now() / ms(Day)));
    rival.get<Purse>()[Ribbons] = 3 + size * size / 12;
    Profile& profile = rival.get<Profile>();
    profile.level = his.level;
    profile.more = his.more - int32_t(his.battlePower() / 10);
}

}  // namespace sample
