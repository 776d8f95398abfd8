// Traps and totems, which go off when an attacker comes near; towers, which strike one attacker, all around
// them, or with shells that land later.

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::eachByKey;
using battle::inOrder;
using battle::isHouse;
using battle::Point;
using battle::truncated;

namespace {

enum class Fire { AtOne, Around, Shells };

constexpr std::nullopt_t AroundItself = std::nullopt;  // in place of a cell, for `FortificationRun`

// `WarAoeType` has the kind of attack in its tens and the kind of area in its units (1: around the tower, 2:
// where a shell lands).
Fire fireOf(const T_BuildLvlInfo& row) {
    if (row.WarAoeType < 10) return Fire::AtOne;
    switch (row.WarAoeType % 10) {
        case 1: return row.AOE_Number == 1 ? Fire::AtOne : Fire::Around;
        case 2: return Fire::Shells;
        default: return Fire::AtOne;
    }
}

// Whether a filter of `UnitClass` bits allows this soldier or hero.
bool allowsUnit(uint8_t filter, const CBaseObject& unit) {
    return unit.is(UnitType::Hero) ? allows(filter, ClassHeroes)
                                   : unit.is(UnitType::Soldier) && allows(filter, ClassSoldiers);
}

}  // namespace

// --- Traps: at most one goes off in a step

void SceneBattleProcessor::TrapBomb() {
    const auto& attackers = policy.side(CampAttacker);
    for (CBaseBuilding* trap : inOrder(policy.side(CampDefender).traps)) {
        if (trap->restsAt(m_time)) continue;
        for (const auto* list : {&attackers.heroes, &attackers.soldiers})
            for (CBaseSoldier* unit : inOrder(*list))
                if (detonate(*trap, *unit)) return;
    }
}

bool SceneBattleProcessor::detonate(CBaseBuilding& trap, CBaseSoldier& victim) {
    const T_BuildLvlInfo& row = *trap.lvlRow;
    const bool isUsedUp = row.Trigger_count && trap.uses >= row.Trigger_count;
    if (isUsedUp || !allowsUnit(row.Detonate, victim) || !(victim.moveKind & trap.targets)) return false;
    if (victim.hp < 1 || (victim.status & Hidden)) return false;
    if (!policy.GetTrapDetonate(trap, region.stage.GetNodeCellPostion(victim))) return false;

    trap.lastAttack = m_time;
    trap.target = &victim;
    if (isHouse(trap, HouseKind::CarvedPost)) {
        castTotem(trap, victim);
    } else {
        if (row.SkillID)
            magic.CastMagicFromSystem(row.SkillID, magic.Unseen, trap, OnStrike);
        else
            FortificationRun(trap, AroundItself, trap.range());
        battle::takeOut(policy.side(CampDefender).traps, &trap);
        FightLossTotal(trap);
    }
    trap.target = nullptr;
    return true;
}

// A totem casts the skill that it gets from its hero.
void SceneBattleProcessor::castTotem(CBaseBuilding& totem, CBaseSoldier& victim) {
    CBaseSoldier* hero = region.GetBaseHero(uint16_t(totem.value), totem.camp);
    if (hero) {
        hero->SetSelfDir(victim.position());
        hero->target = &victim;
        totem.direction = hero->direction;
    }
    const T_SkillInfo* skill = tables.GetSkillInfo(totem.skillId);
    if (skill && magic.CastMagicFromSystem(skill->Id, magic.Shown, totem, OnStrike)) {
        if (skill->Trigger) magic.CastMagicFromSystem(skill->Trigger, magic.Shown, totem, OnStrike);
        if (totem.uses < 255) ++totem.uses;
    }
    if (hero) hero->target = nullptr;
}

// --- Towers

void SceneBattleProcessor::FortificationAI() {
    for (CBaseBuilding* tower : inOrder(policy.side(CampDefender).buildings))
        if (tower->hp > 0 && (isHouse(*tower, HouseType::Defence) || tower->skillId)) towerStep(*tower);
}

static bool isInReach(const SceneStage& stage, const CBaseBuilding& tower, const CBaseObject& unit) {
    const int range = stage.rangeTo(tower, stage.GetNodeCellPostion(unit));
    return range >= tower.minRange && range <= tower.range();
}

// Returns the target that the tower's `favourite` policy chooses. If that isn't in reach, returns the nearest
// attacker in reach, or null.
static CBaseObject* targetOf(Battle& battle, CBaseBuilding& tower) {
    T_PolicyParameter request{.attacker = &tower,
                              .targets = tower.targets,
                              .policy = tower.favourite,
                              .minRange = tower.minRange,
                              .maxRange = tower.range()};
    auto seek = [&] {
        CBaseObject* found = battle.policy.GetAttackNode(CampAttacker, request);
        return found && isInReach(battle.region.stage, tower, *found) ? found : nullptr;
    };
    CBaseObject* target = seek();
    if (target || tower.favourite == NearestOfAll) return target;
    request.policy = NearestOfAll;
    return seek();
}

