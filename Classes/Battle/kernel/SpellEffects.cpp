// Chooses the units that a spell hits, and changes their HP.
#include <algorithm>

#include "Classes/Battle/kernel/Battle.h"

using battle::FltEps;
using battle::Point;
using battle::truncated;
using battle::truncated64;

namespace {

int classesOf(const T_SkillInfo& skill) {
    using namespace SkillHits;
    return skill.GameObjectType ? skill.GameObjectType : Soldiers | Buildings | Heroes | Walls;
}

// Puts the weakest first, for skills that look for them: by percent of HP, or by HP.
void sortByNeed(std::vector<CBaseObject*>& units, uint8_t favourite) {
    auto sort = [&units](auto&& weaker) { std::stable_sort(units.begin(), units.end(), weaker); };
    if (favourite == LowestHealth)
        sort([](const CBaseObject* a, const CBaseObject* b) {
            return int64_t(a->hp) * b->maxHp < int64_t(b->hp) * a->maxHp;
        });
    if (favourite == LowestHP) sort([](const CBaseObject* a, const CBaseObject* b) { return a->hp < b->hp; });
}

}  // namespace

struct SceneMagicManager::Choice {
    const SceneStage& stage;
    const CBaseObject& caster;
    const T_SkillInfo& skill;
    Point impact;
    bool shuffle;

    bool inRange(const CBaseObject& unit) const {
        return getObjectRange(impact, stage.GetNodeCell(impact, unit)) <= skill.Cast_Range;
    }
    bool reaches(const CBaseObject& unit) const { return unit.moveKind & skill.Attack_Target; }
    bool hits(const CBaseObject& unit) const {
        const bool unseen = unit.camp != caster.camp && (unit.status & Hidden);
        return unit.hp >= 1 && !unseen && reaches(unit) && inRange(unit);
    }
    bool wants(const CBaseObject& hero) const {
        return (!skill.HeroMark || skill.HeroMark == hero.mark) &&
               (!skill.RaceMask || (skill.RaceMask & hero.GetRace()));
    }
    bool raises(const CBaseObject& unit) const {
        return unit.GetIsDead() && unit.moveKind != CBaseObject::Released && reaches(unit) && inRange(unit);
    }
};

// With `shuffle`, a unit has a chance of 1 in 3 to be inserted at a random position instead of the end, so
// that a skill with few targets doesn't always hit the same ones.
void SceneMagicManager::InsertItor(std::vector<CBaseObject*>& list, CBaseObject* unit, bool shuffle) {
    AStarWalk& random = m_battle.walk;
    if (shuffle && random.randGet(3) == 0) {
        const int place = random.randGet(int(list.size()) + 1);
        list.insert(list.begin() + std::max(place - 1, 0), unit);
    } else {
        list.push_back(unit);
    }
}

void SceneMagicManager::gather(E_Game_Camp_State camp, const Choice& choice,
                               std::vector<CBaseObject*>& found) {
    const SceneBattlePolicy::Side& side = m_battle.policy.side(camp);
    using namespace SkillHits;
    const int classes = classesOf(choice.skill);
    auto add = [&](const auto& list, int one, auto&& filter) {
        if (classes & one)
            for (CBaseObject* unit : list)
                if (filter(*unit)) InsertItor(found, unit, choice.shuffle);
    };
    auto hits = [&](const CBaseObject& u) { return choice.hits(u); };
    add(side.soldiers, Soldiers, hits);
    add(side.heroes, Heroes, [&](const CBaseObject& u) { return choice.wants(u) && choice.hits(u); });
    add(side.buildings, Buildings, hits);
    add(side.walls, Walls, hits);
    if (camp != choice.caster.camp) return;
    add(side.heroes, DeadHeroes, [&](const CBaseObject& u) { return choice.wants(u) && choice.raises(u); });
    add(side.soldiers, DeadSoldiers, [&](const CBaseObject& u) { return choice.raises(u); });
}

