#include "Classes/Logic/scene/act/UnitMoves.h"

#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionListController.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"

using namespace engine;

namespace {

constexpr size_t MostPoints = 120;  // most points in a unit's queue
constexpr float MostBonus = 4;      // a unit is at most five times as fast as usual
constexpr float JumpHeight = 50;    // map units
constexpr float JumpPace = 3;       // a unit jumps this many times as fast as it walks
constexpr float OwnDuration = 0;    // as a duration: the animation takes as long as its description says
constexpr int ReturnList = 2065;    // action list that is shown where a unit reappears on the map

bool isRole(const INode* node) { return node->nodeType() == NodeType::Role; }
bool isInTheAir(const INode* node) { return node->GetMoveState() && node->GetMoveState()->jumpHeight > 0; }

NormalMap* currentMap() { return SceneManager::GetInstance()->GetCurMap(); }

// Returns how fast a unit moves: 1 is its usual speed.
float speedOf(const NodeMoveState& move) { return std::min(move.speedBonus, MostBonus) + 1; }

// Changes a speed so that a negative change undoes the positive one: -0.5 undoes 0.5.
float changedBy(float speed, float change) {
    return change > 0 ? speed * (1 + change) : speed / (1 - change);
}
// Returns 0 for a tiny bonus, which rounding leaves when a change was undone.
float zeroIfTiny(float bonus) { return std::abs(bonus) < 1e-4f ? 0 : bonus; }

// A status is an action plus a facing. Actions are multiples of 10.
int actionIn(int status) { return status / 10 * 10; }
int facingIn(int status) { return status % 10; }

}  // namespace

// --- Paths

void UnitMoves::RegisterRole(INode* node) {
    if (!node || (!isRole(node) && node->nodeType() != NodeType::Movable)) return;
    node->SetMoveEndEvent(bind(this, &UnitMoves::OnRoleMoveEnd));
    node->needMoveState().path.clear();
}

void UnitMoves::AddMovePoint(INode* node, float x, float y, float speedBonus) {
    NodeMoveState* move = node ? node->GetMoveState() : nullptr;
    if (!move) return;
    if (speedBonus != 0) move->speedBonus = speedBonus;
    if (!node->IsMoving() && move->wait <= 0) return MoveTo(node, x, y);
    if (move->path.size() == MostPoints) move->path.erase(move->path.begin());
    move->path.push_back({x, y});
}

void UnitMoves::ClearPath(INode* node) {
    if (node && node->GetMoveState()) node->GetMoveState()->path.clear();
}

bool UnitMoves::OnRoleMoveEnd(INode* node) {
    // Skips points at which the unit already is, since they would never report an arrival.
    while (!node->GetMoveState()->path.empty()) {
        auto& path = node->GetMoveState()->path;
        const Point next = path.front();
        path.erase(path.begin());
        if (goTo(node, next.x, next.y)) return true;
    }
    PlayStatus(node, ActionStand, facingOf(node));
    return true;
}

void UnitMoves::MoveTo(INode* node, float x, float y) {
    if (node) goTo(node, x, y);
}

bool UnitMoves::goTo(INode* node, float x, float y) {
    if (!isRole(node)) {
        node->MoveTo(m_speed, x, y);
        return true;
    }
    const Point from = node->getPosition(), to{std::abs(x), std::abs(y)};
    constexpr float there = 0.1f;  // rounding errors of the steps add up to this
    if ((to - from).length() < there) return false;
    const int facing = GetDir(from, to);
    node->facing = int8_t(facing);
    const float speed = speedOf(node->needMoveState());
    const bool jumps = x <= 0;
    if (jumps) {
        JumpTo(node, to.x, to.y, facing, speed);
    } else {
        const float shortening = 1 - 1 / speed;  // its steps keep up with its speed
        constexpr bool loop = true;
        PlayRole(node, ActionWalk + facing, OwnDuration, loop, shortening);
        node->MoveTo(speed * m_speed, to.x, to.y);
    }
    return true;
}

void UnitMoves::JumpTo(INode* node, float x, float y, int facing, float speed) {
    node->setScaleX(Facing::mirrored(facing) ? -1 : 1);
    node->JumpTo(m_speed * JumpPace * speed, x, y, JumpHeight, ActionWalk + Facing::drawn(facing));
}

void UnitMoves::Stop(INode* node, float x, float y) {
    if (!node) return;
    if (isInTheAir(node)) {
        NodeMoveState& move = *node->GetMoveState();
        const bool hasLeftGround = move.jumpElapsed > 0;
        const bool isPlaced = x != -1 && y != -1;
        if (hasLeftGround && !isPlaced) return;
        move.forgetWay();
        if (hasLeftGround) SetNodePosiont(node, x, y, facingOf(node));
    }
    if (node->GetStatus() != ActionNone) PlayStatus(node, ActionStand, facingOf(node));
}

void UnitMoves::ResumeMove(INode* node) {
    const NodeMoveState* move = node ? node->GetMoveState() : nullptr;
    if (move && !node->IsMoving() && move->targetX != NodeMoveState::Nowhere)
        MoveTo(node, float(move->targetX), float(move->targetY));
}

