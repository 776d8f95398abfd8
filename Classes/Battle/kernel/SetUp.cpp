// Gives units their combat values, before the first frame or when they enter: from the tables, from what
// their owners have earned, and from the rules of the mode.
#include <algorithm>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::FltEps;
using battle::isHouse;
using battle::truncated;

void SceneBattleProcessor::BattleInit() {
    for (CBaseSoldier* soldier : battle::inOrder(region.soldiers)) SoldierInit(*soldier, CampDefender);
    // A copy of the list, since talents may summon more heroes, who are set up at once.
    const std::vector<CBaseSoldier*> heroes = region.heroes;
    for (CBaseSoldier* hero : heroes) HeroInit(*hero, Joins);
    for (CBaseSoldier* pet : battle::inOrder(region.pets)) HeroInit(*pet, Joins);
    for (CBaseSoldier* protector : region.protectors) ProtectorInit(*protector);
    for (CBaseBuilding* building : battle::inOrder(region.buildings))
        if (building->level > 0) BuildingInit(*building);

    operation.BattlePlus(HeroStrengthInit());
    for (CBaseSoldier* hero : heroes) magic.HeroCastTalent(*hero, OnEntering);
    for (CBaseSoldier* pet : battle::inOrder(region.pets)) magic.HeroCastTalent(*pet, OnEntering);
}

// --- Buildings

void SceneBattleProcessor::BuildingInit(CBaseBuilding& building) {
    const T_BuildInfo* row = building.row;
    const T_BuildLvlInfo* level = building.lvlRow;
    if (!row || !level) return;
    if (!building.shown) {
        policy.AddAlertBarrack(building, uint8_t(level->Defense_Range));
        return;
    }
    if (!takesPart(typeOf(*row))) {
        tell(battle::Enters{building});
        return;
    }

    const double healthFactor = 1 + state().rules.buildingHealth * battle::percent(level->Hp_Amplification);
    building.camp = CampDefender;
    building.hp = building.maxHp = building.fullHp = truncated(level->Defense_Hp * healthFactor);
    building.favourite = level->Attack_Favorite;
    building.targets = level->Attack_Target;
    battle::readRows(building);

    uint16_t bound = 0;  // for the display: see `battle::Enters`
    if (building.isWall()) {
        // `additional` doesn't change walls.
        policy.side(CampDefender).walls.push_back(&building);
    } else if (typeOf(*row) == HouseType::Trap) {
        bound = trapInit(building);
        operation.additional.apply(building);
    } else {
        if (building.isTower()) {
            BuildingBindHero(building);
            bound = GetBuildingBindHerosValue(building);
        }
        operation.additional.apply(building);
        m_countedHP += building.maxHp;
        policy.side(CampDefender).buildings.push_back(&building);
        if (raisesAlarm(kindOf(*row))) policy.AddAlertBarrack(building, building.range());
    }
    tell(battle::Enters{building, building.value, bound});
}

uint16_t SceneBattleProcessor::trapInit(CBaseBuilding& trap) {
    auto& traps = policy.side(CampDefender).traps;
    constexpr uint8_t OtherSnare = 2;  // subtype of another trap that works like the mousetrap
    if (isHouse(trap, HouseKind::Mousetrap) || trap.subType == OtherSnare) traps.push_back(&trap);
    if (!isHouse(trap, HouseKind::CarvedPost)) return 0;
    // A totem has the values of its hero.
    CBaseSoldier* hero = region.GetBaseHero(uint16_t(trap.value), CampDefender);
    if (!hero) return 0;
    HeroInit(*hero, StaysInside);
    hero->setPosition(region.stage.GetNodePosition(trap));
    trap.attack = hero->attack;
    trap.hp = hero->hp;
    trap.maxHp = trap.fullHp = hero->maxHp;
    const T_SkillInfo* skill =
        tables.GetSkillInfo(tables.GetBuildingTotem(hero->staticId), hero->GetSkillLevel());
    trap.skillId = skill ? skill->Id : uint16_t(0);
    traps.push_back(&trap);
    return hero->staticId;
}

void SceneBattleProcessor::BuildingBindHero(CBaseBuilding& tower) {
    const T_BuildingBindHeroLevelInfo* sum = policy.BuildingBindHero(tower);
    if (!sum) return;
    auto raised = [](int32_t value, int percent) { return truncated(value * (1 + percent * 0.01 + FltEps)); };
    if (sum->Defense_Hp > 0) tower.hp = tower.maxHp = raised(tower.maxHp, sum->Defense_Hp);
    if (sum->Attack_Favorite) tower.favourite = uint8_t(sum->Attack_Favorite);
    if (sum->Defense_Range > 0) tower.baseRange = uint8_t(tower.baseRange + sum->Defense_Range);
    if (sum->Defense_Attack > 0) tower.attack = raised(tower.attack, sum->Defense_Attack);
    if (sum->Defense_Attack_Speed > 0)
        tower.attackInterval =
            uint32_t(truncated(tower.attackInterval / (1 + sum->Defense_Attack_Speed * 0.01)));
}

