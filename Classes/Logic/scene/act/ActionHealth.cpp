// Health: the values that the battle has computed, and those that the bars show so far.
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/ActionSoundPlayer.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"

using namespace engine;

namespace {

enum SkillLook { HealLook = 10000, RevivalLook = 10001 };
constexpr int RevivalSkill = 3044;
constexpr int NoPlunder = 0;

const GameStateInfo& state() { return gameState(gameState()); }
ActionListController* lists() { return ActionListController::GetInstance(); }

const GameObject* objectOf(const INode* node) { return static_cast<const GameObject*>(node->GetData()); }
int typeOf(const INode* node) { return objectOf(node) ? objectOf(node)->GetType() : ObjectCreature; }

// Adds without overflow.
int sum(int64_t a, int64_t b) { return int(std::clamp<int64_t>(a + b, -INT32_MAX, INT32_MAX)); }

// Preloads the pictures of the unit's actions and of its ruins.
void preloadPictures(const INode* node) {
    const bool hero = typeOf(node) == ObjectHero;
    const T_HeroInfo* row = hero ? static_cast<const Hero*>(objectOf(node))->GetHeroInfo() : nullptr;
    lists()->preload(node, row ? row->Skill1 : 0);
    if (typeOf(node) == ObjectBuilding) Impacts::preload();
    if (const NodeInfo* info = node->GetNodeInfo(); info && info->ruins)
        NodeManager::GetInstance()->preload(info->ruins);
}

}  // namespace

// --- Values

void ActionPlayer::InitCurHp_Dander(INode* node, int maximum, int rage, int camp) {
    if (!node) return;
    Health& health = m_health[node];
    // A new unit has full health. A unit with full health still has full health after its maximum has
    // changed.
    const bool isNew = health.now == -1, isFull = isNew || health.now == health.look.maximum;
    const bool isAttacker = camp != CampDefender;
    health.look = {.own = isAttacker != state().playerDefends, .maximum = maximum, .rage = rage};
    ShowSide(node, health.look.own);
    preloadPictures(node);
    if (isFull) health.now = maximum;
    if (rage < 0 || !CreateNodeHpProgress(node)) return;
    health.bar.setMaximum(maximum);
    if (isFull) health.bar.setValue(maximum);
    health.bar.setRage(rage);
}

void ActionPlayer::SetCurHp(INode* node, int value) {
    Health* health = m_health.find(node);
    if (!health) return;
    health->now = value;
    if (CreateNodeHpProgress(node)) health->bar.setValue(value);
}

void ActionPlayer::SetDander(INode* node, int value) {
    Health* health = m_health.find(node);
    if (!health) return;
    health->look.rage = std::clamp(value, 0, HealthBar::MostRage);
    health->bar.setRage(health->look.rage);
}

void ActionPlayer::UpdateDander(INode* node, int change) {
    if (const Health* health = m_health.find(node)) SetDander(node, sum(health->look.rage, change));
}

void ActionPlayer::changeHealth(INode* node, int change) {
    Health& health = *m_health.find(node);
    const bool lived = health.now > 0;
    health.now = sum(health.now, change);
    if (lived && health.now < 1) ++health.dying;
    if (health.look.own && typeOf(node) == ObjectHero)
        NC::Notify(NC::HealthChanges, unsigned(objectOf(node)->GetID()), health.look.maximum, health.now);
}

// Adds a health bar to the unit if it has none. Null if the unit takes no part in the battle.
ActionPlayer::Health* ActionPlayer::CreateNodeHpProgress(INode* node) {
    Health* health = m_health.find(node);
    if (!health || std::exchange(health->built, true)) return health;
    // Without a picture the node has no height, which places the bar.
    if (node->GetMoveState() && node->GetStatus() == ActionNone) PlayStatus(node, ActionStand, 0);
    health->bar.build(node, health->look);
    if (typeOf(node) == ObjectBuilding) m_spacing.bars().addHouse(node);
    if (health->look.own && typeOf(node) == ObjectHero)
        NC::Notify(NC::HealthBegins, unsigned(objectOf(node)->GetID()), health->look.maximum);
    return health;
}

// --- Damage and healing