Point UnitMoves::GetMoveTargetCellId(const INode* node) const {
    constexpr Point nowhere{-42, -42};
    const NodeMoveState* move = node->GetMoveState();
    const NormalMap* map = currentMap();
    if (!map || !move) return nowhere;
    if (!move->path.empty()) {
        const Point last = move->path.back();
        return map->grid().GetCellPosition(int(std::abs(last.x)), int(std::abs(last.y)));
    }
    return node->IsMoving() ? map->grid().GetCellPosition(move->targetX, move->targetY) : nowhere;
}

int UnitMoves::GetDir(Point from, Point to) { return Facing::towards(to.x - from.x, to.y - from.y); }

void UnitMoves::ModifyMoveSpeed(INode* node, float change) {
    NodeMoveState* move = node ? node->GetMoveState() : nullptr;
    if (!move || change == 0) return;
    const float before = speedOf(*move);
    move->speedBonus = zeroIfTiny(changedBy(move->speedBonus + 1, change) - 1);
    const float faster = speedOf(*move) / before;
    if (!node->IsMoving()) return;
    move->velocityX *= faster;
    move->velocityY *= faster;
    if (!isInTheAir(node)) return;
    move->jumpDuration /= faster;
    move->jumpElapsed /= faster;
}

void UnitMoves::ModifyAttackSpeed(INode* node, float change) {
    if (!node || change == 0) return;
    // A unit attacks 1 / (1 - shortening) times as fast as usual.
    float& shortening = node->needPlayState().speedModifier;
    shortening = zeroIfTiny(1 - 1 / changedBy(1 / (1 - shortening), change));
}

// --- Actions

int UnitMoves::GetRoleStatus(int status) { return actionIn(status) + Facing::drawn(facingIn(status)); }

int UnitMoves::GetActionType(const INode* node) {
    const int status = node->GetStatus();
    if (status == ActionEnds) return ActionOnce;
    return status >= ActionStand ? actionIn(status) : status;
}

void UnitMoves::PlayRole(INode* node, int status, float duration, bool loop, float shortening) {
    node->Play(GetRoleStatus(status), duration, loop, shortening);
    node->setScaleX(Facing::mirrored(facingIn(status)) ? -1 : 1);
}

void UnitMoves::PlayStatus(INode* node, int action, int facing, bool loop) {
    node->facing = int8_t(facing);
    if (!isRole(node)) return node->Play(action, OwnDuration, loop);
    const NodePlayState* play = node->GetPlayState();
    const float shortening = action == ActionAttack && play ? play->speedModifier : 0;
    PlayRole(node, action + facing, OwnDuration, loop, shortening);
}

void UnitMoves::PlayAction(INode* node, int action, int facing, int delay, bool loop) {
    if (!node || isInTheAir(node)) return;
    if (delay > 0) node->needMoveState().wait = float(delay) * 0.001f;
    PlayStatus(node, action, facing, loop);
}

void UnitMoves::SetDelay(INode* node, int milliseconds) {
    if (!node || !isRole(node) || isInTheAir(node)) return;
    node->needMoveState().wait = float(milliseconds) * 0.001f;
    PlayStatus(node, ActionStand, facingOf(node));
}

// --- Positions

void UnitMoves::SetNodePosiont(INode* node, float x, float y, int facing) {
    if (!node || !AddDelaySetPosition(node, x, y)) return;
    if (NodeMoveState* move = node->GetMoveState()) move->jumpHeight = move->jumpOffset = 0;
    node->stop();
    PlayStatus(node, ActionStand, facing);
    node->setPosition(x, y);
    if (NormalMap* map = currentMap()) map->PlaceNode(node);
}

bool UnitMoves::AddDelaySetPosition(INode* node, float x, float y) {
    if (x == 0 && y == 0) {
        node->setTag(OffTheMap);
        const bool isBusy = node->GetStatus() == ActionOnce;
        if (!isBusy) DoDelaySetPosition(node);  // else `ActionPlayer` does it after the action
        return false;
    }
    if (node->getTag() == OffTheMap) {
        node->setTag(0);
        ActionListController::GetInstance()->PlayFreeAction(ReturnList, {x, y}, node->drawOrder);
        SetNodeVisible(node, true);
    }
    return true;
}

void UnitMoves::DoDelaySetPosition(INode* node) {
    if (node->getTag() != OffTheMap || node->hidden) return;
    ActionListController::GetInstance()->PlayDeadAction(node);
    SetNodeVisible(node, false);
}

void UnitMoves::SetNodeVisible(INode* node, bool visible) {
    if (!node || node->hidden == !visible) return;
    node->hidden = !visible;
    node->setVisible(visible);
    NormalMap* map = currentMap();
    if (!map) return;
    if (visible)
        map->ShowNodeShadow(node);
    else
        map->RemoveNodeShadow(node);
}

Point UnitMoves::GetNodeCenteerPosition(const INode* node) const {
    NormalMap* map = currentMap();
    return map ? GetNodeCenteerPosition(node, *map) : node->getPosition();
}

Point UnitMoves::GetNodeCenteerPosition(const INode* node, const NormalMap& map) {
    if (isRole(node) || !node->GetNodeInfo()) return node->getPosition();
    const NodeBaseInfo& base = node->GetNodeInfo()->base;
    return map.grid().GetMapPositionByCell(std::max<int>(node->area, 0), node->column + base.baseWidth / 2,
                                           node->row + base.baseHeight / 2, CellPoint::Centre);
}

void UnitMoves::TargetTo(INode* node) {
    if (IScene* scene = SceneManager::GetInstance()->GetCurScene()) scene->TargetTo(node);
}
