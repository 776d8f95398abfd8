// The defender's soldiers and heroes, who run out when somebody comes near their house and go home
// afterwards; and pets, who follow their heroes on both sides.
#include <algorithm>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::flies;
using battle::inOrder;
using battle::Point;
using battle::truncated;

namespace {
constexpr uint32_t NewPathAfter = 600;  // milliseconds before a walking defender seeks another way
constexpr int Strolls = 20;             // an idle unit walks in one of this many AI steps, chosen at random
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
        const double dx = to.x - from.x, dy = to.y - from.y,
                     distance = std::ceil(std::sqrt(dx * dx + dy * dy));
        if (distance > range)
            flyTo(defender, {float(truncated(to.x - range * dx / distance)),
                             float(truncated(to.y - range * dy / distance))});
    } else if (pathEndsInRange(defender, to)) {
        goOn(defender);
    } else if (!defenderWalk(defender, from, to, uint8_t(range))) {
        defender.target = nullptr;
    }
}

void SceneBattleProcessor::SoldierBack(const SceneBattlePolicy::Alert& home,
                                       const std::vector<CBaseSoldier*>& soldiers) {
    const Point centre{float(home.x + home.half), float(home.y + home.half)};
    // The more soldiers a house has, the less often one of them walks about.
    const int seldom = 5 * int(soldiers.size()) + 30;
    for (CBaseSoldier* soldier : inOrder(soldiers)) {
        if (soldier->target) {
            soldier->target = nullptr;
            halt(*soldier);
        }
        if (!soldier->getAction() || soldier->restsAt(m_time) || soldier->IsMoving()) continue;
        const Point from = region.stage.GetNodeCellPostion(*soldier);
        const float away = std::max(std::fabs(from.x - centre.x), std::fabs(from.y - centre.y));
        if (truncated(away + battle::FltEps) <= home.halfWithRing && walk.randGet(seldom)) continue;

        const Point to = region.stage.GetRandomCellByNode(home.x, home.y, *home.row);
        if (to.x < 0 || to.y < 0 || to == from) continue;
        if (flies(*soldier) || !defenderWalk(*soldier, from, to, 0)) flyTo(*soldier, to);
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
    constexpr int Tries = 3;
    const int radius = site.half + 4;
    const Point from = region.stage.GetNodeCellPostion(hero);
    const float away = std::max(std::fabs(from.x - float(site.x)), std::fabs(from.y - float(site.y)));
    if (away <= float(radius) && walk.randGet(Strolls)) return;

    for (int tried = 0; tried < Tries;) {
        const int dx = walk.randGet(radius), dy = walk.randGet(radius);
        const bool right = walk.randGet(2), down = walk.randGet(2);
        const int x = std::clamp(site.x + (right ? dx : -dx), 1, battle::GridSize - 2);
        const int y = std::clamp(site.y + (down ? dy : -dy), 1, battle::GridSize - 2);
        const Point to{float(x), float(y)};
        if (to == from) continue;
        ++tried;
        if (!walk.isObstacle(x, y) && defenderWalk(hero, from, to, 0, false)) return;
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
    constexpr uint32_t OwnerSettles = 500, SeeksAgain = 800;
    if (pet.IsMoving() && owner.GetMoveSpeed() < pet.GetMoveSpeed()) {
        pet.lastPath = m_time;
        return;
    }
    const SceneStage& stage = region.stage;
    const Point from = stage.GetNodeCellPostion(pet), his = stage.GetNodeCellPostion(owner);
    const bool wallsAreDear = owner.camp == CampAttacker;

    if (getObjectRange(from, his) <= pet.range()) {
        if (walk.randGet(Strolls)) return;
        Point to = his;  // the pet stays on its side of the hero in x, and changes sides in y
        if (his.x > 2) to.x += from.x < his.x ? -3 : 2;
        if (his.y > 2) to.y += from.y < his.y ? 2 : -3;
        AttackerWalk(pet, from, to, 1, wallsAreDear);
        return;
    }
    if (owner.lastPath + OwnerSettles >= m_time || m_time < pet.lastPath + SeeksAgain) return;
    pet.lastPath = m_time;

    Point to = his;
    if (owner.IsMoving()) {
        const Point next = owner.GetNextPoint(), here = owner.position();
        to = stage.GetCellPosition({(next.x + here.x) / 2, (next.y + here.y) / 2});
    }
    const int near = walk.randGet(std::min<int>(pet.range(), 3)) + 1;
    if (!flies(pet) || !flies(owner)) {
        AttackerWalk(pet, from, to, uint8_t(near), wallsAreDear);
        return;
    }
    const double dx = to.x - from.x, dy = to.y - from.y, distance = std::ceil(std::sqrt(dx * dx + dy * dy));
    if (distance <= near) return;
    auto before = [&](float target, double difference) {
        const double back = std::floor(near * std::fabs(difference) / distance);
        return target - float(difference > 0 ? back : -back);
    };
    flyTo(pet, {before(to.x, dx), before(to.y, dy)});
}