// Applies a spell to `single`, unless that is null, and to as many units around the cell `impact` as the
// skill says. With `shaped`, these also have to be in the skill's `SkillShape`.
void SceneMagicManager::AffectSpell(CBaseObject* single, Point impact, T_LastSpell& spell, bool shaped) {
    const T_SkillInfo& skill = *spell.skill;
    CBaseObject& caster = *spell.caster;
    auto affect = [&](CBaseObject& unit, int shared) {
        if (_affectSpell(&caster, 0, unit, skill, shared)) AffectBuffer(caster, unit, spell);
    };

    if (single && (!skill.Cast_MaxEffectNum || !skill.Cast_Range)) {
        affect(*single, 1);
        if (caster.hp < 1) AffectObjectLoss(caster);
        return;
    }

    std::vector<CBaseObject*> candidates;
    const Choice choice{m_battle.region.stage, caster, skill, impact, skill.Attack_Favorite != LowestHealth};
    if (skill.Target_Type != SkillSide::Own) gather(enemyOf(spell.camp), choice, candidates);
    if (skill.Target_Type != SkillSide::Enemies) gather(spell.camp, choice, candidates);
    sortByNeed(candidates, skill.Attack_Favorite);

    std::vector<CBaseObject*> chosen;
    if (single) chosen.push_back(single);
    int left = skill.Cast_MaxEffectNum;
    for (CBaseObject* unit : candidates) {
        if (left <= 0 || (skill.Cast_MaxNumber && spell.hits >= skill.Cast_MaxNumber)) break;
        if (unit == single || (shaped && !inShape(caster, impact, *unit, skill))) continue;
        const bool first = spell.hit.insert(unit->primaryId).second;
        if (!first && m_battle.walk.randGet(100) >= skill.MagicChance) continue;
        if (spell.hits < 255) ++spell.hits;
        chosen.push_back(unit);
        --left;
    }

    const int shared = skill.Apportionment == 1 ? int(chosen.size()) : 1;
    for (CBaseObject* unit : chosen) affect(*unit, shared);
    if (caster.hp < 1) AffectObjectLoss(caster);
}

bool SceneMagicManager::inShape(const CBaseObject& caster, Point impact, const CBaseObject& unit,
                                const T_SkillInfo& skill) const {
    const SceneStage& stage = m_battle.region.stage;
    const Point cell = stage.GetNodeCell(impact, unit);
    const Point from = stage.GetNodePosition(caster);
    const Point to = stage.GetMapPositionByCell(truncated(cell.x), truncated(cell.y), true);
    const int facing = caster.direction;

    if (skill.Azimuth != SkillShape::Ahead && skill.Azimuth != SkillShape::BothWays) {
        const int turned = (CBaseSoldier::GetDir(from, to) - facing + 8) % 8;
        switch (skill.Azimuth) {
            case SkillShape::Wide: return turned == 0 || turned == 1 || turned == 7;
            case SkillShape::Cross: return turned % 2 == 0;
            default: return turned == 0;  // a skill without a shape hits straight ahead
        }
    }

    // A strip along the caster's facing, which is turned to 90 degrees. `HalfWidth` limits it only to his
    // right. It has to stay so, as all devices do the same.
    double angle = battle::atan2(to.y - from.y, to.x - from.x) * (180 / battle::Pi);
    if (angle < 0) angle += 360;
    angle += 90 - 45 * ((14 - facing) % 8);
    while (angle > 180) angle -= 360;
    while (angle <= -180) angle += 360;
    const double dx = cell.x - impact.x, dy = cell.y - impact.y, distance = std::sqrt(dx * dx + dy * dy);
    const double across = distance * battle::cosine(angle), along = distance * battle::sine(angle);
    if (across + FltEps > skill.HalfWidth || along + FltEps > skill.Cast_Range) return false;
    return skill.Azimuth == SkillShape::BothWays || along >= 0;
}

