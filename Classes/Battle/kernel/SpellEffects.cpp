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

// Which units a skill can hit.
struct SceneMagicManager::Choice {
    const SceneStage& stage;
    const CBaseObject& caster;
    const T_SkillInfo& skill;
    Point impact;  // the cell around which the skill works
    bool shuffle;  // see `InsertItor`

    bool inRange(const CBaseObject& unit) const {
        return getObjectRange(impact, stage.GetNodeCell(impact, unit)) <= skill.Cast_Range;
    }
    bool reaches(const CBaseObject& unit) const { return unit.moveKind & skill.Attack_Target; }
    bool hits(const CBaseObject& unit) const {
        const bool unseen = unit.camp != caster.camp && (unit.status & Hidden);
        return unit.hp >= 1 && !unseen && reaches(unit) && inRange(unit);
    }
    bool allowsHero(const CBaseObject& hero) const {
        return (!skill.HeroMark || skill.HeroMark == hero.mark) &&
               (!skill.RaceMask || (skill.RaceMask & hero.GetRace()));
    }
    bool revives(const CBaseObject& unit) const {
        return unit.GetIsDead() && unit.moveKind != CBaseObject::Released && reaches(unit) && inRange(unit);
    }
};

// With `shuffle`, a unit has a chance of 1 in 3 to be inserted at a random position before the last unit, so
// that a skill with few targets doesn't always hit the same ones.
void SceneMagicManager::InsertItor(Units& list, CBaseObject* unit, bool shuffle) {
    AStarWalk& random = m_battle.walk;
    if (shuffle && random.randGet(3) == 0) {
        const int place = random.randGet(int(list.size()) + 1);
        list.insert(list.begin() + std::max(place - 1, 0), unit);
    } else {
        list.push_back(unit);
    }
}

// Adds the units of one side that a skill can hit.
void SceneMagicManager::gather(E_Game_Camp_State camp, const Choice& choice, Units& found) {
    const SceneBattlePolicy::Side& side = m_battle.policy.side(camp);
    using namespace SkillHits;
    const int classes = classesOf(choice.skill);
    auto add = [&](const auto& list, SkillHits::Class unitClass, auto&& filter) {
        if (classes & unitClass)
            for (CBaseObject* unit : list)
                if (filter(*unit)) InsertItor(found, unit, choice.shuffle);
    };
    auto hits = [&](const CBaseObject& unit) { return choice.hits(unit); };
    auto revives = [&](const CBaseObject& unit) { return choice.revives(unit); };
    add(side.soldiers, Soldiers, hits);
    add(side.heroes, Heroes, [&](const CBaseObject& u) { return choice.allowsHero(u) && hits(u); });
    add(side.buildings, Buildings, hits);
    add(side.walls, Walls, hits);
    if (camp != choice.caster.camp) return;
    add(side.heroes, DeadHeroes, [&](const CBaseObject& u) { return choice.allowsHero(u) && revives(u); });
    add(side.soldiers, DeadSoldiers, revives);
}

void SceneMagicManager::AffectSpell(CBaseObject* single, Point impact, T_LastSpell& spell) {
    const T_SkillInfo& skill = *spell.skill;
    CBaseObject& caster = *spell.caster;
    const bool hitsOthers = !single || (skill.Cast_MaxEffectNum && skill.Cast_Range);
    const Units hit = hitsOthers ? chooseUnits(single, impact, spell) : Units{single};
    const int shared = skill.Apportionment == 1 ? int(hit.size()) : 1;
    constexpr double power = 0;  // isn't used, since there is a caster
    for (CBaseObject* unit : hit)
        if (_affectSpell(&caster, power, *unit, skill, shared)) AffectBuffer(caster, *unit, spell);
    if (caster.hp < 1) AffectObjectLoss(caster);
}

// Returns `single`, unless that is null, and other units around `impact`.
SceneMagicManager::Units SceneMagicManager::chooseUnits(CBaseObject* single, Point impact,
                                                        T_LastSpell& spell) {
    const T_SkillInfo& skill = *spell.skill;
    const CBaseObject& caster = *spell.caster;
    const Choice choice{.stage = m_battle.region.stage,
                        .caster = caster,
                        .skill = skill,
                        .impact = impact,
                        .shuffle = skill.Attack_Favorite != LowestHealth};
    Units candidates;
    if (skill.Target_Type != SkillSide::Own) gather(enemyOf(spell.camp), choice, candidates);
    if (skill.Target_Type != SkillSide::Enemies) gather(spell.camp, choice, candidates);
    sortByNeed(candidates, skill.Attack_Favorite);

    Units chosen;
    if (single) chosen.push_back(single);
    const bool hasShape = skill.Cast_Type == SkillPlace::BeforeCaster;
    int left = skill.Cast_MaxEffectNum;
    for (CBaseObject* unit : candidates) {
        if (left <= 0 || (skill.Cast_MaxNumber && spell.hits >= skill.Cast_MaxNumber)) break;
        if (unit == single || (hasShape && !inShape(caster, impact, *unit, skill))) continue;
        const bool isHitAgain = !spell.hit.insert(unit->primaryId).second;
        if (isHitAgain && m_battle.walk.randGet(100) >= skill.MagicChance) continue;
        if (spell.hits < 255) ++spell.hits;
        chosen.push_back(unit);
        --left;
    }
    return chosen;
}

