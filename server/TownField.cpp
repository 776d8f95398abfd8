#include "server/TownField.h"

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GuildDomain/GuildDefence.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/scene/map/GroundEdge.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "server/Barracks.h"
#include "server/DungeonTowns.h"
#include "server/Raid.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr int64_t NoOwner = SceneBattleInterface::NoOwner;

}  // namespace

bool mayLand(battle::Point at, const SceneStage& stage, std::span<const Building> houses) {
    const battle::Point cell = stage.GetCellPosition(at);
    if (cell == battle::Nowhere) return false;
    if (isAtEdge(int(cell.x), int(cell.y), HillCells, HillCells)) return true;
    return std::ranges::none_of(houses, [&](const Building& house) {
        const T_BuildInfo* row = tables().GetBuildInfo(house.baseId);
        if (!row || isA(house, HouseType::Trap)) return false;
        const int around = row->Lattice2 + row->Lattice3;
        // `start`: the house's first column or row.
        const auto covers = [&](float place, int start) {
            return place >= float(start - around) && place < float(start + row->Lattice1 + around);
        };
        return covers(cell.x, house.x) && covers(cell.y, house.y);
    });
}

TownField::TownField(BattleOwner& umpire, uint32_t seed) : battle(gameTables(), walk, &umpire) {
    battle.SetRandomSeed(seed);
}

void TownField::setMap(int map) {
    const CBaseAreaInfo* ground = SceneMap::Instance()->GetAreaInfo(map);
    battle.InitRegionInfo(ground ? *ground : CBaseAreaInfo{});
}

::Hero* TownField::make(const HeroSpec& spec) { return m_made.emplace_back(spec.make()).get(); }

void TownField::placeBuildings(Account& owner, const std::vector<Building>& houses, const FindHero& find) {
    constexpr int anyCoat = -1;  // all skins of the map have the same cells
    setMap(MapManager::GetInstance()->mapOfSkin(anyCoat));
    const BuildingSkins paint = paintOf(owner);
    for (const Building& house : houses) {
        const ::Hero* hero = holdsHero(house) ? find(uint32_t(house.stored)) : nullptr;
        if (hero && isA(house, HouseKind::HeroPorch)) m_defenders.push_back(hero);
        m_sides.PushHouse({.value = house.stored,
                           .id = house.id,
                           .x = int16_t(house.x),
                           .y = int16_t(house.y),
                           .level = uint8_t(house.level),
                           .staticId = house.baseId},
                          paint, hero);
    }
}

void TownField::placeCrews(const std::map<uint16_t, std::vector<uint8_t>>& towers, const FindHero& find) {
    for (const auto& [tower, ids] : towers) {
        std::vector<const ::Hero*> bound;
        for (uint8_t id : ids)
            if (const ::Hero* hero = find(id)) bound.push_back(hero);
        m_sides.PushTower(tower, bound);
    }
}

void TownField::placeSoldiers(Account& owner) {
    const Barracks& barracks = owner.get<Barracks>();
    for (const auto& [yard, soldiers] : barracks.soldiers) {
        if (!owner.get<Town>().find(yard)) continue;
        for (auto [soldier, count] : soldiers)
            for (int i = 0; i < count; ++i)
                battle.PushSoldier(uint16_t(yard), soldier, barracks.soldierLevel(soldier));
    }
}

// Uses `HeroSpec::of` for the heroes, since the attacker's game gets only these values.
void TownField::defend(Account& owner) {
    m_sides.ReSetTeamId(NoOwner);
    const auto find = [&](uint32_t id) {
        const Hero* hero = owner.get<Heroes>().find(id);
        return hero ? make(HeroSpec::of(*hero)) : nullptr;
    };
    placeBuildings(owner, townForRaiders(owner), find);
    placeCrews(owner.get<Heroes>().towers, find);
    placeSoldiers(owner);
}

void TownField::defend(Account& owner, const OwnTown& town) {
    m_sides.ReSetTeamId(owner.userId);
    const auto find = [&](uint32_t id) -> const ::Hero* {
        const Hero* hero = owner.get<Heroes>().find(id);
        if (!hero) return nullptr;
        HeroSpec spec = specOf(owner, *hero);
        if (!town.isHome) spec.pet = {};
        return make(spec);
    };
    placeBuildings(owner, town.houses, find);
    if (town.isHome) placeSoldiers(owner);
    placeCrews(town.towers, find);
}

