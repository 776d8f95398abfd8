// Shows skills: the cast, the hits, and effects that stay on the ground while a skill lasts.
#include <algorithm>

#include "Classes/Data/SkillTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/ActionSoundPlayer.h"
#include "Classes/Logic/scene/act/ActiveSpells.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/CmdMgr.h"

using namespace engine;

namespace {

// Values of a skill's `Effecttype`. Other values are the action list that is shown when the skill is cast.
enum CastEffect { UsualCast = 0, NoCast = 1 };
constexpr int UsualCastList = 2004;
// Values of a skill's `Action`. With any other value, the caster strikes once.
enum CastKind { Instant = 0, ForEachHit = 2 };

constexpr int GroundNode = 4147;  // the ring on the ground for skills that stay at one point

// Return the id of a look in BufferList.xml, by a skill's `Mark`: for effects that stay on the ground, and
// for those of `AddAttackBuffer`. `AddBuffer` uses the `Mark` itself.
int lookOnGround(int mark) { return mark + 10'000; }
int lookOfAttack(int mark) { return -mark; }

const T_SkillInfo* skillRow(int id) { return skillTables().GetSkillInfo(uint16_t(id)); }
ActionListController* lists() { return ActionListController::GetInstance(); }

ActionDataPtr skillRecord(INode* source, INode* target) {
    auto record = std::make_shared<ActionData>();
    record->isSkill = true;
    record->source = source;
    record->aimAt(target);
    return record;
}

// Deletes the entries of skills that were cast long ago.
template <class Table>
void keepNewest(Table& bySerial) {
    constexpr size_t most = 50;
    while (bySerial.size() > most) bySerial.erase(bySerial.begin());
}

}  // namespace

ActionDataPtr ActionPlayer::launched(int serial) const {
    auto record = m_launched.find(serial);
    return record == m_launched.end() ? nullptr : record->second.lock();
}

// Returns a new serial number, and stores under it which lists the skill's hits and heals play.
int ActionPlayer::registerSkill(INode* caster, int look) {
    const int serial = ++m_serial;
    if (auto hurt = m_hurtLists.find(look); hurt != m_hurtLists.end()) {
        m_hurts[serial] = {caster, hurt->second};
        keepNewest(m_hurts);
    }
    if (auto absorb = m_absorbLists.find(look); absorb != m_absorbLists.end()) {
        m_absorbs[serial] = absorb->second;
        keepNewest(m_absorbs);
    }
    return serial;
}

void ActionPlayer::preloadCast() { lists()->preload(UsualCastList); }

int ActionPlayer::LaunchSkill(INode* caster, int id, INode* target, int facing) {
    const T_SkillInfo* skill = caster ? skillRow(id) : nullptr;
    if (!skill) return -1;
    INode* hero = IsHeroTrap(caster) ? ShowHeroTrap(caster, *skill) : nullptr;
    INode* node = hero ? hero : caster;

    const ActionDataPtr record = skillRecord(node, target && target != caster ? target : node);
    record->look = skill->Mark;
    if (skill->Effecttype != NoCast)
        lists()->PlayFreeAction(skill->Effecttype == UsualCast ? UsualCastList : skill->Effecttype,
                                node->getPosition(), node->drawOrder);

    const int serial = registerSkill(node, record->look);
    if (!hero && (skill->Action == Instant || node->hidden)) {
        node->skillFacing = -1;
        record->direction = int8_t(facing < 0 ? facingOf(node) : facing);
        lists()->PlaySkillAction(node, record->look, record);
    } else if (skill->Action == ForEachHit) {  // such a skill isn't shown now, but by `HurtNode` at each hit
        std::erase_if(m_special, [&](const Special& old) {
            return old.look == record->look && old.caster.get() == node;
        });
        m_special.push_back({.serial = serial, .look = record->look, .caster = node});
    } else {
        record->serial = serial;
        m_launched[serial] = record;
        strikeToCast(caster, node, record, facing);
    }
    return serial;
}

// Lets the caster strike. The skill is shown when that animation has ended. `node` is the caster, or the hero
// who comes out of a Carved Post.
void ActionPlayer::strikeToCast(INode* caster, INode* node, const ActionDataPtr& record, int facing) {
    // If a unit casts another skill while it still strikes for the last one, it doesn't strike again.
    const bool isFirst = caster != m_caster.get();
    m_caster = caster;
    const int ownFacing = facingOf(node);
    const bool isForItself = record->target.get() == node;
    if (facing < 0 && isForItself) facing = ownFacing;
    if (isFirst || node->GetStatus() != ActionOnce) {
        facing = strike(node, *record, facing);
        ActionSoundPlayer::GetInstance()->PlayActionSound(node, SoundBeforeAction);
    }
    record->direction = int8_t(facing < 0 ? ownFacing : facing);
    node->skillFacing = record->direction;
    // Shows the blows and skills that still waited for the end of its last animation.
    if (isFirst) DoNodeAction(node);
    AddToActionList(node, record);
}

int ActionPlayer::PlayMassDestruction(INode* caster, int id, int facing, int key) {
    const T_SkillInfo* skill = caster ? skillRow(id) : nullptr;
    if (!skill || !m_massSkills.contains(skill->Mark)) return -1;
    if (facing < 0) {
        facing = facingOf(caster);
        caster->skillFacing = int8_t(facing);
    }
    const ActionDataPtr record = skillRecord(caster, caster);
    record->look = skill->Mark;
    record->direction = int8_t(facing);
    const int serial = record->serial = ++m_serial;
    m_launched[serial] = record;
    m_massKeys[key] = serial;
    _PlaySkillAction(caster, record);
    return serial;
}

// Plays the action list that shows a skill. For skills in `m_multiSkills` it is played once for each target.
void ActionPlayer::_PlaySkillAction(INode* node, const ActionDataPtr& record) {
    if (record->hurtData.empty() || !m_multiSkills.contains(record->look))
        return lists()->PlaySkillAction(node, record->look, record);
    m_launched.erase(record->serial);
    for (const HurtData& hurt : record->hurtData) {
        auto one = std::make_shared<ActionData>(*record);
        one->serial = 0;
        one->aimAt(hurt.node);
        one->hurtData = {hurt};
        lists()->PlaySkillAction(node, record->look, one);
    }
}

// Shows a hit of a skill whose hits have an action list of their own. Returns false for all other skills.
bool ActionPlayer::PlaySkillHurtAction(INode* node, int serial, int damage, int style) {
    auto hurt = m_hurts.find(serial);
    if (hurt == m_hurts.end()) return false;
    const ActionDataPtr record = skillRecord(hurt->second.caster, node);
    record->hurtData = {{.node = node, .value = damage, .kind = HurtData::Hurt, .style = style}};
    lists()->PlayNodeAction(hurt->second.caster, record, hurt->second.list);
    return true;
}

// Shows a heal by a skill whose heals have an action list of their own. Returns false for all other skills.
bool ActionPlayer::PlayAbsorbAction(INode* source, INode* healed, int amount, int serial) {
    auto absorb = m_absorbs.find(serial);
    if (!source || absorb == m_absorbs.end()) return false;
    const ActionDataPtr record = skillRecord(source, healed);
    record->hurtData = {{.node = healed, .value = amount, .kind = HurtData::Heal}};
    lists()->PlayNodeAction(source, record, absorb->second);
    return true;
}

// --- Lasting effects

// Shows a skill that stays at one point: at its target, or without a target at its caster. Returns false for
// all other skills.
bool ActionPlayer::DoTimeSkill(INode* caster, int look, const INode* target) {
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    const INode* place = target ? target : caster;
    if (!map || !place || !m_timedSkills.contains(look)) return false;
    INode* ground = NodeManager::GetInstance()->GetNode(GroundNode);
    ground->Play(0);
    ground->setPosition(place->getPosition());
    map->AddNode(ground);
    m_buffs.add(ground, lookOnGround(look), 0);
    m_timeSkills.push_back({.caster = caster, .node = ground, .look = look});
    return true;
}

void ActionPlayer::AddAttackBuffer(INode* node, int id, int level, INode* caster) {
    const T_SkillInfo* skill = skillRow(id);
    if (skill && !DoTimeSkill(caster, skill->Mark, node)) m_buffs.add(node, lookOfAttack(skill->Mark), level);
}

void ActionPlayer::RemoveAttackBuffer(INode* node, int id, int level, INode* caster) {
    // A node with this tag is a spell that waits for its buff to end: from now on the spell can end.
    if (node && node->getTag() == ActiveSpell::WaitsForItsBuff) return node->setTag(0);
    const T_SkillInfo* skill = skillRow(id);
    if (!skill) return;
    auto onGround = std::find_if(m_timeSkills.begin(), m_timeSkills.end(), [&](const TimeSkill& other) {
        return other.look == skill->Mark && other.caster.get() == caster;
    });
    if (onGround == m_timeSkills.end()) return m_buffs.remove(node, lookOfAttack(skill->Mark), level);
    const Ptr<INode> ground(onGround->node.get());
    m_timeSkills.erase(onGround);
    m_buffs.removeAll(ground);
    if (NormalMap* map = SceneManager::GetInstance()->GetCurMap()) map->RemoveNode(ground);
}

// Returns the node that shows a unit's buffs. The buffs of a Carved Post are shown on its hero while he is
// outside; otherwise returns null.
INode* ActionPlayer::bearerOf(INode* node) {
    if (!node || !IsHeroTrap(node)) return node;
    const TrapHero* hero = m_trapHeroes.find(node);
    return hero ? hero->node.get() : nullptr;
}

void ActionPlayer::AddBuffer(INode* node, int id, int level) {
    if (const T_SkillInfo* skill = skillRow(id)) m_buffs.add(bearerOf(node), skill->Mark, level);
}

void ActionPlayer::RemoveBuffer(INode* node, int id, int level) {
    if (const T_SkillInfo* skill = skillRow(id)) m_buffs.remove(bearerOf(node), skill->Mark, level);
}

// --- Heroes who change their shape, and guardians

void ActionPlayer::HeroShapeshift(INode* node, int hero) {
    if (!node || !node->GetMoveState()) return;
    const float before = node->getScale();
    UpdateHeroId(node, hero);
    if (Node* bars = node->findChild(HealthBar::GroupTag))  // the bars keep their size
        bars->setScale(bars->getScale() * before / node->getScale());
}

void ActionPlayer::PlayProtectorSkill(int64_t user) {
    if (user == ownId()) NC::Notify(NC::GuardianCalls);
}

void ActionPlayer::UpdateProtectorDander(int64_t user, int value) {
    if (user == ownId()) NC::Notify(NC::RageChanges, value);
}
