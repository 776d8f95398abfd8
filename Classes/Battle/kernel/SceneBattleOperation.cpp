#include "Classes/Battle/kernel/SceneBattleOperation.h"

#include <algorithm>

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/Tables.h"

using battle::DblEps;
using battle::FltEps;
using battle::truncated;
using battle::truncated64;

// --- Changes that a mode makes

void T_ObjectAddtional::clear() { *this = {}; }

bool T_ObjectAddtional::set(const QZ_Scene_Addtional& change) {
    constexpr double Nothing = 0.000001;
    if (change.camp > 1 || change.idKind > 1) return false;
    if (change.value < 1 && std::fabs(change.factor) < Nothing) return false;
    if (change.ownerId != 0) return true;  // a change for a single owner is valid, but has no effect
    const uint32_t place = key(change.attribute, change.id, change.idKind);
    if (change.value >= 1)
        m_values[change.camp][place] = change.value;
    else
        m_factors[change.camp][place] = change.factor + DblEps;
    return true;
}

void T_ObjectAddtional::apply(CBaseObject& unit) const {
    apply(unit, QZ_Scene_Addtional::StaticId, unit.staticId);
    apply(unit, QZ_Scene_Addtional::ObjectId, unit.objectId);
}

void T_ObjectAddtional::apply(CBaseObject& unit, uint8_t idKind, uint16_t id) const {
    if (!unit.is(UnitType::Hero) && !unit.is(UnitType::Building)) return;
    const uint8_t base = unit.is(UnitType::Building) ? QZ_Scene_Addtional::OfBuildings : 0;
    const auto& values = m_values[unit.camp];
    const auto& factors = m_factors[unit.camp];

    auto change = [&](uint8_t attribute, auto& field, double eps) {
        const uint32_t place = key(uint8_t(base + attribute), id, idKind);
        using Number = std::remove_reference_t<decltype(field)>;
        if (auto value = values.find(place); value != values.end())
            field = Number(value->second);
        else if (auto factor = factors.find(place); factor != factors.end() && factor->second > 0)
            field = Number(truncated(field * (factor->second + eps)));
    };
    change(QZ_Scene_Addtional::Attack, unit.attack, FltEps);
    change(QZ_Scene_Addtional::MaxHP, unit.maxHp, DblEps);
    change(QZ_Scene_Addtional::HP, unit.hp, DblEps);
    change(QZ_Scene_Addtional::MP, unit.mp, FltEps);
    if (!base) return;
    if (auto skill = values.find(key(QZ_Scene_Addtional::Skill, id, idKind)); skill != values.end())
        unit.skillId = uint16_t(skill->second);
}

SceneBattleSwitcher* SceneBattleSwitcher::Instance() {
    static SceneBattleSwitcher switcher;
    return &switcher;
}

// --- Strength

void SceneBattleOperation::BattleCompleted() {
    m_spread = {};
    m_nobility = {};
    additional.clear();
    protectors = false;
}

void SceneBattleOperation::HeroDataPlus(CBaseObject& hero, const HeroBonuses& bonuses) {
    hero.maxHp += bonuses.hp;
    hero.hp = hero.maxHp;
    hero.attack += bonuses.attack;
    hero.tenacity += bonuses.tenacity;
    hero.hitDamage += bonuses.hitDamage;
    hero.dodge += bonuses.dodge;
    hero.roquet += bonuses.roquet;
    hero.crit += bonuses.crit;
}

// Between equal sides, damage varies by 10 percent up and down. A lead in power raises the upper limit, and a
// lead in levels the lower one.
void SceneBattleOperation::BattlePlus(const srt_BattleFunction& balance) {
    constexpr int MostUp = 2200, MostDown = 300;  // thousandths
    auto thousandths = [](double x, int most) {
        const int value = truncated(x * 1000);
        return value < 1 ? 0 : std::min(value, most);
    };
    for (int camp : {CampAttacker, CampDefender}) {
        const double sign = camp == CampAttacker ? 1 : -1;
        const double up =
            sign * balance.battlePower * 0.00002 + sign * balance.heroPower / 60000 + 0.1 + FltEps;
        const double down = 0.1 - sign * balance.heroLevels / 4500 + FltEps;
        m_spread[size_t(camp)] = {.up = thousandths(up, MostUp), .down = thousandths(down, MostDown)};
    }
}

