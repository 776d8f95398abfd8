// `startRace` stores the heroes as they are at the start, `storePlaces` where the player has placed them, and
// `runAgain` simulates the race with these values.
#include "server/RaceCheck.h"

#include <algorithm>
#include <set>

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "engine/base/Random.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Operations.h"

namespace sample {

namespace {

constexpr int Green = gameState(StateArena).map;

// The data that the player's game uses in a race. Not saved.
struct KnownOfRaces {
    std::vector<NewRacingEnemyInfo> rivals;
    std::vector<NewRacingEnemyInfoXData> extras;  // further values of those rivals who are real players
    int32_t power = 0;                            // the player's battle power at the start of the race
    std::vector<HeroSpec> crew;                   // his heroes at the start of the race
    uint32_t seed = 0;
    std::vector<ClientOperation> placed;  // the heroes on the map, and where the player has placed them
    auto fields() { return std::tie(); }
};

// Stores where the player has placed his heroes. The first operations of a race contain all of them.
void storePlaces(Account& me, const MSG_REQUEST_CLIENT_OPERATION& m) {
    std::vector<ClientOperation>& placed = me.get<KnownOfRaces>().placed;
    const auto operations = Message::entries(m.operations, m.count);
    if (placed.empty()) placed.assign(operations.begin(), operations.end());
}

// Whether a point of the map is on the attackers' square with this number, or one cell beside it: players
// place heroes by finger.
bool isOnSquare(battle::Point at, int number) {
    const auto* square = SceneMap::Instance()->GetArenaCell(Green, mapSideOf(CampAttacker), number);
    const CBaseAreaInfo* area = SceneMap::Instance()->GetAreaInfo(Green);
    if (!square || !area) return false;
    SceneStage green(*AStarWalk::Instance());
    green.SetAreaInfo(*area);
    const battle::Point cell = green.GetCellPosition(at);
    const auto isWithin = [=](float column, int first) {
        return column >= float(first - 1) && column <= float(first + square->w);
    };
    return isWithin(cell.x, square->x) && isWithin(cell.y, square->y);
}

// Returns the heroes that the player has placed: six at most, and one of each family.
RaceSide attackersOf(const KnownOfRaces& known) {
    RaceSide side{.power = known.power};
    std::set<int> families;
    for (const ClientOperation& placed : known.placed) {
        const auto hero = std::ranges::find(known.crew, placed.value, &HeroSpec::id);
        const uint8_t square = placed.kind & ClientOperation::KindBits;
        const battle::Point at{float(placed.x), float(placed.y)};
        if (hero == known.crew.end() || side.racers.size() == MostRacers || !isOnSquare(at, square)) continue;
        const bool isNewFamily = families.insert(familyOf(hero->kind)).second;
        if (isNewFamily) side.racers.push_back({.hero = *hero, .cell = square, .at = at});
    }
    return side;
}

}  // namespace

void storeRivals(Account& me, std::span<const NewRacingEnemyInfo> rivals,
                 std::vector<NewRacingEnemyInfoXData> extras) {
    me.get<KnownOfRaces>().rivals.assign(rivals.begin(), rivals.end());
    me.get<KnownOfRaces>().extras = std::move(extras);
}

uint32_t startRace(Account& me) {
    KnownOfRaces& known = me.get<KnownOfRaces>();
    known.power = int32_t(me.get<Profile>().battlePower());
    known.crew.clear();
    known.placed.clear();
    for (const Hero& hero : me.get<Heroes>().crew)
        if (const T_HeroInfo* row = tables().GetHeroInfo(hero.kind); row && !row->UnFight)
            known.crew.push_back(specOf(me, hero));
    return known.seed = uint32_t(engine::randomInt());
}

UnseenRace runAgain(Account& me, int64_t rival) {
    const KnownOfRaces& known = me.get<KnownOfRaces>();
    const auto info = std::ranges::find(known.rivals, rival, &NewRacingEnemyInfo::userId);
    if (info == known.rivals.end()) return {};
    const auto found = std::ranges::find(known.extras, rival, &NewRacingEnemyInfoXData::userId);
    const NewRacingEnemyInfoXData* extras = found == known.extras.end() ? nullptr : &*found;
    RaceSide defenders{.power = info->power};
    for (const RacingHero& slot : Message::entries(info->heroes, info->count)) {
        const int id = int(defenders.racers.size());
        defenders.racers.push_back({.hero = racerOf(slot, id, extras), .cell = slot.cell});
    }
    return race(attackersOf(known), defenders, known.seed);
}

void InstallRaceCheck() { onOperations(storePlaces); }

}  // namespace sample
