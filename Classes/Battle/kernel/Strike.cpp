// Blows, step by step: what they do to the target and to the attacker, and the skills that they trigger.
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::Point;
using battle::truncated;
using battle::truncated64;

void SceneBattleProcessor::DealAttackDamage(CBaseObject& attacker, CBaseObject& target, const Blow& blow) {
    halt(attacker);
    face(attacker, blow.cell);
    magic.HeroCastSkill(attacker, OnStrike);
    if (target.hp >= 1) strike(attacker, target, blow);
}

void Battle::face(CBaseObject& unit, Point cell) const {
    if (unit.is(UnitType::Hero))
        walker(&unit)->SetSelfDir(
            region.stage.GetMapPositionByCell(truncated(cell.x), truncated(cell.y), true));
}

// The target is spared what it reflects, even if the attacker doesn't suffer it.
int64_t Battle::reflect(CBaseObject& attacker, CBaseObject& target, int64_t damage) {
    const int64_t back = reflected(target, damage);
    const bool suffers = attacker.kind <= 0;  // towers and traps don't
    const int64_t taken = back && suffers ? attacker.ReboundDamageHP(back) : 0;
    if (taken < 1) return damage - back;
    tell(battle::Rebounds{attacker, taken});
    if (attacker.GetIsDead()) magic.HeroCastTalent(attacker, OnDeath);  // which may revive him
    if (attacker.GetIsDead()) {  // here a second life doesn't save him, as on all devices
        policy.deleteINode(attacker);
        tell(battle::Falls{attacker});
        FightLossTotal(attacker);
    }
    return damage - back;
}

void Battle::strike(CBaseObject& attacker, CBaseObject& target, const Blow& blow) {
    const E_GameAttack_State result = operation.JudgeAttackState(attacker, target);
    int64_t damage = operation.BearAttackDamage(attacker, target, result);
    if (attacker.isTower() && target.isHero())
        if (const auto* bound = policy.GetBuildingBindHero(attacker); bound && bound->Harm_Heroes > 0)
            damage = truncated64(double(damage) * bound->Harm_Heroes * 0.01);
    const int32_t drained = attacker.restoreHP(damage);
    tell(battle::Strikes{attacker, target, result, drained});
    magic.HeroCastTalent(target, OnBeingHit);

    const int64_t dealt = target.DamageHP(reflect(attacker, target, damage));
    const int32_t robbed = CalculateResource(target);
    tell(battle::Hits{attacker, target, result, dealt, robbed, blow.cell, blow.area, blow.trap});
    if (blow.onRoad) face(attacker, blow.cell);

    if (target.hp < 1) {
        magic.HeroCastTalent(target, OnDeath);
        if (target.GetIsDead()) fall(target);
        FightLossTotal(target);
        if (target.GetIsDead() && !blow.onRoad) attacker.target = nullptr;
    } else if (target.is(UnitType::Hero) && result != AttackMissed) {
        gainMPWhenHit(target, attacker);
    }
    if (attacker.is(UnitType::Hero) && result != AttackMissed) {
        gainMP(attacker, SceneBattleOperation::GetAttackerDander(attacker));
        AddProtectorMP(attacker, SceneBattleOperation::GetAttackerProtectorDander(attacker));
    }

    magic.HeroCastTalent(attacker, AfterStrike);
    if (result == AttackCritical) magic.HeroCastTalent(attacker, OnCritical);
    if (result == AttackMissed) magic.HeroCastTalent(target, OnDodge);
}

// Called when a defender has struck an attacker. If the attacker can strike back, but has a wall or a
// harmless building as his target, the defender becomes his new target. He keeps any other target, and only
// remembers the nearest such defender in `hatred`.
void SceneBattleProcessor::DealAttackerHatred(CBaseSoldier& defender) {
    CBaseObject* foe = defender.target;
    if (defender.hp < 1 || !foe || foe->hp < 1) return;
    const CBaseObject* busyWith = foe->target;
    if (!busyWith || busyWith == &defender || !(foe->targets & defender.moveKind)) return;

    const bool harmless = battle::isHouse(*busyWith, HouseType::Town) && !battle::holdsResources(*busyWith);
    if (busyWith->isWall() || harmless) {
        foe->target = &defender;
        foe->attackCell = battle::Nowhere;
        return;
    }
    auto rangeTo = [&](const CBaseObject& unit) {
        const SceneStage& stage = region.stage;
        return getObjectRange(stage.GetNodeCellPostion(*foe), stage.GetNodeCellPostion(unit));
    };
    if (!foe->hatred || rangeTo(defender) < rangeTo(*foe->hatred)) foe->hatred = &defender;
}

void Battle::gainMPWhenHit(CBaseObject& hero, const CBaseObject& attacker, uint16_t skill) {
    gainMP(hero, SceneBattleOperation::GetDefenderDander(attacker, hero), skill);
    AddProtectorMP(hero, SceneBattleOperation::GetDefenderProtectorDander(attacker, hero));
}

// Heroes without race bonuses give their guardian nothing. When his MP are full, he casts his skill where the
// hero stands.
void Battle::AddProtectorMP(CBaseObject& hero, int amount) {
    if (!operation.protectors || !hero.ownerId || !amount || !hero.raceBonus || !hero.raceResist) return;
    CBaseSoldier* protector = region.GetBaseProtector(hero.ownerId);
    if (!protector) return;
    // A guardian without a divisor gains no MP.
    if (protector->manaDivisor >= 1) gainMP(*protector, amount * 100 / protector->manaDivisor);
    if (!protector->getMPFull()) return;
    protector->setPosition(region.stage.GetNodePosition(hero));
    magic.ProtectorCastSkill(*protector, hero);
}
