// The layouts of team defence: converts the player's plan to the servers' record, computes its battle power,
// and lists the buildings of a member in the battle.
#include <algorithm>
#include <array>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/scene/map/SceneMap.h"

namespace {

bool isPorch(const T_BuildInfo& row) { return kindOf(row) == HouseKind::HeroPorch; }
bool isTower(const T_BuildInfo& row) { return towerKind(kindOf(row)) >= 0; }
bool isWall(const T_BuildInfo& row) { return kindOf(row) == HouseKind::HedgeWall; }

// Rounds the sum down after each step, so that all devices show the same power.
int32_t add(int32_t power, float more) { return int32_t(float(power) + more); }

// The levels of all lines of a hero's verse. A rune replaces the four lines, and counts as if each had its
// level.
int levelsOfVerse(std::array<uint16_t, 4> posys) {
    constexpr int firstRune = 4001;
    int levels = 0;
    for (uint16_t id : posys) {
        const T_EquipmentLvlInfo* line = gearTables().GetConsumeItemInfo(id);
        if (id >= firstRune) return line ? int(posys.size()) * line->Lvl : 0;
        if (line) levels += line->Lvl;
    }
    return levels;
}

float powerOf(const TeamDefendBuilding::PorchHero& hero) {
    const T_HeroInfo* kind = heroTables().GetHeroInfo(hero.kind);
    const T_TalentInfo* talent = talentTables().GetTalentInfo(hero.talent);
    if (!kind || !talent) return 0;
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(talent->SkillID[0]));
    const int value =
        hero.level * 10 + kind->Quality * 200 + hero.posyLevel * 30 + levelsOfVerse(hero.posys) * 150;
    return float(value) * (1 + 0.03f * hero.skillLevel + 0.03f * float(skill ? skill->Lvl : 0));
}

}  // namespace

uint8_t levelIn(const TeamDefendBuilding& layout, uint16_t kind) {
    for (const TeamDefendBuilding::KindLevel& entry : layout.levels)
        if (entry.kind && entry.kind == kind) return entry.level;
    return 0;
}

TeamDefendBuilding MakeTeamDefendBuilding(const BuildingLayout& layout) {
    TeamDefendBuilding record{};
    size_t porches = 0, towers = 0;
    const auto owned = [](int32_t id) { return id > 0 && ownHero(uint32_t(id)); };
    for (const auto& [key, place] : layout) {
        const T_BuildInfo* kind = buildingTables().GetBuildInfo(uint16_t(place.building));
        if (!kind || record.count == std::size(record.houses)) continue;
        if (isPorch(*kind)) {
            if (porches == std::size(record.porches)) continue;
            const int32_t hero = place.heroes.empty() ? 0 : place.heroes[0];
            record.porches[porches++].id = uint8_t(owned(hero) ? hero : 0);
        } else if (isTower(*kind)) {
            if (towers == std::size(record.towers)) continue;
            TeamDefendBuilding::Crew& crew = record.towers[towers++];
            for (int32_t hero : place.heroes)
                if (owned(hero) && crew.count < std::size(crew.heroes))
                    crew.heroes[crew.count++] = uint8_t(hero);
        }
        record.houses[record.count++] = {
            .x = uint8_t(place.x), .y = uint8_t(place.y), .kind = uint8_t(place.building)};
    }
    return record;
}

// --- In the battle

// The hero on a member's porch. `porch` and `member` count from 0.
static HeroSpec heroOf(const TeamDefendPlayerInfo& player, size_t porch, int member) {
    // The pets' ids begin here, above those of all heroes.
    constexpr int petIds = TeamSeats::Count * TeamDefend::HeroesEach;
    const TeamDefendBuilding::PorchHero& entry = player.layout.porches[porch];
    const TeamDefendPet& pet = player.helpers.pets[porch];
    const EctypeSoulArms& arms = player.helpers.arms[porch].arms;
    if (!entry.id) return {};
    HeroSpec spec = HeroSpec::of(entry);
    spec.id = member * TeamDefend::HeroesEach + entry.id;
    spec.skillLevel = entry.skillLevel;
    if (arms.hero == entry.id) spec.soulArms = arms;
    if (pet.kind && pet.hero == entry.id)
        spec.pet = {.kind = pet.kind, .id = spec.id + petIds, .level = pet.level, .skillExp = pet.skillExp};
    return spec;
}

std::vector<TeamHouse> TeamDefender::houses(int member, uint16_t lastId) const {
    const TeamDefendBuilding& layout = player.layout;
    std::vector<TeamHouse> all;
    size_t porch = 0, tower = 0;
    for (const auto& house : Message::entries(layout.houses, layout.count)) {
        TeamHouse& entry = all.emplace_back();
        entry = {.id = ++lastId,
                 .kind = house.kind,
                 .level = levelIn(layout, house.kind),
                 .at = places[all.size() - 1]};
        const T_BuildInfo* kind = buildingTables().GetBuildInfo(house.kind);
        if (!kind) continue;
        if (isPorch(*kind) && porch < std::size(layout.porches)) entry.hero = heroOf(player, porch++, member);
        if (isTower(*kind) && tower < std::size(layout.towers)) {
            const TeamDefendBuilding::Crew& crew = layout.towers[tower++];
            if (!crew.count) continue;
            entry.towerKind = towerKind(kindOf(*kind));
            std::ranges::copy(crew.levels, entry.crew.begin());
        }
    }
    return all;
}

int teamDefendMap(int32_t stage) {
    return teamTables().GetTeamDefendGroupId(stage) == TeamDefend::SecondGroup ? Maps::FogRoad
                                                                               : Maps::HomeHill;
}

bool hasHouse(const BuildingLayout& layout) {
    return std::ranges::any_of(layout, [](const auto& entry) {
        const T_BuildInfo* kind = buildingTables().GetBuildInfo(uint16_t(entry.second.building));
        return kind && !isWall(*kind);
    });
}

// Counts the heroes on porches, the hedges, and the towers with the bonuses of their crews.
int32_t GetTeamDefendPower(const TeamDefendBuilding& layout) {
    int32_t power = 0;
    size_t porch = 0, tower = 0;
    for (const TeamDefendBuilding::House& house : Message::entries(layout.houses, layout.count)) {
        const T_BuildInfo* kind = buildingTables().GetBuildInfo(house.kind);
        if (!kind) continue;
        if (isPorch(*kind)) {
            if (porch < std::size(layout.porches)) power = add(power, powerOf(layout.porches[porch++]));
            continue;
        }
        const bool isListed = isTower(*kind) && tower < std::size(layout.towers);
        const TeamDefendBuilding::Crew crew = isListed ? layout.towers[tower++] : TeamDefendBuilding::Crew{};
        const T_BuildLvlInfo* level =
            buildingTables().GetBuildLvlInfo(house.kind, levelIn(layout, house.kind));
        if (!level) continue;
        if (isWall(*kind)) power += int32_t(level->Fighting_Power);
        if (isListed) {
            const float factor = 1 + 0.03f * crew.levels[0] + 0.04f * crew.levels[1] + 0.05f * crew.levels[2];
            power = add(power, float(level->Fighting_Power) * factor);
        }
    }
    return power;
}
