#include "Classes/Logic/scene/node/RevolveNode.h"

#include <numbers>

#include "engine/base/Random.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {
constexpr float risen = 1.2f, restAfterOrder = 5;
constexpr int longestLook = 5;  // longest rest between two looks, in seconds
constexpr int afterPose = -1;   // status
constexpr bool Ordered = true;  // by `MoveTo`, not by itself
float eitherWay() { return 2 * random01() - 1; }
}  // namespace

void RevolveNode::onEnter() {
    ActionNode::onEnter();
    schedule(bind(this, &RevolveNode::look));
}

RevolveNode::Circle RevolveNode::circle() const {
    const NodeStatus* status = m_info ? m_info->status(0) : nullptr;
    int pictures = status ? status->frameCount : 0;
    return {pictures, 2 * (pictures - 1)};
}

bool RevolveNode::isMirrored() { return GetTextureBase()->getScaleX() < 0; }

float RevolveNode::MoveTo(float, float x, float y) {
    turn(x, y, Ordered);
    return 0;
}

// Shows a frame of the whole turn, and returns the animation, which callers can change to turn further.
NodePlayState& RevolveNode::startTurning(int frame) {
    Animator* animator = Animator::GetInstance();
    const NodeStatus& status = *m_info->status(0);
    NodePlayState& play = animator->StartPlay(this, status);
    play.mirrorCycle = circle().frames;
    play.frame = play.restFrame = frame;
    play.ticksLeft = 1;
    animator->ShowCurFrame(GetTextureBase(), status, frame, play.mirrorCycle);
    return play;
}

void RevolveNode::turn(float x, float y, bool ordered) {
    auto [pictures, frames] = circle();
    if (pictures < 2) return;
    m_ordered = ordered;
    m_turning = true;
    if (std::exchange(m_posing, false)) GetTextureBase()->setScale(isMirrored() ? -1 : 1, 1);
    m_status = 0;
    float angle = std::atan2(std::trunc(y - getPositionY()), std::trunc(x - getPositionX()));
    constexpr float pi = std::numbers::pi_v<float>;
    if (angle < 0) angle += 2 * pi;
    float step = pi / float(frames);
    int target = frames - frames / 4 - (int(angle / step) + 1) / 2;
    if (target < 0) target += frames;

    int from = GetPlayState() ? std::min(GetPlayState()->frame, frames - 1) : 0;
    int way = std::abs(target - from);
    NodePlayState& play = startTurning(from);
    play.restFrame = target;
    play.increment = target < from ? -1 : 1;
    if (way >= pictures) {  // the other direction is shorter
        play.increment = -play.increment;
        way = frames - way;
    }
    play.ticksLeft = std::max(way, 1);
    setContentSize(m_info->status(0)->contentSize);
}

void RevolveNode::PlayEndCallback() {
    if (m_status > 0) return lower(m_status - 1);
    if (m_status == afterPose) return rest(restAfterOrder);
    if (!m_ordered) return rest(1 + eitherWay() * float(randomInt() % longestLook));
    pose();
}

// Shows the pose of the present direction, for the time that the description gives.
void RevolveNode::pose() {
    NodePlayState& play = needPlayState();
    facing = int8_t(play.frame);
    int image = isMirrored() ? circle().frames - play.frame : play.frame;
    play.mirrorCycle = 0;
    m_status = image + 1;
    const NodeStatus* picture = m_info->status(m_status);
    m_poseLeft = picture ? picture->delay : 0;
    m_posing = true;
    GetTextureBase()->setScale(isMirrored() ? -risen : risen, risen);
    reportPlayStop();
}

// Called when a pose that `Play` has started is over.
void RevolveNode::lower(int image) {
    m_ordered = false;
    bool mirrored = isMirrored();
    GetTextureBase()->setScale(mirrored ? -1 : 1, 1);
    if (circle().pictures < 2) return rest(restAfterOrder);
    startTurning(mirrored ? circle().frames - image : image);
    m_status = afterPose;
}

void RevolveNode::rest(float seconds) {
    m_untilLook = seconds;
    m_turning = false;
}

void RevolveNode::look(float dt) {
    if (m_posing) {
        m_poseLeft -= dt;
        if (m_poseLeft > 0) return;
        m_posing = false;
        m_status = afterPose;
        GetTextureBase()->setScale(isMirrored() ? -1 : 1, 1);
        PlayEndCallback();
    } else if (!m_turning) {
        m_untilLook -= dt;
        if (m_untilLook > 0) return;
        m_untilLook = 0;
        turn(getPositionX() + eitherWay() * 100, getPositionY() + eitherWay() * 100, !Ordered);
    }
}
