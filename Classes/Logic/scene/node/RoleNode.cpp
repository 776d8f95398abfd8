#include "Classes/Logic/scene/node/RoleNode.h"

#include "Classes/Logic/scene/act/UnitMoves.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {

// Statuses above this show only every second picture, and the unit doesn't stand after them.
constexpr int lastFullStatus = 58;

// Returns null if the description or the status is missing.
const NodeStatus* statusOf(const NodeInfo* info, int id) { return info ? info->status(id) : nullptr; }

}  // namespace

// --- StaticNode

StaticNode::StaticNode() : m_sprite(Sprite::create()) { addChild(m_sprite); }

void StaticNode::Play(int id) {
    if (id == m_status) return;
    const NodeStatus* status = statusOf(m_info, id);
    m_status = status ? id : -1;
    if (!status) return;

    Texture* texture = Animator::GetInstance()->GetTexture(*status);
    m_sprite->setVisible(texture);
    if (texture) m_sprite->init(texture);
    // Statuses of two kinds have a position for the node. With `Composite`, the position is stored after the
    // frames' offsets.
    const bool isAfterFrames = status->kind == NodeType::Composite;
    const size_t index = isAfterFrames ? size_t(status->frameCount) : 0;
    if ((isAfterFrames || status->kind == NodeType::Picture) && index < status->offsets.size())
        setPosition(float(status->offsets[index].x), float(status->offsets[index].y));
    m_info->blend(*m_sprite);
}

// --- RoleNode

RoleNode::RoleNode() : m_sprite(Sprite::create()) {
    addChild(m_sprite);
    needMoveState();
    flightMode = FlightToTarget;
}

int RoleNode::standing() const { return ActionStand + Facing::drawn(facing); }

void RoleNode::Play(int status, float duration, bool loop, float shortening) {
    if (status == m_status) return;
    stop();
    m_requested = m_status = status;
    start(status, duration, loop, shortening);
}

void RoleNode::start(int id, float duration, bool loop, float shortening) {
    const NodeStatus* status = statusOf(m_info, id);
    if (!status) {
        needMoveState().forgetWay();
        m_moving = false;
        m_status = id = standing();
        status = statusOf(m_info, id);
        if (!status) return;
    }
    Animator* animator = Animator::GetInstance();
    NodePlayState& play = animator->StartPlay(this, *status);
    const bool skips = id > lastFullStatus;
    const int count = status->frameCount;
    play.increment = skips ? 2 : 1;
    if (!loop) {
        m_status = ActionOnce;
        play.lastFrameIn = count - 2;
        // The first picture is shown again at the end, and so counts twice.
        play.ticksLeft = skips ? (count + 1) / 2 : count + 1;
    }
    play.delay = animator->GetFrameDelay(status->delay, duration, loop ? count : play.ticksLeft);
    if (shortening != 0) play.delay *= 1 - shortening;
    m_size = status->contentSize;
}

void RoleNode::LastFrameCallback() { m_status = ActionEnds; }

void RoleNode::stop() {
    if (NodePlayState* play = GetPlayState()) play->status = nullptr;
    m_status = ActionNone;
    m_moving = false;
}

void RoleNode::PlayEndCallback() {
    const NodeStatus* stands = statusOf(m_info, ActionStand);
    const bool isAnimated = stands && stands->frameCount > 1;
    if (m_requested <= lastFullStatus && isAnimated) Play(standing());
    m_status = ActionNone;  // set even if the unit now stands, so that callers see that the action is over
    reportPlayStop();
}

float RoleNode::MoveTo(float speedFactor, float x, float y) {
    NodeMoveState& move = needMoveState();
    // The unit is already on its way there.
    if (m_moving && move.targetX == int(x) && move.targetY == int(y)) return 0;
    const Point way = Point{x, y} - getPosition();
    if (way == Point()) return 0;

    const NodeStatus* status = statusOf(m_info, m_status);
    const float speedOfStatus = status ? float(status->speed) : 0;
    const float speed = (move.baseSpeed > 0 ? move.baseSpeed : speedOfStatus) * speedFactor;
    move.jumpHeight = move.jumpOffset = move.wait = 0;
    move.targetX = int(x);
    move.targetY = int(y);
    if (speed <= 0) {  // without a speed it would never arrive
        setPosition(x, y);
        m_moving = true;
        MoveEndCallback();
        return 0;
    }
    const float seconds = way.length() / speed;
    move.remainingX = way.x;
    move.remainingY = way.y;
    move.velocityX = way.x / seconds;
    move.velocityY = way.y / seconds;
    m_moving = true;
    return seconds;
}

float RoleNode::JumpTo(float speedFactor, float x, float y, float height, int status) {
    m_status = status;  // set first, since `MoveTo` reads the speed of this status
    const float seconds = MoveTo(speedFactor, x, y);
    if (seconds <= 0) return seconds;
    NodeMoveState& move = needMoveState();
    move.jumpOffset = move.jumpElapsed = 0;
    move.jumpHeight = height;
    move.jumpDuration = seconds;
    start(status, OwnDuration, Looping, NoShortening);
    m_moving = true;  // the unit moves, even if the status is missing
    return seconds;
}

void RoleNode::MoveEndCallback() {
    needMoveState().forgetWay();
    m_moving = false;
    reportMoveEnd();
}

bool RoleNode::GetAttackPoint(int& x, int& y) {
    if (!m_info || facing < 0) return false;
    auto point = m_info->attackPoints.find(Facing::drawn(facing));
    if (point == m_info->attackPoints.end()) return false;
    // The points are described for units that look to the right.
    x = Facing::mirrored(facing) ? point->second.x : -point->second.x;
    y = point->second.y;
    return true;
}

float MovableNode::MoveTo(float speedFactor, float x, float y) {
    turnTo(x, y);
    return RoleNode::MoveTo(speedFactor, x, y);
}

float DirectionNode::MoveTo(float, float x, float y) {
    turnTo(x, y);
    return 0;
}
