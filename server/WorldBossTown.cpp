// The layout that a player chooses for his defence against the world boss's legion. It has only his own
// buildings and heroes, each once.
#include <algorithm>
#include <set>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/WorldBoss.h"

namespace sample {

namespace {

// The layout as the game has sent it, not checked yet.
struct LaidTown {
    std::vector<WBBuildingPosInfo> places;
    std::vector<WBBuildingBindHero> crews;
    auto fields() { return std::tie(); }  // isn't saved
};

void storePlaces(Account& me, const MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO& m) {
    LaidTown& town = me.get<LaidTown>();
    if (m.part <= 1) town = {};  // parts count from 1
    // A valid layout has at most the player's buildings. More would only take memory.
    for (const WBBuildingPosInfo& place : Message::entries(m.buildings, m.count))
        if (town.places.size() < me.get<Town>().buildings.size()) town.places.push_back(place);
}

void storeCrews(Account& me, const MSG_REQUEST_WORLDBOSS_BUILDINGBINDHERO& m) {
    const auto crews = Message::entries(m.buildings, m.count);
    me.get<LaidTown>().crews.assign(crews.begin(), crews.end());
}

// Adds a building, still without heroes. False if the player doesn't have it, if this mode doesn't use it, if
// it is there already, or if it doesn't fit.
bool lay(Account& me, OwnTown& town, const WBBuildingPosInfo& place) {
    const Building* own = me.get<Town>().find(place.building);
    if (!own || !tables().worldBosses().contains(own->baseId) || !isOnHill(own->baseId, place.x, place.y))
        return false;
    const Building house{.x = place.x,
                         .y = place.y,
                         .id = own->id,
                         .baseId = own->baseId,
                         .level = std::max(own->level, int8_t(0))};  // -1 during the first construction
    const auto isInTheWay = [&](const Building& other) {
        return other.id == house.id || overlaps(house, other);
    };
    if (std::ranges::any_of(town.houses, isInTheWay)) return false;
    town.houses.push_back(house);
    return true;
}

// Puts heroes into a building of the town. False if they can't be there.
bool post(OwnTown& town, const WBBuildingBindHero& crew) {
    const auto heroes = Message::entries(crew.heroes, crew.count);
    const auto house = std::ranges::find(town.houses, crew.building, &Building::id);
    if (house == town.houses.end() || heroes.empty()) return false;
    if (holdsHero(*house)) {
        house->stored = heroes[0];
        return heroes.size() == 1;
    }
    constexpr size_t mostInTower = std::size(MSG_BUILDINGBINDHERO().heroes);
    const T_BuildInfo* row = tables().GetBuildInfo(house->baseId);
    if (!row || towerKind(kindOf(*row)) < 0 || heroes.size() > mostInTower) return false;
    // As in the game, towers beyond `MostLegionTowers` fight without their heroes.
    if (town.towers.size() < MostLegionTowers) town.towers[house->id] = {heroes.begin(), heroes.end()};
    return true;
}

}  // namespace

std::optional<OwnTown> laidTown(Account& me) {
    const LaidTown laid = std::exchange(me.get<LaidTown>(), {});
    OwnTown town;
    std::vector<uint8_t> heroes;
    for (const WBBuildingPosInfo& place : laid.places)
        if (!lay(me, town, place)) return std::nullopt;
    for (const WBBuildingBindHero& crew : laid.crews) {
        if (!post(town, crew)) return std::nullopt;
        std::ranges::copy(Message::entries(crew.heroes, crew.count), std::back_inserter(heroes));
    }
    if (town.houses.empty() || !areOwn(me, heroes)) return std::nullopt;
    std::ranges::sort(town.houses, {}, &Building::id);
    return town;
}

void InstallWorldBossTown() {
    on(storePlaces);
    on(storeCrews);
}

}  // namespace sample
