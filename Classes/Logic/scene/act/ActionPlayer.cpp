#include "Classes/Logic/scene/act/ActionPlayer.h"

#include <algorithm>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Logic/scene/act/ActionSoundPlayer.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SideRings.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using namespace engine;

ActionPlayer* ActionPlayer::GetInstance() {
    static auto* player = new ActionPlayer;
    return player;
}

ActionPlayer::ActionPlayer() {
    const auto readIds = [](const char* file, std::set<int>& ids) {
        const auto document = Tinyxml_loader::LoadDescription(file);
        for (Row row : Row(document)) ids.insert(row.i32("Id"));
    };
    const auto readLists = [](const char* file, std::map<int, int>& lists) {
        const auto document = Tinyxml_loader::LoadDescription(file);
        for (Row row : Row(document)) lists[row.i32("Id")] = row.i32("act");
    };
    readIds("xml/act/Aoe.xml", m_areaNodes);
    readIds("xml/act/MultiSkill.xml", m_multiSkills);
    readIds("xml/act/TimeSkill.xml", m_timedSkills);
    readLists("xml/act/SkillHurtAction.xml", m_hurtLists);
    readLists("xml/act/AbsorbSkillList.xml", m_absorbLists);
    readIds("xml/act/MassDestruction.xml", m_massSkills);
    ActionListController::GetInstance()->SetPlayEndEvent(bind(this, &ActionPlayer::OnACLPlayEndEvent));
}

void ActionPlayer::InitCurMapInfo(int cellWidth, int cellHeight) {
    ActionListController::GetInstance()->InitCurMapInfo(cellWidth, cellHeight);
}

void ActionPlayer::SetSpeedUp(int factor) {
    if (factor < 1 || factor == GetSpeedUp()) return;
    const float faster = float(factor) / m_speed;
    m_speed = float(factor);
    QZ_SAME_NAME::ActionManager::GetInstance()->SetSpeedUp(m_speed);
    ActionListController::GetInstance()->SetMoveSpeed(m_speed);
    EffectPlayer2::GetInstance()->SetSpeed(m_speed);
    // Nodes that are already moving change their speed, too.
    if (NormalMap* map = SceneManager::GetInstance()->GetCurMap())
        map->ForeachNode([faster](INode* node) {
            if (!node->IsMoving() || !node->GetMoveState()) return;
            node->GetMoveState()->velocityX *= faster;
            node->GetMoveState()->velocityY *= faster;
        });
}

void ActionPlayer::ClearActionList() {
    ActionListController::GetInstance()->Clear();
    m_blow = nullptr;
    m_areaAttacker = m_caster = nullptr;
    m_pending.clear();
    m_serial = 0;
    m_launched.clear();
    m_special.clear();
    m_hurts.clear();
    m_absorbs.clear();
    m_massKeys.clear();
    m_timeSkills.clear();
    m_trapHeroes.clear();
    m_health.clear();
    SideRings::clear();
    m_buffs.clear();
    m_spacing.clear();
    m_hits.clear();
    m_impacts.clear();
}

// Shows the blows and skills of the units whose animation has ended.
void ActionPlayer::showPending() {
    std::vector<Ptr<INode>> waiting;  // a copy, since `DoNodeAction` changes `m_pending`
    for (const auto& [node, records] : m_pending) waiting.push_back(node);
    for (const auto& node : waiting) {
        if (node->GetStatus() == ActionOnce || !m_pending.contains(node)) continue;
        ActionSoundPlayer::GetInstance()->PlayActionSound(node, SoundAfterAction);
        DoNodeAction(node);
    }
}

void ActionPlayer::OnSchedule(float dt) {
    ActionListController::GetInstance()->OnFrame(dt);
    showPending();
    m_health.each([dt](Health& health) {
        if (health.hideIn <= 0) return;
        health.hideIn -= dt;
        if (health.hideIn <= 0) health.bar.show(false);
    });
    m_buffs.OnFrame(dt);
    stepTraps(dt);
    // While the player places his defence on the Contest Green, the current map is still his town.
    SceneManager* scenes = SceneManager::GetInstance();
    IScene* green = scenes->FindScene(SceneKind::Arena);
    if (NormalMap* map = green ? green->GetMapLayer() : scenes->GetCurMap()) m_spacing.step(*map, *this, dt);
    m_hits.step(dt);
    m_impacts.step(dt);
}

// --- Reading descriptions while the game loads

bool ActionPlayer::CheckAll(int& count) {
    constexpr int perCall = 300;
    if (m_checked == 0) MapManager::GetInstance()->CheckMap();
    const int all = GetCheckCount();
    if (m_checked < all) {
        const bool isRead = !NodeManager::GetInstance()->CheckNodeTest2(perCall);
        // `m_checked` only becomes `all` when all descriptions have been read.
        m_checked = isRead ? all : std::min(m_checked + perCall, all - 1);
        if (isRead) Tinyxml_loader::ReleaseSBData();
    }
    count = m_checked;
    return m_checked == all;
}

int ActionPlayer::GetCheckCount() const { return NodeManager::GetInstance()->CheckCount(); }