// Takes the damage from the unit's health at once, unless `serial` is `Counted`. The damage is shown when the
// skill with this serial number hits: some skills play a list of actions for each hit, others show all their
// hits together. Without such a skill, the damage is shown now.
void ActionPlayer::HurtNode(INode* node, int damage, int serial, int style) {
    if (!m_health.find(node)) return;
    damage = std::max(damage, -INT32_MAX);
    if (serial != Counted) {
        changeHealth(node, -damage);
        if (auto mass = m_massKeys.find(serial); mass != m_massKeys.end()) serial = mass->second;
    }
    const HurtData hurt{node, damage, HurtData::Hurt, style};
    auto special = std::find_if(m_special.begin(), m_special.end(),
                                [serial](const Special& skill) { return skill.serial == serial; });
    if (special != m_special.end()) {
        auto record = std::make_shared<ActionData>();
        record->isSkill = true;
        record->source = special->caster;
        record->aimAt(node);
        record->hurtData = {hurt};
        return lists()->PlaySkillAction(special->caster, special->look, record);
    }
    if (PlaySkillHurtAction(node, serial, damage, style)) return;
    if (ActionDataPtr record = launched(serial)) {
        if (record->target.get() == record->source.get()) record->target = node;
        record->hurtData.push_back(hurt);
        return;
    }
    ShowActinResult2(node, damage, NoPlunder, HitNormal);
    PlayNumber(node, -damage, style);
}

// Adds to the unit's health. If the unit is about to die, the heal is shown after its revival. For `serial`
// see `HurtNode`.
void ActionPlayer::ModifyHp(INode* node, int amount, int serial, INode* source) {
    Health* health = m_health.find(node);
    if (!health) return;
    if (serial != Counted) {
        changeHealth(node, amount);
        if (health->dying > 0) return health->afterDeath.push_back(amount);
    }
    if (amount <= 0 || PlayAbsorbAction(source, node, amount, serial)) return;
    if (ActionDataPtr record = launched(serial))
        record->hurtData.push_back({node, amount, HurtData::Heal});
    else if (!heal(node, amount))
        health->tooMuch.push_back(amount);
}

// Shows a heal. False if the bar can't take it yet, since damage that comes first isn't shown yet.
bool ActionPlayer::heal(INode* node, int amount) {
    const HitOutcome felt = ShowActinResult2(node, -amount, NoPlunder, HitNormal);
    if (felt == HitOutcome::TooMuch) return false;
    if (felt == HitOutcome::Nothing || node->getTag() == OffTheMap) return true;
    if (node->hidden && felt == HitOutcome::Lives) {
        // The unit is already shown as dead. It is revived, and another deadly blow is still to be shown.
        ++m_health.find(node)->dying;
        ReviveNode(node, Counted, 0);
    }
    lists()->PlaySkillAction(node, HealLook);
    PlayNumber(node, amount, HitNormal);
    return true;
}

// Shows the heals in one of the unit's queues, as far as its bar has room for them.
void ActionPlayer::replay(INode* node, std::vector<int> Health::*queue) {
    Health& health = *m_health.find(node);
    while (!(health.*queue).empty() && node->getTag() != OffTheMap) {
        const int amount = (health.*queue).front();
        if (!heal(node, amount)) return;
        (health.*queue).erase((health.*queue).begin());
    }
}

// Changes the health bar: positive damage hurts, negative heals.
ActionPlayer::HitOutcome ActionPlayer::ShowActinResult2(INode* node, int damage, int plunder, int style) {
    constexpr float secondsShown = 5, staysShown = 0;
    Health* health = CreateNodeHpProgress(node);
    if (!health || !health->bar) return HitOutcome::Nothing;
    if (damage < 0 && int64_t(health->bar.value()) - damage > health->look.maximum)
        return HitOutcome::TooMuch;
    if (style != HitNormal) PlayNumber(node, -damage, style);
    if (damage == 0) return HitOutcome::Nothing;

    const int type = typeOf(node);
    health->hideIn = type == ObjectHero ? staysShown : secondsShown;
    const int percent = int(int64_t(damage) * 100 / std::max(health->look.maximum, 1));
    if (damage > 0 && (type != ObjectBuilding || plunder > 0)) lists()->PlayHurtAction(node, percent);
    health->bar.setValue(sum(health->bar.value(), -int64_t(damage)));
    health->bar.show(true);
    if (damage > 0) replay(node, &Health::tooMuch);
    if (health->bar.value() > 0) return HitOutcome::Lives;
    if (damage > 0) NodeDead(node, Death::WhenBarIsEmpty);
    return HitOutcome::Empty;
}

void ActionPlayer::PlayNumber(INode* node, int value, int style) {
    const bool crowded = g_bLowConfig && state().state == StateTeamDefendBattle;
    if (m_numbers && !crowded) m_hits.show(node, value, style, m_spacing.bars().taken());
}

// --- Death and return

