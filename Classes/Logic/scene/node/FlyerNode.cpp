#include "Classes/Logic/scene/node/FlyerNode.h"

#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/RoleNode.h"
#include "engine/actions/Actions.h"

using namespace engine;
using Animator = QZ_SAME_NAME::ActionManager;

namespace {
// Returns how many seconds a distance takes at this speed, or a duration with this speed factor. Returns 0 if
// the speed isn't positive.
float secondsFor(float wayOrTime, float speed) { return speed > 0 ? wayOrTime / speed : 0; }
}  // namespace

// --- FlyerNode

FlyerNode::FlyerNode() : m_sprite(Sprite::create()) {
    flightMode = FlightToTarget;
    addChild(m_sprite);
}

void FlyerNode::Play(int id) {
    const NodeStatus* status = m_info ? m_info->status(id) : nullptr;
    if (!status || id == m_status) return;
    m_status = id;
    if (m_other) m_other->remove();
    m_other = nullptr;
    m_sprite->setVisible(status->frameCount > 0);
    if (status->frameCount > 0) {
        Animator::GetInstance()->StartPlay(this, *status);
    } else if (const int other = -status->frameCount; other != GetNodeId()) {
        setScale(1);  // undoes this node's scale, since the other node has its own
        m_other = NodeManager::GetInstance()->GetNode(other);
        if (!m_other) return;
        addChild(m_other);
        m_other->PlayWithoutMap();
        m_other->Play(id);
    }
    if (Sprite* sprite = GetTextureBase()) m_info->blend(*sprite);
}

void FlyerNode::Play(int id, float, bool loop) {
    Play(id);
    if (loop) return;
    NodePlayState* play = GetPlayState();
    const bool isStill =
        m_other ? dynamic_cast<StaticNode*>(m_other.get()) != nullptr : !play || !play->status;
    if (isStill) {  // a picture never reports an end: its play is over in the next frame
        run(Call::create(bind(this, &FlyerNode::PlayEndCallback)));
    } else if (m_other) {
        m_other->SetPlayStopEvent(bind(this, [this](INode*) {
            PlayEndCallback();
            return true;
        }));
        m_other->playOnce(id);
    } else {
        play->ticksLeft = play->status->frameCount;
    }
}

void FlyerNode::stop() {
    stopActions();
    m_flight = nullptr;
    m_status = -1;
}

float FlyerNode::MoveTo(float, float x, float y) {
    static const NodeStatus atOnce;  // without a speed, the node arrives at once
    const NodeStatus* status = m_info ? m_info->status(m_status) : nullptr;
    float seconds = 0;
    if (m_flight) stopAction(m_flight);
    m_flight = Animator::GetInstance()->GetFlyAction(this, status ? *status : atOnce, int(x), int(y), seconds,
                                                     Call::create(bind(this, &FlyerNode::MoveEndCallback)));
    run(m_flight);
    return seconds;
}

void FlyerNode::MoveEndCallback() {
    stop();
    reportMoveEnd();
}

// --- DelayFlyerNode

float DelayFlyerNode::MoveTo(float, float x, float y) {
    EffectPlayer2::GetInstance()->Stop(this);  // stops the script of an earlier wait
    const auto* entry = m_info ? m_info->entry<EffectEntry>(m_status) : nullptr;
    m_target = {x, y};
    m_wait = entry ? entry->delay : 0;
    if (m_wait <= 0) return FlyerNode::MoveTo(0, x, y);
    EffectPlayer2::GetInstance()->Play(this, entry->id, 0);
    schedule(bind(this, &DelayFlyerNode::wait));
    return 1;  // not 0, since the node will move
}

void DelayFlyerNode::wait(float dt) {
    m_wait -= dt;
    if (m_wait > 0) return;
    m_wait = 0;
    unschedule(bind(this, &DelayFlyerNode::wait));
    EffectPlayer2::GetInstance()->Stop(this);
    FlyerNode::MoveTo(0, m_target.x, m_target.y);
}

void DelayFlyerNode::stop() {
    FlyerNode::stop();
    EffectPlayer2::GetInstance()->Stop(this);
}

// --- LineNode