void SceneBattleProcessor::towerStep(CBaseBuilding& tower) {
    if (tower.target && !tower.target->GetLockon()) tower.target = nullptr;
    if (!tower.getAction() || tower.restsAt(m_time)) return;

    if (tower.skillId) {
        tower.lastAttack = m_time;
        if (const T_TalentInfo* talent = tables.GetTalentInfo(tower.skillId))
            for (uint16_t skill : talent->SkillID)
                magic.CastMagicFromSystem(skill, magic.Shown, tower, Always);
        return;
    }

    const Fire fire = fireOf(*tower.lvlRow);
    if (!tower.target && fire != Fire::Around) tower.target = targetOf(*this, tower);
    constexpr bool hasFallen = false;
    policy.BuildingCastBuffer(tower, hasFallen);

    if (tower.target && (tower.target->hp < 1 || !isInReach(region.stage, tower, *tower.target)))
        tower.target = nullptr;
    if (!tower.canStrikeAt(m_time)) return;
    if (tower.target) {
        tower.lastAttack = m_time;
        const Point cell = region.stage.GetNodeCellPostion(*tower.target);
        if (fire == Fire::Shells)
            shoot(tower, cell);
        else if (allowsUnit(tower.lvlRow->GameObjectType, *tower.target))
            DealAttackDamage(tower, *tower.target, {.cell = cell});
    } else if (fire == Fire::Around && FortificationRun(tower, AroundItself, tower.range())) {
        tower.lastAttack = m_time;
    }
}

// --- Shells

void SceneBattleProcessor::shoot(CBaseBuilding& tower, Point cell) {
    const Point from = region.stage.GetNodePosition(tower), to = region.stage.GetNodePosition(*tower.target);
    const double dx = to.x - from.x, dy = to.y - from.y;
    const auto* bound = policy.GetBuildingBindHero(tower);
    const bool salvo = bound && bound->Fired_2Shots > 0 && walk.randGet(100) < bound->Fired_2Shots;
    const uint8_t shells = salvo ? bound->Shells_Number : uint8_t(1);
    constexpr int UnitsPerFrame = 30, FramesToLoad = 15;  // `UnitsPerFrame`: a shell's speed in map units
    const uint8_t frames = uint8_t(truncated(std::sqrt(dx * dx + dy * dy) / UnitsPerFrame + FramesToLoad));
    // A target outside the grid has the cell (-1, -1), which becomes (255, 255), far from all units.
    const Point aim{float(uint8_t(truncated(cell.x))), float(uint8_t(truncated(cell.y)))};
    m_shots[tower.objectId].push_back({.tower = &tower, .cell = aim, .shells = shells, .countdown = frames});
    tell(battle::Shoots{tower, *tower.target, cell, shells, frames});
}

void SceneBattleProcessor::BarbetteFly() {
    for (auto& [tower, shots] : m_shots)
        for (Shot& shot : shots)
            if (shot.countdown) --shot.countdown;
}

void SceneBattleProcessor::BarbetteCallBack() {
    constexpr uint8_t FramesBetweenShells = 3;
    eachByKey(m_shots, [&](uint16_t tower, std::vector<Shot>& shots) {
        for (size_t i = 0; i < shots.size(); ++i) {
            if (shots[i].countdown || !shots[i].shells) continue;
            --shots[i].shells;
            CallbackFight(tower);
            if (!shots[i].shells) {
                shots.erase(shots.begin() + long(i));
                break;  // later shots have to wait for the next frame, as on all devices
            }
            shots[i].countdown = FramesBetweenShells;
        }
        if (shots.empty()) m_shots.erase(tower);
    });
}

// Every shell lands where the tower's oldest one was aimed. It has to stay so, as all devices do the same.
void SceneBattleProcessor::CallbackFight(uint16_t id) {
    const Shot shot = m_shots[id].front();
    const auto* bound = policy.GetBuildingBindHero(*shot.tower);
    const int radius = shot.tower->lvlRow->AOE_Range + (bound ? bound->AOE_Range : 0);
    FortificationRun(*shot.tower, shot.cell, uint8_t(radius));
}

// Strikes the attackers around a cell, or around the building itself. Returns whether there were any.
bool SceneBattleProcessor::FortificationRun(CBaseBuilding& building, std::optional<Point> impact,
                                            uint8_t radius) {
    const T_BuildLvlInfo& row = *building.lvlRow;
    const auto* bound =
        isHouse(building, HouseType::Defence) ? policy.GetBuildingBindHero(building) : nullptr;
    int left = row.AOE_Number + (bound ? bound->AOE_Number : 0);
    bool any = false;
    const auto& attackers = policy.side(CampAttacker);
    for (const auto* list : {&attackers.heroes, &attackers.soldiers})
        for (CBaseSoldier* unit : inOrder(*list)) {
            if (left <= 0) return any;
            if (!allowsUnit(row.GameObjectType, *unit) || !unit->GetLockon()) continue;
            if (!(unit->moveKind & building.targets)) continue;
            const Point cell = region.stage.GetNodeCellPostion(*unit);
            const int range = impact ? getObjectRange(*impact, cell) : region.stage.rangeTo(building, cell);
            if (range > radius) continue;
            const bool isTrap = isHouse(building, HouseType::Trap);
            DealAttackDamage(building, *unit, {.cell = cell, .area = impact.has_value(), .trap = isTrap});
            if (!impact && bound && bound->SkillId)
                magic.CastBufferFromBuilding(building, *unit, uint16_t(bound->SkillId));
            --left;
            any = true;
        }
    return any;
}