void ActionPlayer::NodeDead(INode* node, Death death) {
    if (!node || node->hidden) return;
    Health* health = m_health.find(node);
    if (health) health->hideIn = 0;
    if (health && health->dying == 0) return;
    if (death == Death::WhenBarIsEmpty) {
        DoNodeAction(node);  // shows its last blow
        if (health && health->bar.value() > 0) return;
    }
    ActionSoundPlayer::GetInstance()->PlayActionSound(node, SoundDeath);
    if (!health) return;
    --health->dying;
    if (IScene* scene = SceneManager::GetInstance()->GetCurScene()) scene->RemoveBase(node);
    lists()->PlayDeadAction(node);
    leaveCorpse(node, *health);
    Stop(node);
    SetNodeVisible(node, false);
    m_buffs.removeAll(node);
    if (const int revival = std::exchange(health->revival, 0)) {
        ReviveNode(node, Counted, revival);
        replay(node, &Health::afterDeath);
    }
}

void ActionPlayer::Cheer(bool own) {
    for (const auto& node : m_health.nodes()) {
        const Health* health = m_health.find(node);
        if (health->look.own != own || node->hidden || typeOf(node) == ObjectBuilding) continue;
        ClearPath(node);
        Stop(node);
        PlayAction(node, ActionCheer, 0);
    }
}

// Shows the ruins of a building. Of units, only the player's own leave a corpse, and only in some modes.
void ActionPlayer::leaveCorpse(INode* node, Health& health) {
    const NodeInfo* info = node->GetNodeInfo();
    const bool building = typeOf(node) == ObjectBuilding;
    const bool leavesOne = building || (health.look.own && state().ownCorpses);
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    if (!map || !info || !info->ruins || !leavesOne) return;
    INode* corpse = NodeManager::GetInstance()->GetNode(info->ruins);
    if (!corpse || !corpse->GetNodeInfo()) return;
    const NodeBaseInfo& base = building ? info->base : corpse->GetNodeInfo()->base;
    Point at = node->getPosition() - Point{float(base.offsetX), float(base.offsetY)};
    if (const AreaInfo* area = building ? map->grid().GetAreaInfo(MainArea) : nullptr)
        at.y -= float(base.baseWidth * area->CellHeight / 2);
    corpse->setPosition(at);
    // Ruins are drawn below all units, which may fight on them.
    constexpr int underAll = -100;
    corpse->drawOrder = building ? underAll : node->drawOrder - 1;
    corpse->Play(0);
    map->AddNode(corpse, nullptr, LayerAsIs);
    if (!building) health.corpse = corpse;
}

// Revives a unit with this health. If it isn't shown as dead yet, it is revived after its death. With
// `Counted` and 0, the unit only becomes visible again. For `serial` see `HurtNode`.
void ActionPlayer::ReviveNode(INode* node, int serial, int amount) {
    Health* health = m_health.find(node);
    if (!health || node->getTag() == OffTheMap) return;
    if (serial != Counted) {
        if (amount == 0) return;
        changeHealth(node, amount);
    }
    if (ActionDataPtr record = launched(serial))
        return record->hurtData.push_back({node, amount, HurtData::Revive});
    if (!node->hidden) {
        health->revival += amount;
        return;
    }
    if (amount) {
        if (!health->bar || health->bar.value() + amount < 1) return;
        lists()->PlaySkillAction(node, RevivalLook);
    }
    SetNodeVisible(node, true);
    if (NormalMap* map = SceneManager::GetInstance()->GetCurMap()) map->RemoveNode(health->corpse);
    if (serial != Counted && node->GetMoveState()) {
        node->GetMoveState()->speedBonus = 0;
        node->needPlayState().speedModifier = 0;
    }
    ResumeMove(node);
    if (!amount) return;
    constexpr int firstLevel = 1;
    AddBuffer(node, RevivalSkill, firstLevel);
    ModifyHp(node, amount, Counted);
}

void ActionPlayer::ModifyReviveNodeHP(INode* node, int amount) {
    Health* health = m_health.find(node);
    if (!health) return;
    if (health->revival) {
        health->revival += amount;
        return;
    }
    changeHealth(node, amount);
    ShowActinResult2(node, -amount, NoPlunder, HitNormal);
}

void ActionPlayer::ClearDeadNode() {
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    for (const auto& node : m_health.nodes()) {
        const Health& health = *m_health.find(node);
        if (health.look.own || (health.bar && health.bar.value() > 0)) continue;
        m_health.erase(node);
        m_buffs.removeAll(node);
        if (map) map->RemoveNode(node);
    }
}