LineNode::LineNode() {
    flightMode = FlightToTarget;
    needPlayState().kind = NodePlayState::Composite;  // so that the pieces of the beam are animated
}

float LineNode::MoveTo(float speedFactor, float x, float y) {
    const auto* line = m_info ? m_info->entry<LineEntry>(m_status) : nullptr;
    NodeManager* manager = NodeManager::GetInstance();
    turnTo(x, y);
    for (INode* piece : std::exchange(m_pieces, {})) piece->remove();

    const float length = (Point{x, y} - getPosition()).length() * manager->inverseScale();
    const bool hasPieces = line && line->Interval > 0 && line->ActionId != GetNodeId();
    const float step = hasPieces ? float(line->Interval) : 0;
    for (float at = 0; hasPieces && at < length; at += step) {
        INode* piece = manager->GetNode(line->ActionId);
        if (!piece) break;
        piece->setScale(1, std::min(1.f, (length - at) / step));  // the last piece is shorter
        piece->setPosition(0, at);
        piece->Play(m_status);
        addChild(piece);
        m_pieces.push_back(piece);
    }
    m_left = line ? secondsFor(line->Duration, speedFactor) : 0;
    schedule(bind(this, &LineNode::shine));
    return 0;
}

void LineNode::shine(float dt) {
    m_left -= dt;
    if (m_left > 0) return;
    unschedule(bind(this, &LineNode::shine));
    reportMoveEnd();
}

// --- Beams that grow

float GrowingNode::growBy(FiniteAction* change) {
    m_growing = true;
    run(Sequence::create(change, Call::create(bind(this, &GrowingNode::MoveEndCallback))));
    return change->getDuration();
}

float GrowingNode::growTo(float seconds, float scale) {
    setScaleY(0);
    return growBy(ScaleTo::create(seconds, 1, scale));
}

void GrowingNode::MoveEndCallback() {
    m_growing = false;
    reportMoveEnd();
}

StretchingNode::StretchingNode() : m_sprite(Sprite::create()) {
    m_sprite->setAnchor({0.5f, 0});
    addChild(m_sprite);
}

void StretchingNode::Play(int id) {
    const NodeStatus* status = m_info ? m_info->status(id) : nullptr;
    if (!status || id == m_status) return;
    m_status = id;
    Animator::GetInstance()->StartPlay(this, *status);
}

float StretchingNode::MoveTo(float speedFactor, float x, float y) {
    const NodeStatus* status = m_info ? m_info->status(m_status) : nullptr;
    const float length = (Point{x, y} - getPosition()).length();
    turnTo(x, y);
    if (!status || status->contentSize.height <= 0) return growTo(0, 1);  // the status has no picture
    return growTo(secondsFor(length, float(status->speed) * speedFactor),
                  length / status->contentSize.height);
}

void StretchingNode2::Play(int status) {
    if (status == m_status) return;
    stop();
    const auto* entry = m_info ? m_info->entry<EffectEntry>(status) : nullptr;
    if (!entry || entry->id == GetNodeId()) return;
    m_status = status;
    m_beam = NodeManager::GetInstance()->GetNode(entry->id);
    if (!m_beam) return;
    m_beam->Play(status);
    m_beam->PlayWithoutMap();
    addChild(m_beam);
}

void StretchingNode2::stop() {
    if (m_beam) {
        m_beam->stop();
        m_beam->remove();
    }
    m_beam = nullptr;
    m_status = -1;
}

float StretchingNode2::MoveTo(float speedFactor, float x, float y) {
    const auto* entry = m_info ? m_info->entry<EffectEntry>(m_status) : nullptr;
    const float length = (Point{x, y} - getPosition()).length();
    turnTo(x, y);
    if (!entry || entry->DefaultLen <= 0) return growTo(0, 1);
    const float scale = length / entry->DefaultLen;
    if (entry->Speed >= 0) return growTo(secondsFor(length, entry->Speed * speedFactor), scale);
    // A negative speed is a time, for which the beam is shown: it appears at once in its whole length.
    setScaleY(scale);
    return growBy(Delay::create(secondsFor(-entry->Speed, speedFactor)));
}

void StretchingNode2::MoveEndCallback() {
    stop();
    GrowingNode::MoveEndCallback();
}