void TownField::defend(const MSG_RESP_GUILD_DEFEND_BUILD& hill, const MSG_RESP_GUILD_DEFEND_HERO& guides) {
    setMap(MapManager::GetInstance()->mapOfSkin(Maps::ClubHill));
    m_sides.ReSetTeamId(NoOwner);
    const auto heroes = Message::entries(guides.heroes, guides.count);
    for (const auto& house : Message::entries(hill.buildings, hill.count)) {
        const T_BuildInfo* row = tables().GetBuildInfo(house.baseId());
        const bool isPorch = row && kindOf(*row) == HouseKind::HeroPorch;
        const auto guide = std::ranges::find(heroes, house.value, &MSG_GUILD_HERO_BATTLE_INFO::id);
        const bool hasGuide = isPorch && guide != heroes.end();
        m_sides.PushHouse({.value = house.value,
                           .id = house.id,
                           .x = int16_t(house.x),
                           .y = int16_t(house.y),
                           .level = uint8_t(house.level),
                           .staticId = uint8_t(house.baseId())},
                          {}, hasGuide ? make(guildHeroIn(*guide)) : nullptr);
    }
}

void TownField::defend(const DungeonTown& town) {
    setMap(town.floor ? Maps::GuardiansSteps : Maps::FogRoad);
    m_sides.ReSetTeamId(NoOwner);
    for (const DungeonTown::House& house : town.houses) {
        CBaseBuilding* unit = battle.PushDungeonBuilding({.value = house.stored,
                                                          .id = house.id,
                                                          .x = int16_t(house.x),
                                                          .y = int16_t(house.y),
                                                          .level = house.level,
                                                          .staticId = house.kind});
        if (unit && unit->row && kindOf(*unit->row) == HouseKind::HeroPorch) unit->shown = !town.forTeam;
    }
    for (const DungeonTown::Soldiers& group : town.soldiers)
        for (int i = 0; i < group.count; ++i) battle.PushSoldier(group.building, group.kind, group.level);
    const T_CampDungeonInfo* floor = town.floor;
    for (const DungeonTown::Hero& hero : town.heroes) {
        const ::Hero* guard = make({.kind = hero.kind,
                                    .id = hero.id,
                                    .level = hero.level,
                                    .skillLevel = DungeonTown::skillOf(hero) + 1,
                                    .protectorLevel = uint8_t(floor ? floor->MonsterCamp : 0)});
        if (!guard) continue;
        if (floor)
            m_sides.PushCampDungeonHero(*guard, hero.building, floor->UpHp, floor->UpAdd);
        else if (town.forTeam)
            m_sides.PushDefenderHero(*guard, hero.building);
        else
            m_sides.PushDungeonHero(*guard, hero.building);
    }
    if (floor)
        m_sides.PushProtector(GameInstanceManager::GetProtectorData(floor->CampType, floor->MonsterCamp),
                              CampDefender, NoOwner);
}

void TownField::defend(const Lair& lair) {
    setMap(lair.map);
    m_boost = lair.boost;
    m_sides.ReSetTeamId(NoOwner);
    uint16_t platform = 0;
    for (const Lair::Boss& boss : lair.bosses) {
        ++platform;
        if (!boss.hp && !boss.health) continue;
        CBaseBuilding* under = battle.PushDungeonBuilding({.id = platform,
                                                           .x = int16_t(boss.x),
                                                           .y = int16_t(boss.y),
                                                           .level = boss.platform,
                                                           .staticId = Houses::HeroPorch});
        const ::Hero* hero = make(boss.hero);
        CBaseSoldier* unit = under && hero ? m_sides.PushDefenderHero(*hero, platform) : nullptr;
        if (!unit) continue;
        under->shown = false;
        if (boss.hp) DungePlayer::presetHP(unit, boss.hp, boss.maxHP);
        m_sides.Strengthen(*unit, boss.health, boss.attack);
        if (lair.isGuarded) m_defenders.push_back(hero);
    }
}

