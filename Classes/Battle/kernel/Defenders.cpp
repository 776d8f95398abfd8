// The defender's soldiers and heroes, who attack enemies near their building and return to it afterwards; and
// pets, who follow their heroes on both sides.
#include <algorithm>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::flies;
using battle::inOrder;
using battle::Point;
using battle::Rounding;
using battle::truncated;

namespace {
constexpr uint32_t NewPathAfter = 600;  // milliseconds before a walking defender seeks another way
constexpr uint8_t WholeWay = 0;         // a range: the unit stops only at the end of its path
constexpr int StrollsOneIn = 20;        // an idle unit walks in one of this many AI steps, chosen at random
}  // namespace

void SceneBattleProcessor::BarrackAlert() {
    battle::eachByKey(policy.alerts, [&](uint16_t barracks, const SceneBattlePolicy::Alert& alert) {
        const auto& soldiers = policy.side(CampDefender).byBarracks[barracks];
        if (soldiers.empty()) return;
        const auto& foes = policy.BarrackAlert(barracks, CampAttacker);
        if (foes.empty())
            SoldierBack(alert, soldiers);
        else
            for (CBaseSoldier* soldier : inOrder(soldiers)) DefenderRun(*soldier, foes);
    });
}

// The AI step of a defender whose building sees enemies. He chooses his target only among these `foes`.
void SceneBattleProcessor::DefenderRun(CBaseSoldier& defender, const std::vector<CBaseSoldier*>& foes) {
    if (defender.hp < 1) return;
    if (defender.hatred && !defender.hatred->GetLockon()) {
        defender.hatred = defender.target = nullptr;
        halt(defender);
    }
    if (defender.target && !defender.target->GetLockon()) defender.target = nullptr;
    if (!defender.getAction() || defender.restsAt(m_time) || defender.IsJump()) return;

    if (!defender.target)
        defender.target = policy.getBaseSoldier(
            {.attacker = &defender, .targets = defender.targets, .maxRange = defender.range()}, foes);
    if (!defender.target) return;

    const Point from = region.stage.GetNodeCellPostion(defender);
    const Point to = region.stage.GetNodeCellPostion(*defender.target);
    const int range = defender.range();
    if (getObjectRange(from, to) <= range) {
        if (!defender.canStrikeAt(m_time)) return;
        defender.lastAttack = m_time;
        DealAttackDamage(defender, *defender.target, {.cell = to});
        DealAttackerHatred(defender);
        return;
    }
    if (defender.IsMoving() && m_time < defender.lastPath + NewPathAfter) return;
    defender.lastPath = m_time;

    if (flies(defender)) {
        if (const auto stop = battle::stopBefore(from, to, range, Rounding::ToZero)) flyTo(defender, *stop);
    } else if (pathEndsInRange(defender, to)) {
        goOn(defender);
    } else if (!defenderWalk(defender, from, to, uint8_t(range))) {
        defender.target = nullptr;
    }
}

void SceneBattleProcessor::SoldierBack(const SceneBattlePolicy::Alert& home,
                                       const std::vector<CBaseSoldier*>& soldiers) {
    const Point centre{float(home.x + home.half), float(home.y + home.half)};
    // A soldier at home begins a walk in one of `strollsOneIn` steps on average: the more soldiers, the less
    // often.
    const int strollsOneIn = 5 * int(soldiers.size()) + 30;
    for (CBaseSoldier* soldier : inOrder(soldiers)) {
        if (soldier->target) {
            soldier->target = nullptr;
            halt(*soldier);
        }
        if (!soldier->getAction() || soldier->restsAt(m_time) || soldier->IsMoving()) continue;
        const Point from = region.stage.GetNodeCellPostion(*soldier);
        const float away = std::max(std::fabs(from.x - centre.x), std::fabs(from.y - centre.y));
        const bool isHome = truncated(away + battle::FltEps) <= home.halfWithRing;
        if (isHome && walk.randGet(strollsOneIn)) continue;

        const Point to = region.stage.GetRandomCellByNode(home.x, home.y, *home.row);
        if (to.x < 0 || to.y < 0 || to == from) continue;
        if (flies(*soldier) || !defenderWalk(*soldier, from, to, WholeWay)) flyTo(*soldier, to);
    }
}

// --- Heroes