namespace {

// Effects without a caster, like poison, use their stored power.
double powerOf(SceneBattleOperation& operation, CBaseObject* caster, double own, const CBaseObject& target,
               const T_SkillInfo& skill) {
    if (!caster) return own;
    if (skill.Enhance < 0) return operation.attackerPower(*caster, uint8_t(skill.FormulaID));
    return double(operation.BearAttackDamage(*caster, target, AttackHit, skill.FormulaID));
}

// The damage of one hit: what the target takes, and what goes back to the caster.
struct HitOutcome {
    int64_t taken, back = 0;
};
HitOutcome hitOutcome(CBaseObject& target, int64_t damage) {
    if (damage <= 0) return {damage};
    if (target.status & TakesNothing) return {0};
    if (target.buffs.maxDamage > 0) damage = std::min<int64_t>(damage, target.buffs.maxDamage);
    const int64_t back = Battle::reflected(target, damage);
    return {damage - back, back};
}

}  // namespace

bool SceneMagicManager::_affectSpell(CBaseObject* caster, double power, CBaseObject& target,
                                     const T_SkillInfo& skill, int shared) {
    if (skill.DispelMask) DisperseBuffer(target, skill.DispelMask);
    if (caster && skill.Transfer && target.isCreature()) _affectTransfer(*caster, target, skill);
    if (!skill.Enhance) return true;

    SceneBattleOperation& operation = m_battle.operation;
    const bool heals = skill.Enhance < 0;
    power = powerOf(operation, caster, power, target, skill);
    if (!heals) HeroCastTalent(target, OnBeingHit);
    int64_t amount =
        (ParaManager::CallFunction(skill, power, target.maxHp) + skill.DamageValue) / std::max(shared, 1);

    const bool surely =
        amount < 0 || !caster || caster->is(UnitType::Spell) || skill.Condition == ByProtector;
    const E_GameAttack_State result = surely ? AttackHit : operation.JudgeAttackState(*caster, target);
    amount = truncated64(double(amount) * SceneBattleOperation::JudgeCritDamage(caster, result));
    if (result == AttackMissed) {
        m_battle.tell(battle::Hurts{target, caster, skill, result, 0});
        HeroCastTalent(target, OnDodge);
        return false;
    }

    const auto [taken, back] = hitOutcome(target, amount);
    const int64_t dealt = target.DamageHP(taken);

    if (!heals) {
        if (caster && target.is(UnitType::Hero)) {
            m_battle.gainMP(target, SceneBattleOperation::GetDefenderDander(*caster, target), skill.Id);
            m_battle.AddProtectorMP(target,
                                    SceneBattleOperation::GetDefenderProtectorDander(*caster, target));
        }
        m_battle.tell(
            battle::Hurts{target, caster, skill, result, dealt, m_battle.CalculateResource(target)});
    } else if (dealt < 0) {
        m_battle.tell(battle::Hurts{target, caster, skill, result, dealt});
    }
    if (dealt > 0 && skill.Suck && caster && target.isCreature())
        if (const int64_t healed = caster->DamageHP(-truncated64(double(dealt) * skill.Suck * 0.01)))
            m_battle.tell(battle::Hurts{*caster, caster, skill, AttackHit, healed});
    AffectObjectLoss(target);

    if (back && skill.Condition != ByProtector && caster && caster->isCreature())
        if (const int64_t hurt = caster->ReboundDamageHP(std::min<int64_t>(back, caster->hp)))
            m_battle.tell(battle::Rebounds{*caster, hurt, skill.Id});
    if (result == AttackCritical) HeroCastTalent(*caster, OnCritical);
    return true;
}

// Pulls the target to the caster, or has him jump to it. Units that had the moved one as their target lose
// it.
void SceneMagicManager::_affectTransfer(CBaseObject& caster, CBaseObject& target, const T_SkillInfo& skill) {
    const SceneStage& stage = m_battle.region.stage;
    CBaseObject* moved = nullptr;
    if (skill.Transfer == SkillTransfer::JumpThere && !caster.is(UnitType::Building)) {
        moved = &caster;
        caster.setPosition(stage.GetNodePosition(target));
        caster.target = caster.hatred = &target;
    } else if (skill.Transfer == SkillTransfer::PullHere && !target.is(UnitType::Building)) {
        moved = &target;
        target.setPosition(stage.GetNodePosition(caster));
        target.target = target.hatred = nullptr;
    }
    if (!moved) return;
    for (auto camp : {CampDefender, CampAttacker}) m_battle.policy.ClearTargetObject(camp, moved);
    m_battle.tell(battle::Appears{*moved});
}