void SceneBattleOperation::SetNobilityPower(int32_t attacker, int32_t defender) {
    m_nobility[CampAttacker] = std::max(attacker - defender, 0);
    m_nobility[CampDefender] = std::max(defender - attacker, 0);
}

double SceneBattleOperation::GetHurtPlus(E_Game_Camp_State camp) {
    const Spread& spread = m_spread[camp];
    const int drawn = m_random.randGet(spread.up + spread.down + 1);
    return battle::atLeastZero(1 + (drawn - spread.down) * 0.001);
}

// --- The blow

E_GameAttack_State SceneBattleOperation::JudgeAttackState(const CBaseObject& attacker,
                                                          const CBaseObject& target) {
    constexpr double Thousandths = 0.1;  // factor from chances in 1/10000 to thousandths
    const int missed = truncated((target.GetDodgeChance() - attacker.GetRoquetChance()) * Thousandths);
    if (m_random.randGet(1000) < missed) return AttackMissed;
    const int critical = truncated((attacker.GetCritChance() - target.GetTenacityChange()) * Thousandths);
    return m_random.randGet(1000) < critical ? AttackCritical : AttackHit;
}

double SceneBattleOperation::JudgeCritDamage(const CBaseObject* attacker, E_GameAttack_State state) {
    if (state == AttackMissed) return 0;
    return state == AttackCritical && attacker ? attacker->GetHitDamage() : 1;
}

double SceneBattleOperation::attackerPower(CBaseObject& attacker, int formula) const {
    const T_PetInfo* pet = formula == OfPetAndHero ? m_tables.GetPetInfo(attacker.staticId) : nullptr;
    if (!pet) return attacker.attack;
    const CBaseSoldier* unit = walker(&attacker);
    const double ofPet = attacker.attack, ofHero = unit && unit->bound ? unit->bound->attack : 0;
    return double(truncated64(ofPet * pet->P_Additional * 0.01 + ofHero * pet->H_Additional * 0.01));
}

namespace {

// Lamp beats Moss, Moss beats Wind, Wind beats Lamp.
bool IsRaceRepress(const CBaseObject& a, const CBaseObject& b) {
    return a.race >= 1 && a.race <= 3 && b.race == a.race % 3 + 1;
}

}  // namespace

int64_t SceneBattleOperation::BearAttackDamage(CBaseObject& attacker, const CBaseObject& target,
                                               E_GameAttack_State state, int formula) {
    if (state == AttackMissed) return 0;
    constexpr double MostFactor = 80;
    const bool immune = target.status & TakesNothing;
    double base = 0;
    if (attacker.attack == 0 && attacker.lvlRow && attacker.lvlRow->Attack_Percent) {
        if (!immune) base = target.maxHp * battle::percent(attacker.lvlRow->Attack_Percent);
    } else {
        const double factor = std::min(battle::atLeastZero(attacker.buffs.attack + DblEps), MostFactor);
        if (!immune)
            base = attackerPower(attacker, formula) *
                   m_tables.damage().GetAttackRatio(attacker.attackClass, target.defenseClass) * factor;
        // `GetHurtPlus` draws a random number, also for immune targets.
        base *= target.getDamage_Reduce() * GetHurtPlus(attacker.camp) + DblEps;
    }
    const int64_t damage = truncated64(base * JudgeCritDamage(&attacker, state));

    // A `raceResist` above 100 percent heals.
    if (protectors && attacker.raceBonus && IsRaceRepress(attacker, target))
        return damage * (100 + attacker.raceBonus) / 100;
    if (protectors && target.raceResist && IsRaceRepress(target, attacker))
        return damage * (100 - target.raceResist) / 100;
    return damage;
}
