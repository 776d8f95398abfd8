// Blows: a unit attacks, something may fly to the target, and the target is hit.
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/ActionSoundPlayer.h"
#include "Classes/Platform/base/Globals.h"

using namespace engine;

namespace {

constexpr int TowardsTarget = -1;  // a value of `facing`: the unit turns to its target

// Whether the unit is on the map, or waits off the map to reappear.
bool isThere(const INode* node) {
    return node && (node->getParent() || node->getTag() == UnitMoves::OffTheMap);
}

}  // namespace

// Plays the unit's attack in the direction `facing`, which can be `TowardsTarget`. Returns the `Facing` in
// which the unit attacks; 0 for a turret.
int ActionPlayer::strike(INode* node, const ActionData& record, int facing) {
    if (node->flightMode == FlightTurret) {
        node->MoveTo(0, record.at.x, record.at.y);
        return 0;
    }
    // If the unit is drawn beside its real position, its facing is computed from where both are drawn.
    const INode* target = node->aside() == Point() ? nullptr : record.target.get();
    if (facing < 0) facing = GetDir(node->drawnAt(), target ? target->drawnAt() : record.at);
    constexpr int noDelay = 0;
    constexpr bool loop = false;
    PlayAction(node, ActionAttack, facing, noDelay, loop);
    return facing;
}

// If the attack hits several targets, and the attacker's last blow hasn't hit yet: adds this target to that
// blow, and returns true.
bool ActionPlayer::joinBlow(const INode* attacker, INode* target, int damage, const Blow& blow) {
    const bool hitsMany = blow.area || m_areaAttacker.get() == attacker;
    if (!hitsMany || !m_blow || m_blow->source.get() != attacker) return false;
    m_blow->hurtData.push_back({target, damage, HurtData::Hurt, blow.style, blow.plunder});
    return true;
}

void ActionPlayer::Attack(INode* attacker, INode* target, const Blow& blow) {
    if (!attacker || !target) return;
    aim(attacker, target);
    const INode* lastCaster = std::exchange(m_caster, nullptr);
    const bool hasHealth = m_health.find(target);
    const int damage = hasHealth ? blow.damage : 0;
    if (hasHealth) changeHealth(target, -damage);
    if (Health* own = blow.suicide ? m_health.find(attacker) : nullptr) changeHealth(attacker, -own->now);

    if (joinBlow(attacker, target, damage, blow)) return;
    auto record = std::make_shared<ActionData>();
    record->source = attacker;
    record->aimAt(target);
    record->damage = damage;
    record->style = blow.style;
    record->plunder = blow.plunder;
    record->suicide = blow.suicide;
    // If the attacker can't be seen, or if this is one of several hits of an attack, only the result is
    // shown.
    if (attacker->hidden || blow.area) return ShowActinResult(record);

    record->variant = blow.variant;
    if (blow.at) record->at = *blow.at;
    record->direction = int8_t(strike(attacker, *record, TowardsTarget));
    if (!blow.plunder) ActionSoundPlayer::GetInstance()->PlayActionSound(attacker, SoundBeforeAction);
    // Shows what still waited for the end of the attacker's last animation, except a skill that it has just
    // cast.
    if (attacker != lastCaster) DoNodeAction(attacker);
    m_blow = record;
    AddToActionList(attacker, record);
    m_areaAttacker = m_areaNodes.contains(attacker->GetNodeId()) ? attacker : nullptr;
}

void ActionPlayer::PlayCollectAction(INode* node, int value) {
    ActionListController::GetInstance()->PlayCollectAction(node, value);
}

void ActionPlayer::AddToActionList(INode* node, const ActionDataPtr& record) {
    m_pending[node].push_back(record);
}

void ActionPlayer::DoNodeAction(INode* node) {
    auto pending = m_pending.extract(node);
    if (pending.empty()) return;
    for (const ActionDataPtr& record : pending.mapped()) {
        if (record->suicide) NodeDead(node, Death::AtOnce);
        if (record->isSkill)
            _PlaySkillAction(node, record);
        else
            ActionListController::GetInstance()->PlayNodeAction(node, record);
    }
    DoDelaySetPosition(node);
}

void ActionPlayer::OnACLPlayEndEvent(const ActionDataPtr& record) {
    const SceneManager* scenes = SceneManager::GetInstance();
    const bool isBattleOpen = scenes->FindScene(SceneKind::Battle) || !scenes->NotInArenaScene();
    if (isBattleOpen) ShowActinResult(record);
}

void ActionPlayer::showImpact(INode* node, const ActionData& record) {
    if (g_bLowConfig) return;
    if (!m_impacts.show(node, node == record.target.get() ? record.at : node->getPosition())) return;
    if (const INode* source = record.source) m_spacing.push(node, node->drawnAt() - source->drawnAt());
}

void ActionPlayer::ShowActinResult(const ActionDataPtr& record) {
    if (m_blow == record) m_blow = nullptr;
    if (record->isSkill) m_launched.erase(std::exchange(record->serial, 0));
    if (INode* target = record->target; isThere(target)) {
        ActionSoundPlayer::GetInstance()->PlayActionSound(target, SoundActionResult);
        if (record->damage > 0) showImpact(target, *record);
        if (!record->isSkill) ShowActinResult2(target, record->damage, record->plunder, record->style);
    }
    for (const HurtData& hurt : std::exchange(record->hurtData, {})) {
        INode* node = hurt.node;
        if (!isThere(node)) continue;
        if (hurt.kind == HurtData::Hurt && hurt.value > 0) showImpact(node, *record);
        if (!record->isSkill)
            ShowActinResult2(node, hurt.value, hurt.plunder, hurt.style);
        else if (hurt.kind == HurtData::Heal)
            ModifyHp(node, hurt.value, Counted);
        else if (hurt.kind == HurtData::Revive)
            ReviveNode(node, Counted, hurt.value);
        else
            HurtNode(node, hurt.value, Counted, hurt.style);
    }
}
