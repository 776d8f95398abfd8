#include "Classes/Logic/scene/node/NodeAnimator.h"

#include <algorithm>
#include <numbers>

#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace QZ_SAME_NAME {

ActionManager* ActionManager::GetInstance() {
    static auto* manager = new ActionManager;  // never deleted, since nodes may outlive statics
    return manager;
}

void ActionManager::SetSpeedUp(float speed) { m_delayFactor = 1 / speed; }

float ActionManager::GetFrameDelay(float byDefault, float duration, int count) const {
    return duration != 0 ? duration / float(std::max(count, 1)) : byDefault * m_delayFactor;
}

NodePlayState& ActionManager::StartPlay(INode* node, const NodeStatus& status) {
    NodePlayState& play = node->needPlayState();
    constexpr float ownDuration = 0;
    play = {.status = &status,
            .delay = GetFrameDelay(status.delay, ownDuration, status.frameCount),
            .speedModifier = play.speedModifier,
            .delayFactor = m_delayFactor};
    if (Sprite* sprite = node->GetTextureBase()) ShowCurFrame(sprite, status, 0, 0);
    return play;
}

void ActionManager::updateParts(INode* node, float dt) {
    // The ends of parts are reported after the loop, since the handlers may change the list of parts, and
    // delete the node.
    const Ptr<INode> kept(node);
    const size_t first = m_ended.size();  // earlier entries belong to composites that contain this one
    const auto* parts = node->GetNodeList();
    constexpr bool notify = false;
    for (size_t i = 0; parts && i < parts->size(); ++i)
        if (INode* part = (*parts)[i]; !UpdateNodeFrame(part, dt, notify)) m_ended.emplace_back(part);
    for (size_t i = first; i < m_ended.size(); ++i) Ptr<INode>(m_ended[i])->PlayEndCallback();
    m_ended.erase(m_ended.begin() + long(first), m_ended.end());
}

// If the description says that the present frame stays longer, adds that time. Returns false if it doesn't
// say so.
static bool holdFrame(const NodeInfo& info, NodePlayState& play) {
    auto hold = std::ranges::find(info.holds, play.frame, &NodeInfo::Hold::frame);
    if (hold == info.holds.end()) return false;
    play.elapsed -= hold->seconds;
    return true;
}

// Moves on by some steps. At the ends, animations that play back and forth turn round and pause.
static void advance(NodePlayState& play, const NodeStatus& status, const NodeInfo* info, int steps) {
    const int cycle = play.mirrorCycle ? play.mirrorCycle : status.frameCount;
    const int frame = (play.frame + play.increment * steps) % cycle;
    play.frame = frame < 0 ? frame + cycle : frame;

    const bool isAtEnd = play.frame == 0 || play.frame == cycle - 1;
    if (!info || info->turnHold <= 0 || !isAtEnd) return;
    play.increment = play.frame == 0 ? 1 : -1;
    play.elapsed -= float(info->turnHold) / 1000;
}

// Counts `left` down. Returns true if it reaches 0 now. If it was 0 or less before, does nothing and returns
// false.
static bool runsOut(int& left, int ticks) {
    if (left <= 0) return false;
    left -= ticks;
    return left <= 0;
}

