#include "Classes/Logic/scene/act/ActionPlayer.h"

#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using namespace engine;

ActionPlayer* ActionPlayer::GetInstance() {
    static auto* player = new ActionPlayer;
    return player;
}

ActionPlayer::ActionPlayer() = default;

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
    if (NormalMap* map = SceneManager::GetInstance()->GetCurMap())
        map->ForeachNode([faster](INode* node) {
            if (!node->IsMoving() || !node->GetMoveState()) return;
            node->GetMoveState()->velocityX *= faster;
            node->GetMoveState()->velocityY *= faster;
        });
}

void ActionPlayer::ClearActionList() { ActionListController::GetInstance()->Clear(); }

void ActionPlayer::OnSchedule(float dt) { ActionListController::GetInstance()->OnFrame(dt); }

// --- Reading ahead

bool ActionPlayer::CheckAll(int& count) {
    constexpr int perCall = 300;
    NodeManager* nodes = NodeManager::GetInstance();
    const bool more = nodes->CheckNodeTest2(perCall);
    m_checked = count = more ? std::min(m_checked + perCall, GetCheckCount()) : GetCheckCount();
    if (!more) Tinyxml_loader::ReleaseSBData();
    return !more;
}

int ActionPlayer::GetCheckCount() const { return NodeManager::GetInstance()->CheckCount(); }
