#include "Classes/Logic/scene/node/RevolveNode.h"

#include "engine/base/Random.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {
constexpr float usualSize = 1, sizeOfPose = 1.2f;  // scales of the picture: usually, and during a pose
constexpr float restAfterPose = 5;                 // in seconds
constexpr int longestRest = 5;                     // between two looks, in seconds
constexpr bool Ordered = true;                     // by `MoveTo`, not by itself

// `m_status` is the status of the turn, that of a picture's pose, or `afterPose`.
constexpr int turnStatus = 0, afterPose = -1;
constexpr int poseOf(int picture) { return picture + 1; }
constexpr int pictureOf(int pose) { return pose - 1; }

float eitherWay() { return 2 * random01() - 1; }
// Returns the seconds until it looks around again; below 0: at once.
float randomRest() {
    const float way = eitherWay();
    return 1 + way * float(randomInt() % longestRest);
}
}  // namespace

void RevolveNode::onEnter() {
    ActionNode::onEnter();
    schedule(bind(this, &RevolveNode::step));
}

RevolveNode::Circle RevolveNode::circle() const {
    const NodeStatus* status = m_info ? m_info->status(turnStatus) : nullptr;
    int pictures = status ? status->frameCount : 0;
    return {pictures, 2 * (pictures - 1)};
}

bool RevolveNode::isMirrored() { return GetTextureBase()->getScaleX() < 0; }

void RevolveNode::resize(float scale) { GetTextureBase()->setScale(isMirrored() ? -scale : scale, scale); }

float RevolveNode::MoveTo(float, float x, float y) {
    turn(x, y, Ordered);
    return 0;
}

// Shows a frame of the whole turn, and returns the animation, which callers can change to turn further.
NodePlayState& RevolveNode::startTurning(int frame) {
    Animator* animator = Animator::GetInstance();
    const NodeStatus& status = *m_info->status(turnStatus);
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
    m_resting = false;
    if (std::exchange(m_posing, false)) resize(usualSize);
    m_status = turnStatus;

    // The frames are numbered as in `Facing`.
    int target = Facing::towards(std::trunc(x - getPositionX()), std::trunc(y - getPositionY()), frames);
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
    setContentSize(m_info->status(turnStatus)->contentSize);
}

void RevolveNode::PlayEndCallback() {
    if (m_status >= poseOf(0))
        endPlayedPose(pictureOf(m_status));
    else if (m_status == afterPose)
        rest(restAfterPose);
    else if (m_ordered)
        pose();
    else
        rest(randomRest());
}

// Shows the pose for the present direction. The description says how long it lasts; `step` ends it.
void RevolveNode::pose() {
    NodePlayState& play = needPlayState();
    facing = int8_t(play.frame);  // five pictures make eight frames, numbered as in `Facing`
    int picture = isMirrored() ? circle().frames - play.frame : play.frame;
    play.mirrorCycle = 0;
    m_status = poseOf(picture);
    const NodeStatus* status = m_info->status(m_status);
    m_poseLeft = status ? status->delay : 0;
    m_posing = true;
    resize(sizeOfPose);
    reportPlayStop();
}

// Called at the end of a pose that was started by a call of `Play`, and not by `pose`.
void RevolveNode::endPlayedPose(int picture) {
    m_ordered = false;
    resize(usualSize);
    if (circle().pictures < 2) return rest(restAfterPose);
    startTurning(isMirrored() ? circle().frames - picture : picture);
    m_status = afterPose;
}

void RevolveNode::rest(float seconds) {
    m_untilLook = seconds;
    m_resting = true;
}

void RevolveNode::step(float dt) {
    if (m_posing) {
        m_poseLeft -= dt;
        if (m_poseLeft > 0) return;
        m_posing = false;
        m_status = afterPose;
        resize(usualSize);
        PlayEndCallback();
    } else if (m_resting) {
        m_untilLook -= dt;
        if (m_untilLook > 0) return;
        m_untilLook = 0;
        constexpr float nearby = 100;  // any distance will do, since only the direction matters
        const float x = getPositionX() + eitherWay() * nearby;
        const float y = getPositionY() + eitherWay() * nearby;
        turn(x, y, !Ordered);
    }
}