bool SceneMagicManager::inShape(const CBaseObject& caster, Point impact, const CBaseObject& unit,
                                const T_SkillInfo& skill) const {
    const SceneStage& stage = m_battle.region.stage;
    const Point cell = stage.GetNodeCell(impact, unit);
    const Point from = stage.GetNodePosition(caster);
    const Point to = stage.GetMapPositionByCell(truncated(cell.x), truncated(cell.y), SceneStage::Centre);
    // The direction from the caster to the cell, in eighths of a turn from the one that he faces.
    const int turned = (CBaseSoldier::GetDir(from, to) - caster.direction + 8) % 8;
    switch (skill.Azimuth) {
        case SkillShape::Ahead:
        case SkillShape::BothWays: break;
        case SkillShape::Wide: return turned == 0 || turned == 1 || turned == 7;
        case SkillShape::Cross: return turned % 2 == 0;
        default: return turned == 0;  // a skill without a shape hits straight ahead
    }

    // A strip along the caster's direction, which is turned to 90 degrees. `HalfWidth` limits it only to his
    // right. It has to stay so, as all devices do the same.
    const int facing = 45 * ((14 - caster.direction) % 8);  // degrees, counterclockwise from the east
    double angle = battle::atan2(to.y - from.y, to.x - from.x) * (180 / battle::Pi);
    if (angle < 0) angle += 360;
    angle += 90 - facing;
    while (angle > 180) angle -= 360;
    while (angle <= -180) angle += 360;
    const double dx = cell.x - impact.x, dy = cell.y - impact.y, distance = std::sqrt(dx * dx + dy * dy);
    const double across = distance * battle::cosine(angle), along = distance * battle::sine(angle);
    if (across + FltEps > skill.HalfWidth || along + FltEps > skill.Cast_Range) return false;
    return skill.Azimuth == SkillShape::BothWays || along >= 0;
}

namespace {

// Returns the caster's strength, of which the skill takes its percentage. Damage also depends on the target's
// armour, healing doesn't.
double powerOf(SceneBattleOperation& operation, CBaseObject& caster, const CBaseObject& target,
               const T_SkillInfo& skill) {
    if (skill.Enhance < 0) return operation.attackerPower(caster, skill.FormulaID);
    return double(operation.BearAttackDamage(caster, target, AttackHit, skill.FormulaID));
}

// The damage of one hit; negative: healing.
struct HitOutcome {
    int64_t taken, back = 0;  // what the target takes, and what it reflects to the caster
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
    if (caster) power = powerOf(operation, *caster, target, skill);
    if (!heals) HeroCastTalent(target, OnBeingHit);
    const int64_t amount =
        (ParaManager::CallFunction(skill, power, target.maxHp) + skill.DamageValue) / std::max(shared, 1);

    const bool neverMisses =
        amount < 0 || !caster || caster->is(UnitType::Spell) || skill.Condition == ByProtector;
    const E_GameAttack_State result = neverMisses ? AttackHit : operation.JudgeAttackState(*caster, target);
    if (result == AttackMissed) {
        m_battle.tell(
            battle::Hurts{.unit = target, .by = caster, .skill = skill, .result = result, .damage = 0});
        HeroCastTalent(target, OnDodge);
        return false;
    }

    const double factor = SceneBattleOperation::JudgeCritDamage(caster, result);
    const auto [taken, back] = hitOutcome(target, truncated64(double(amount) * factor));
    const int64_t dealt = target.DamageHP(taken);
    if (!heals) {
        if (caster && target.is(UnitType::Hero)) m_battle.gainMPWhenHit(target, *caster, skill.Id);
        const int32_t robbed = m_battle.CalculateResource(target);
        m_battle.tell(battle::Hurts{target, caster, skill, result, dealt, robbed});
    } else if (dealt < 0) {
        m_battle.tell(battle::Hurts{target, caster, skill, result, dealt});
    }
    if (caster && skill.Suck && dealt > 0 && target.isCreature())
        if (const int64_t healed = caster->DamageHP(-truncated64(double(dealt) * skill.Suck * 0.01)))
            m_battle.tell(battle::Hurts{*caster, caster, skill, AttackHit, healed});
    AffectObjectLoss(target);

    if (caster && back && skill.Condition != ByProtector && caster->isCreature())
        if (const int64_t hurt = caster->ReboundDamageHP(std::min<int64_t>(back, caster->hp)))
            m_battle.tell(battle::Rebounds{*caster, hurt, skill.Id});
    if (result == AttackCritical) HeroCastTalent(*caster, OnCritical);  // a critical hit always has a caster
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
