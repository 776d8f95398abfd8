#include "Classes/Battle/kernel/Battle.h"

#include <algorithm>

using battle::FltEps;
using battle::truncated;

BattleViews::BattleViews(std::initializer_list<BattleView*> views) : m_views(views) {}
void BattleViews::add(BattleView* view) { m_views.push_back(view); }
void BattleViews::remove(BattleView* view) { std::erase(m_views, view); }

Battle::Battle(const BattleTables& tables, AStarWalk& walk)
    : tables(tables),
      walk(walk),
      region(tables, walk),
      policy(region, walk),
      operation(tables, walk),
      magic(*this) {}

Battle::~Battle() = default;

void Battle::halt(CBaseObject& unit) {
    CBaseSoldier* soldier = walker(&unit);
    if (!soldier || (!soldier->pathLength && soldier->moveState == MoveState::Idle)) return;
    soldier->ClearPath();
    tell(battle::Stops{unit});
}

void Battle::fall(CBaseObject& unit) {
    if (unit.secondLife) {
        unit.secondLife = false;
        unit.hp = unit.maxHp;
        tell(battle::Returns{unit, unit.hp});
    } else {
        policy.deleteINode(unit);
        tell(battle::Falls{unit});
    }
}

int64_t Battle::reflected(CBaseObject& target, int64_t damage) {
    const int part = std::max<int>(target.buffs.reflect, target.buffs.reflectOnce);
    target.buffs.reflectOnce = 0;
    return battle::truncated64(double(damage) * std::min(battle::percent(part), 1.0));
}

void Battle::gainMP(CBaseObject& unit, int amount, uint16_t skill) {
    if (unit.AddMP(amount)) tell(battle::GainsMP{unit, skill});
}

// --- Setting up

void Battle::setHeroValues(CBaseSoldier& hero, const T_HeroInfo& row) {
    hero.damageReduce =
        int16_t(SceneBattleOperation::GetHeroValue(row.Damage_Reduce, row.Defanse_Grow, hero.level));
    hero.extraHp = hero.extraAttack = 0;
    hero.mpGain = row.MP_gain;
    if (const auto data = region.takeHeroData(hero)) SceneBattleOperation::HeroDataPlus(hero, data->bonuses);

    hero.policy = hero.favourite = row.Attack_Favorite;
    hero.targets = row.Attack_Target;
    hero.attackInterval = uint32_t(row.Attack_Speed);
    hero.baseRange = uint8_t(row.Range);
    hero.attackClass = row.Attack_Type;
    hero.defenseClass = row.Defense_Type;
}

bool Battle::guardianInit(CBaseSoldier& guardian) {
    const T_HeroInfo* row = tables.GetHeroInfo(guardian.staticId);
    if (!row) return false;
    guardian.kind = int8_t(-int(guardian.type));  // as for all units but buildings
    guardian.hp = guardian.maxHp = SceneBattleOperation::GetHeroValue(row->HP, row->HP_Grow, guardian.level);
    guardian.mpGain = row->MP_gain;
    guardian.lastAttack = 0;
    guardian.AddMP(CBaseObject::MaxMP);
    return true;
}

// Keep the types and the order of the steps: every device has to come to the same power.
int Battle::GetHeroBattlePower(const CBaseSoldier& hero) const {
    const T_HeroInfo* row = tables.GetHeroInfo(hero.staticId);
    if (!row) return 0;
    const T_SkillInfo* skill = tables.GetSkillInfo(hero.skillId);
    const double levels =
        (skill ? skill->Lvl : 0) * row->SkillLv_Type + hero.level * row->Lv_Type * row->Lv_Kind * 0.01;
    return truncated(levels * (row->Quality_Kind * row->Quality_Type * 0.01 + FltEps) +
                     row->Move_Speed / 180 * hero.level * row->Speed_Type * 0.01);
}

void Battle::syncLife(CBaseSoldier& pet, const CBaseSoldier& owner) {
    if (owner.hp < 1) {
        halt(pet);
        if (pet.hp < 1) return;
        pet.hp = 0;
        tell(battle::Leaves{pet});
    } else if (pet.hp < 1) {
        pet.hp = pet.maxHp;
        tell(battle::Returns{pet, pet.hp});
        magic.HeroCastTalent(pet, OnSetUp);
    }
}
