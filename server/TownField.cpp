#include "server/TownField.h"

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/Modes.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "server/Barracks.h"
#include "server/DungeonTowns.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr int64_t Nobodys = -1;

}  // namespace

TownField::TownField(BattleOwner& umpire, uint32_t seed) : battle(gameTables(), walk, &umpire) {
    battle.SetRandomSeed(seed);
}

void TownField::standOn(int map) {
    const CBaseAreaInfo* ground = SceneMap::Instance()->GetAreaInfo(map);
    battle.InitRegionInfo(ground ? *ground : CBaseAreaInfo{});
}

const ::Hero* TownField::made(const HeroSpec& spec) { return m_made.emplace_back(spec.make()).get(); }

void TownField::defend(Account& owner) {
    constexpr int anyCoat = -1;  // all have their cells in the same places
    standOn(MapManager::GetInstance()->mapOfSkin(anyCoat));
    m_sides.ReSetTeamId(Nobodys);
    const BuildingSkins paint = paintOf(owner);
    Heroes& heroes = owner.get<Heroes>();
    const auto find = [&](uint32_t id) {
        const Hero* hero = heroes.find(id);
        return hero ? made(HeroSpec::of(*hero)) : nullptr;
    };
    for (const Building& house : filledTown(owner)) {
        const bool binds = isA(house, HouseKind::HeroPorch) || isA(house, HouseKind::CarvedPost);
        const ::Hero* hero = binds ? find(uint32_t(house.stored)) : nullptr;
        if (hero && isA(house, HouseKind::HeroPorch)) m_defenders.push_back(hero);
        m_sides.PushHouse({.value = house.stored,
                           .id = house.id,
                           .x = int16_t(house.x),
                           .y = int16_t(house.y),
                           .level = uint8_t(house.level),
                           .staticId = house.baseId},
                          paint, hero);
    }
    for (const auto& [tower, ids] : heroes.towers) {
        std::vector<const ::Hero*> bound;
        for (uint8_t id : ids)
            if (const ::Hero* hero = find(id)) bound.push_back(hero);
        m_sides.PushTower(tower, bound);
    }
    const Barracks& barracks = owner.get<Barracks>();
    for (const auto& [yard, soldiers] : barracks.soldiers)
        for (auto [soldier, count] : soldiers)
            for (int i = 0; owner.get<Town>().find(yard) && i < count; ++i)
                battle.PushSoldier(uint16_t(yard), soldier, barracks.soldierLevel(soldier));
}

void TownField::defend(const DungeonTown& town) {
    constexpr int fogRoad = 5, guardiansSteps = 32;
    standOn(town.floor ? guardiansSteps : fogRoad);
    m_sides.ReSetTeamId(Nobodys);
    for (const DungeonTown::House& house : town.houses)
        battle.PushDungeonBuilding({.value = house.stored,
                                    .id = house.id,
                                    .x = int16_t(house.x),
                                    .y = int16_t(house.y),
                                    .level = house.level,
                                    .staticId = house.kind});
    for (const DungeonTown::Soldiers& group : town.soldiers)
        for (int i = 0; i < group.count; ++i) battle.PushSoldier(group.building, group.kind, group.level);
    const T_CampDungeonInfo* floor = town.floor;
    for (const DungeonTown::Hero& hero : town.heroes) {
        const ::Hero* guard = made({.kind = hero.kind,
                                    .id = hero.id,
                                    .level = hero.level,
                                    .skillLevel = DungeonTown::skillOf(hero) + 1,
                                    .protectorLevel = uint8_t(floor ? floor->MonsterCamp : 0)});
        if (guard && floor) m_sides.PushCampDungeonHero(*guard, hero.building, floor->UpHp, floor->UpAdd);
        if (guard && !floor) m_sides.PushDungeonHero(*guard, hero.building);
    }
    if (floor)
        m_sides.PushProtector(GameInstanceManager::GetProtectorData(floor->CampType, floor->MonsterCamp),
                              CampDefender, Nobodys);
}

void TownField::defend(const Lair& lair) {
    constexpr uint8_t platformKind = 15;
    standOn(lair.map);
    m_boost = lair.boost;
    m_sides.ReSetTeamId(Nobodys);
    uint16_t platform = 0;
    for (const Lair::Boss& boss : lair.bosses) {
        ++platform;
        if (!boss.hp && !boss.health) continue;
        CBaseBuilding* under = battle.PushDungeonBuilding({.id = platform,
                                                           .x = int16_t(boss.x),
                                                           .y = int16_t(boss.y),
                                                           .level = boss.platform,
                                                           .staticId = platformKind});
        const ::Hero* hero = made(boss.hero);
        CBaseSoldier* unit = under && hero ? m_sides.PushDefenderHero(*hero, platform) : nullptr;
        if (!unit) continue;
        under->shown = false;
        if (boss.hp) DungePlayer::keepHealth(unit, boss.hp, boss.maxHP);
        m_sides.Strengthen(*unit, boss.health, boss.attack);
        if (lair.isGuarded) m_defenders.push_back(hero);
    }
}

void TownField::begin(E_Game_State state, const Attackers& attackers, int32_t defenderPower, uint16_t loot) {
    Account& owner = attackers.owner;
    std::vector<const ::Hero*> heroes, well;
    for (uint8_t id : attackers.heroes) {
        const Hero* known = owner.get<Heroes>().find(id);
        // Neighbours go out as they stand at home.
        const ::Hero* hero = !known                      ? nullptr
                             : isNeighbour(owner.userId) ? made(HeroSpec::of(*known))
                                                         : made(specOf(owner, *known));
        if (!hero) continue;
        heroes.push_back(m_attackers[id] = hero);
        if (std::ranges::count(attackers.well, id)) well.push_back(hero);
    }
    m_sides.PushProtector(GameInstanceManager::GetProtectorData(well), CampAttacker, owner.userId);
    m_sides.PushProtector(GameInstanceManager::GetProtectorData(m_defenders), CampDefender, Nobodys);
    m_sides.SetDefenderBattlePower(defenderPower, loot);
    m_sides.Start(state, int32_t(owner.get<Profile>().battlePower()), heroes);
    m_sides.ReSetTeamId(owner.userId);
}

void TownField::land(uint8_t hero, battle::Point at) {
    if (const auto found = m_attackers.find(hero); found != m_attackers.end())
        m_sides.attack(*found->second, at, m_boost ? m_boost(*found->second) : HeroBoost{});
}

void TownField::land(uint16_t soldier, uint8_t level, battle::Point at) {
    CBaseSoldier* unit = battle.PushSoldier(0, soldier, level);
    if (!unit) return;
    unit->setPosition(at);
    battle.AddAttackerSoldier(*unit);
}

}  // namespace sample