void SceneBattleProcessor::HeroAlert() {
    const auto& heroes = policy.side(CampDefender).heroes;
    for (CBaseSoldier* hero : inOrder(heroes))
        if (hero->hp > 0 && !hero->siteId) GameObjectRun(*hero, CampAttacker);

    for (CBaseSoldier* hero : inOrder(heroes)) {
        if (hero->hp < 1 || !hero->siteId) continue;
        const auto& foes = policy.BarrackAlert(hero->siteId, CampAttacker);
        magic.HeroCastSkill(*hero, OnReady);
        if (!foes.empty()) {
            DefenderRun(*hero, foes);
            if (hero->target) continue;
        } else if (hero->target) {
            hero->target = nullptr;
            halt(*hero);
        }
        const auto site = policy.alerts.find(hero->siteId);
        if (site != policy.alerts.end() && hero->getAction() && !hero->IsMoving() && !hero->restsAt(m_time))
            roam(*hero, site->second);
    }
}

void SceneBattleProcessor::roam(CBaseSoldier& hero, const SceneBattlePolicy::Alert& site) {
    constexpr int Tries = 3, Farther = 4;
    const int radius = site.half + Farther;
    const Point from = region.stage.GetNodeCellPostion(hero);
    // The distance from the first cell of his site, not from its middle. It has to stay so, as all devices do
    // the same.
    const float away = std::max(std::fabs(from.x - float(site.x)), std::fabs(from.y - float(site.y)));
    if (away <= float(radius) && walk.randGet(StrollsOneIn)) return;

    for (int tried = 0; tried < Tries;) {
        const int dx = walk.randGet(radius), dy = walk.randGet(radius);
        const bool right = walk.randGet(2), down = walk.randGet(2);
        const int x = std::clamp(site.x + (right ? dx : -dx), 1, battle::GridSize - 2);
        const int y = std::clamp(site.y + (down ? dy : -dy), 1, battle::GridSize - 2);
        const Point to{float(x), float(y)};
        if (to == from) continue;  // his own cell doesn't count as a try
        ++tried;
        constexpr bool anySpot = false;
        if (!walk.isObstacle(x, y) && defenderWalk(hero, from, to, WholeWay, anySpot)) return;
    }
}

// --- Pets

void SceneBattleProcessor::PetRun() {
    for (CBaseSoldier* pet : inOrder(region.pets)) {
        CBaseSoldier* owner = walker(region.GetBaseObject(pet->siteId));
        if (!owner) continue;
        syncLife(*pet, *owner);
        if (!pet->getAction()) continue;
        // A resting pet keeps all pets after it from moving. It has to stay so, as all devices do the same.
        if (pet->restsAt(m_time)) return;
        if (owner->hp > 0) followOwner(*pet, *owner);
    }
}

void SceneBattleProcessor::followOwner(CBaseSoldier& pet, CBaseSoldier& owner) {
    constexpr uint32_t OwnerSettles = 500, SeeksAgain = 800;  // milliseconds
    if (pet.IsMoving() && owner.GetMoveSpeed() < pet.GetMoveSpeed()) {
        pet.lastPath = m_time;
        return;
    }
    const SceneStage& stage = region.stage;
    const Point from = stage.GetNodeCellPostion(pet), ownerCell = stage.GetNodeCellPostion(owner);
    const bool wallsAreDear = owner.camp == CampAttacker;

    if (getObjectRange(from, ownerCell) <= pet.range()) {
        if (walk.randGet(StrollsOneIn)) return;
        constexpr float Before = 3, Behind = 2;  // cells
        constexpr uint8_t Beside = 1;
        // The pet stays on its side of the hero in x, and changes sides in y.
        Point to = ownerCell;
        if (ownerCell.x >= Before) to.x += from.x < ownerCell.x ? -Before : Behind;
        if (ownerCell.y >= Before) to.y += from.y < ownerCell.y ? Behind : -Before;
        AttackerWalk(pet, from, to, Beside, wallsAreDear);
        return;
    }
    if (owner.lastPath + OwnerSettles >= m_time || m_time < pet.lastPath + SeeksAgain) return;
    pet.lastPath = m_time;

    Point to = ownerCell;
    if (owner.IsMoving()) {
        const Point next = owner.GetNextPoint(), here = owner.position();
        to = stage.GetCellPosition({(next.x + here.x) / 2, (next.y + here.y) / 2});
    }
    constexpr int Farthest = 3;  // cells from the hero
    const int range = walk.randGet(std::min<int>(pet.range(), Farthest)) + 1;
    if (!flies(pet) || !flies(owner))
        AttackerWalk(pet, from, to, uint8_t(range), wallsAreDear);
    else if (const auto stop = battle::stopBefore(from, to, range, Rounding::ToTarget))
        flyTo(pet, *stop);
}