uint16_t SceneBattleProcessor::GetBuildingBindHerosValue(const CBaseBuilding& tower) const {
    battle::TowerLevels levels{};
    for (const BoundHeroes& heroes : region.GetBuildingBindHeroLevelInfo(tower.objectId))
        if (heroes.row && heroes.slot < levels.size()) levels[heroes.slot] = heroes.row->level;
    return battle::packed(levels);
}

// --- Soldiers and heroes

void SceneBattleProcessor::SoldierInit(CBaseSoldier& soldier, E_Game_Camp_State camp) {
    soldier.kind = -int8_t(UnitType::Soldier);
    soldier.camp = camp;
    if (const T_SoldierLvlInfo* level = tables.GetSoldierLvlInfo(uint8_t(soldier.staticId), soldier.level)) {
        soldier.hp = soldier.maxHp = soldier.fullHp = level->HP;
        soldier.attack = level->Attack;
    }
    if (const T_SoldierInfo* row = tables.GetSoldierInfo(soldier.staticId)) {
        soldier.damageReduce = int16_t(row->Damage_Reduce);
        soldier.policy = row->Range_Target;
        soldier.favourite = row->Attack_Favorite;
        soldier.targets = row->Attack_Target;
        soldier.attackInterval = row->Attack_Speed;
        soldier.baseRange = row->Range;
        soldier.attackClass = row->Attack_Type;
        soldier.defenseClass = row->Defense_Type;
    }
    policy.AddBattleSoldier(soldier);
    tell(battle::Enters{soldier});
}

void SceneBattleProcessor::HeroInit(CBaseSoldier& hero, bool joins) {
    const T_HeroInfo* row = tables.GetHeroInfo(hero.staticId);
    if (!row) return;
    const int32_t presetHp = hero.hp, presetMaxHp = hero.maxHp;
    auto setHp = [&hero](int32_t hp) { hero.hp = hero.maxHp = hp; };

    hero.kind = int8_t(-int(hero.type));
    setHp(std::max(SceneBattleOperation::GetHeroValue(row->HP, row->HP_Grow, hero.level, hero.extraHp), 1));
    hero.attack =
        SceneBattleOperation::GetHeroValue(row->Attack, row->Attack_Grow, hero.level, hero.extraAttack);
    setHeroValues(hero, *row);

    // Defending heroes are stronger at their own site.
    const CBaseBuilding* site = hero.camp == CampDefender ? region.siteOf(hero) : nullptr;
    if (site && site->lvlRow && site->lvlRow->HeroAddin) {
        const double factor = 1 + battle::percent(site->lvlRow->HeroAddin);
        setHp(truncated(hero.maxHp * factor));
        hero.attack = truncated(hero.attack * factor);
    }
    if (hero.origin == CBaseObject::PresetHP) hero.hp = presetHp, hero.maxHp = presetMaxHp;

    const BattleRules& rules = state().rules;
    if (hero.camp == CampAttacker) {
        if (rules.attackerHeroHealth != 1) setHp(hero.maxHp * rules.attackerHeroHealth);
        if (rules.league) {
            setHp(truncated(hero.maxHp * (1 + battle::percent(m_leagueHP))));
            hero.attack = truncated(hero.attack * (1 + battle::percent(m_leagueAttack)));
        }
    }
    if (rules.heroHealth != 1) setHp(hero.maxHp * rules.heroHealth);
    operation.additional.apply(hero);
    hero.fullHp = hero.maxHp;
    if (!joins) return;

    if (hero.is(UnitType::Hero)) policy.AddBattleHero(hero);
    tell(battle::Enters{hero});
    magic.HeroCastTalent(hero, OnSetUp);
}

void SceneBattleProcessor::ProtectorInit(CBaseSoldier& protector) {
    if (guardianInit(protector)) tell(battle::Enters{protector});
}

// --- Who is stronger

srt_BattleFunction SceneBattleProcessor::HeroStrengthInit() const {
    srt_BattleFunction lead;  // by how much the attacker is stronger
    lead.battlePower = int64_t(policy.sides[CampAttacker].power) - policy.sides[CampDefender].power;
    lead.heroLevels = region.attackerHeroLevel;
    lead.heroPower = region.attackerHeroPower;
    if (state().rules.defenderPower)
        for (const CBaseSoldier* hero : region.heroes) {
            lead.heroLevels -= hero->level;
            lead.heroPower -= GetHeroBattlePower(*hero);
        }
    return lead;
}