bool ActionManager::UpdateNodeFrame(INode* node, float dt, bool notify) {
    NodePlayState* play = node->GetPlayState();
    if (!play) return true;
    if (play->kind == NodePlayState::Composite) {
        updateParts(node, dt);
        return true;
    }

    const NodeStatus* status = play->status;
    if (!status || status->frameCount <= 0) return true;
    play->elapsed += dt;
    if (play->delayFactor != m_delayFactor) {
        play->delay *= m_delayFactor / play->delayFactor;
        play->delayFactor = m_delayFactor;
    }
    const bool takesNoTime = play->delay <= 0;
    if (takesNoTime ? play->ticksLeft <= 0 : play->elapsed < play->delay) return true;

    // How many frames are due. Without a delay, an animation that ends is over at once.
    const int ticks = takesNoTime ? play->ticksLeft : int(play->elapsed / play->delay);
    play->elapsed -= float(ticks) * play->delay;
    const NodeInfo* info = node->GetNodeInfo();
    advance(*play, *status, info, ticks);
    const bool isHeld = info && holdFrame(*info, *play);

    const bool isLastFrame = runsOut(play->lastFrameIn, ticks), hasEnded = runsOut(play->ticksLeft, ticks);
    if (hasEnded) {
        play->status = nullptr;
        play->frame = play->restFrame;
    }
    Sprite* sprite = node->GetTextureBase();
    if (sprite && (node->isVisible() || isHeld)) {
        ShowCurFrame(sprite, *status, play->frame, play->mirrorCycle);
        if (info) info->blend(*sprite);
    }
    if (!isLastFrame && !hasEnded) return true;

    const Ptr<INode> kept(node);  // the callbacks may remove the node
    if (isLastFrame) node->LastFrameCallback();
    if (!hasEnded) return true;
    if (notify) node->PlayEndCallback();
    if (info && info->hideAfterPlay && sprite) sprite->setOpacity(0);
    return notify;
}

namespace {
// Returns the file name of a status with a single picture.
std::string onlyPicture(const NodeStatus& status) {
    constexpr int numberOfSinglePictures = 999;
    return status.kind == NodeStatus::Flying ? status.pattern
                                             : formatText(status.pattern, numberOfSinglePictures);
}
}  // namespace

void ActionManager::preloadPictures(const NodeInfo& info) {
    for (const auto& [id, status] : info.statuses) {
        if (status.pattern.empty() || status.kind == NodeStatus::Flying ||
            std::exchange(status.expected, true))
            continue;
        if (!status.frameCount) TextureCache::preload(onlyPicture(status));
        for (int frame = 0; frame < status.frameCount; ++frame)
            TextureCache::preload(formatText(status.pattern, frame));
    }
}

void ActionManager::ShowCurFrame(Sprite* sprite, const NodeStatus& status, int frame, int mirrorCycle) {
    if (mirrorCycle > 0) {
        const bool mirrored = frame >= status.frameCount;
        if (mirrored) frame = mirrorCycle - frame;
        if (mirrored != (sprite->getScaleX() < 0)) sprite->setScaleX(-sprite->getScaleX());
    }
    if (frame < 0 || frame >= status.frameCount) return;
    if (status.frames.empty()) status.frames.resize(size_t(status.frameCount));
    Ptr<SpriteFrame>& slot = status.frames[size_t(frame)];
    if (!slot) {
        Texture* texture = TextureCache::load(formatText(status.pattern, frame));
        if (!texture) return;
        // Preloads the next picture again, since there may not have been memory for all.
        if (frame + 1 < status.frameCount) TextureCache::preload(formatText(status.pattern, frame + 1));
        const Size size{float(texture->getWidth()), float(texture->getHeight())};
        Point offset;
        Size content = size;
        if (size_t(frame) < status.offsets.size()) {
            const float scale = NodeManager::GetInstance()->inverseScale();
            const Point16 onMap = status.offsets[size_t(frame)];
            offset = {scale * float(onMap.x), scale * float(onMap.y)};
            // The height of `content` is counted from the node's position to the upper edge of the picture.
            content = {size.width + std::abs(offset.x), size.height * 0.5f + offset.y};
        }
        if (status.contentSize == Size()) status.contentSize = content;
        slot = SpriteFrame::create(texture, Rect({}, size), offset);
    }
    sprite->setFrame(slot);
    sprite->setOpacityModifyRGB(true);
}

Texture* ActionManager::GetTexture(const NodeStatus& status) {
    // A pattern that begins with '.' is only a file ending.
    const bool isNamed = !status.pattern.empty() && status.pattern[0] != '.';
    if (!status.texture && isNamed) status.texture = TextureCache::load(onlyPicture(status));
    return status.texture;
}

// --- Actions