void TownField::defend(std::span<const TeamDefender> team, int map) {
    setMap(map);
    int member = 0;
    uint16_t lastHouse = 0;  // the latest id: the houses of all members are numbered in one sequence
    for (const TeamDefender& defender : team) {
        const int64_t owner = defender.player.userId;
        m_sides.ReSetTeamId(owner);
        std::vector<const ::Hero*> heroes;
        for (const TeamHouse& house : defender.houses(member++, lastHouse)) {
            lastHouse = house.id;
            const ::Hero* hero = house.hero.kind ? make(house.hero) : nullptr;
            if (hero) heroes.push_back(hero);
            m_sides.PushHouse({.value = hero ? hero->GetID() : 0,
                               .id = house.id,
                               .x = house.at.x,
                               .y = house.at.y,
                               .level = uint8_t(house.level - 1),
                               .staticId = uint8_t(house.kind)},
                              {}, hero);
            if (house.towerKind >= 0) battle.region.AddBuildingBindHeroLevel(house.id, house.crew);
        }
        m_sides.PushProtector(GameInstanceManager::GetProtectorData(heroes), CampDefender, owner);
    }
}

void TownField::begin(E_Game_State state, std::span<const TeamHero> team) {
    m_sides.SetDefenderBattlePower(0, AllLoot);
    m_sides.Start(state, 0, {});
    std::map<int64_t, std::vector<const ::Hero*>> teams;
    for (const TeamHero& comrade : team) {
        const ::Hero* hero = make(comrade.hero);
        if (!hero) continue;
        m_sides.ReSetTeamId(comrade.owner);
        m_sides.addAttacker(*hero, {float(comrade.hero.x), float(comrade.hero.y)});
        teams[comrade.owner].push_back(hero);
    }
    for (const auto& [owner, heroes] : teams)
        m_sides.PushProtector(GameInstanceManager::GetProtectorData(heroes), CampAttacker, owner);
}

bool TownField::addDueWave(const std::vector<DefenceWave>& waves, uint16_t frame) {
    const auto next =
        std::ranges::find_if(waves, [=](const DefenceWave& wave) { return wave.frame >= frame; });
    if (next == waves.end()) return true;
    if (next->frame != frame) return false;
    if (battle.mode() == StateWorldBossBattle)
        m_sides.spawnLegion(*next);
    else
        m_sides.spawn(*next);
    return false;
}

void TownField::addAttackers(const std::function<void(GameInstanceManager&)>& add) {
    GameInstanceManager manager(m_sides);
    add(manager);
}

void TownField::begin(E_Game_State state, Account& defender) {
    const int32_t power =
        gameState(state).rules.defenderPower ? int32_t(defender.get<Profile>().battlePower()) : 0;
    m_sides.PushProtector(GameInstanceManager::GetProtectorData(m_defenders), CampDefender, defender.userId);
    m_sides.SetDefenderBattlePower(power, 0);
    m_sides.Start(state, power, {});
}

void TownField::begin(E_Game_State state, const Attackers& attackers, int32_t defenderPower, uint16_t loot) {
    Account& owner = attackers.owner;
    std::vector<const ::Hero*> heroes, well;
    for (uint8_t id : attackers.heroes) {
        const Hero* known = owner.get<Heroes>().find(id);
        if (!known) continue;
        // The heroes of simulated players have the same values as in a defence.
        const ::Hero* hero = make(isSimulated(owner.userId) ? HeroSpec::of(*known) : specOf(owner, *known));
        if (!hero) continue;
        heroes.push_back(m_attackers[id] = hero);
        if (std::ranges::count(attackers.well, id)) well.push_back(hero);
    }
    m_sides.PushProtector(GameInstanceManager::GetProtectorData(well), CampAttacker, owner.userId);
    m_sides.PushProtector(GameInstanceManager::GetProtectorData(m_defenders), CampDefender, NoOwner);
    m_sides.SetDefenderBattlePower(defenderPower, loot);
    m_sides.Start(state, int32_t(owner.get<Profile>().battlePower()), heroes);
    m_sides.ReSetTeamId(owner.userId);
}

void TownField::land(uint8_t hero, battle::Point at) {
    if (const auto found = m_attackers.find(hero); found != m_attackers.end())
        m_sides.addAttacker(*found->second, at, m_boost ? m_boost(*found->second) : HeroBoost{});
}

void TownField::land(uint16_t soldier, uint8_t level, battle::Point at) {
    CBaseSoldier* unit = battle.PushSoldier(0, soldier, level);
    if (!unit) return;
    unit->setPosition(at);
    battle.AddAttackerSoldier(*unit);
}

}  // namespace sample