FiniteAction* ActionManager::GetFlyAction(Node* node, const NodeStatus& fly, int x, int y, float& seconds,
                                          FiniteAction* arrival) {
    const Point from = node->getPosition(), to{float(x), float(y)};
    const float dx = std::trunc(to.x - from.x), dy = std::trunc(to.y - from.y);
    // Without a speed it arrives at once.
    seconds = fly.speed > 0 ? std::sqrt(dx * dx + dy * dy) / float(fly.speed) * m_delayFactor : 0;

    if (fly.jumpHeight <= 0) {
        node->setRotation(Facing::rotationTo(dx, dy));
        FiniteAction* flight = Sequence::create(MoveTo::create(seconds, to), arrival);
        if (fly.deltaAngle >= 0) return flight;
        return Together::create({flight, RotateBy::create(seconds, 360)});
    }
    // The arc depends on the direction: it is high for flights to the side, and flat for straight up and
    // down.
    constexpr float pi = std::numbers::pi_v<float>;
    float angle = std::atan2(dy, dx);
    if (angle < 0) angle += 2 * pi;
    const bool isUp = angle <= pi;
    // The flight's direction, as a part of the half turn from one side to the other.
    const float part = (isUp ? angle : angle - pi) / pi;
    const float jump = fly.jumpHeight, start = fly.startAngle, delta = fly.deltaAngle;
    const int height = std::abs(int(jump - 2 * jump * part));
    int turn = 0;
    if (delta > 0) {
        node->setRotation(float(int(isUp ? start - 2 * start * part : -start - (360 - 2 * start) * part)));
        turn = int(isUp ? delta - 2 * delta * part : -delta + 2 * delta * part);
    } else {
        turn = 360 * (fly.deltaAngle + 4);  // the missile spins: four turns, or three if `deltaAngle` is -1
    }
    constexpr int jumps = 1;
    return Together::create({Sequence::create(JumpTo::create(seconds, to, float(height), jumps), arrival),
                             RotateBy::create(seconds, float(turn))});
}

Action* ActionManager::GetForeverEffect(int type, float p0, float p1, float p2) {
    switch (type) {
        case GrowsForEver:
            return RepeatForever::create(
                Sequence::create(ScaleTo::create(p0, p1, p2), ScaleTo::create(0, 1)));
        case PulsesForEver: {
            auto* grow = ScaleBy::create(p0, p1, p2);
            return RepeatForever::create(Sequence::create(grow, grow->reverse()));
        }
        case TurnsForEver: return RepeatForever::create(RotateBy::create(p0, p1));
        default: return nullptr;
    }
}

FiniteAction* ActionManager::GetFadeOutAction(float seconds, const Callback<void()>& then) {
    if (!then) return FadeOut::create(seconds);
    return Sequence::create(FadeOut::create(seconds), Call::create(then));
}

// --- ActionNode

ActionNode::ActionNode() : m_sprite(Sprite::create()) { addChild(m_sprite); }

void ActionNode::Play(int id, float duration, bool loop) {
    const NodeStatus* status = m_info ? m_info->status(id) : nullptr;
    if (!status) return;
    ActionManager* manager = ActionManager::GetInstance();
    m_status = id;
    NodePlayState& play = manager->StartPlay(this, *status);
    play.ticksLeft = loop ? -1 : status->frameCount;
    play.restFrame = std::max(0, status->frameCount - 1);
    play.delay = manager->GetFrameDelay(status->delay, duration, status->frameCount);
    setContentSize(status->contentSize);
    m_info->blend(*m_sprite);
    if (m_info->hasBlend()) m_sprite->setOpacityModifyRGB(true);
    const float scale = NodeManager::GetInstance()->inverseScale();
    m_sprite->setPosition(scale * float(m_info->base.offsetX), scale * float(m_info->base.offsetY));
}

void ActionNode::PlayAndStop(int status, int frame, bool loop) {
    Play(status, 0, loop);
    if (NodePlayState* play = GetPlayState(); play && m_status == status) play->restFrame = frame;
}

bool ActionNode::NodeTouched(Point point) {
    const Point local = toParentTransform().inverse().apply(point);
    return m_sprite->boundingBox().contains(local);
}

}  // namespace QZ_SAME_NAME
