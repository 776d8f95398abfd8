#include "Classes/Logic/scene/node/NodeAnimator.h"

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
    float speedModifier = play.speedModifier;
    play = {};
    play.speedModifier = speedModifier;
    play.status = &status;
    play.delay = GetFrameDelay(status.delay, 0, 0);
    play.delayFactor = m_delayFactor;
    if (Sprite* sprite = node->GetTextureBase()) ShowCurFrame(sprite, status, 0, 0);
    return play;
}

void ActionManager::updateParts(INode* node, float dt) {
    // Ends are reported after the loop, since their handlers may change the list.
    Ptr<INode> hold(node);
    size_t first = m_ended.size();
    const auto* parts = node->GetNodeList();
    for (size_t i = 0; parts && i < parts->size(); ++i)
        if (INode* part = (*parts)[i]; !UpdateNodeFrame(part, dt, false)) m_ended.emplace_back(part);
    for (size_t i = first; i < m_ended.size(); ++i) Ptr<INode>(m_ended[i])->PlayEndCallback();
    m_ended.erase(m_ended.begin() + long(first), m_ended.end());
}

// Lets some frames stay longer. `info.holds` has pairs of a frame and its milliseconds, or, if negative,
// seconds.
static bool holdsFrame(const NodeInfo& info, NodePlayState& play) {
    for (size_t i = 0; i + 1 < info.holds.size(); i += 2) {
        if (info.holds[i] != play.frame) continue;
        const int16_t hold = info.holds[i + 1];
        play.elapsed -= hold < 0 ? float(-hold) : float(hold) / 1000;
        return true;
    }
    return false;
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
    if (play->delay <= 0 || play->elapsed < play->delay) return true;

    int ticks = int(play->elapsed / play->delay);
    play->elapsed -= float(ticks) * play->delay;
    const NodeInfo* info = node->GetNodeInfo();
    advance(*play, *status, info, ticks);
    const bool held = info && holdsFrame(*info, *play);

    bool lastFrame = play->lastFrameIn > 0 && (play->lastFrameIn -= ticks) <= 0;
    bool ended = play->ticksLeft > 0 && (play->ticksLeft -= ticks) <= 0;
    if (ended) {
        play->status = nullptr;
        play->frame = play->restFrame;
    }
    Sprite* sprite = node->GetTextureBase();
    if (sprite && (node->isVisible() || held)) {
        ShowCurFrame(sprite, *status, play->frame, play->mirrorCycle);
        if (info && info->blendSource > 0) sprite->setBlend(info->blendSource, info->blendDestination);
    }
    if (!lastFrame && !ended) return true;

    Ptr<INode> hold(node);
    if (lastFrame) node->LastFrameCallback();
    if (!ended) return true;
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
        bool mirrored = frame >= status.frameCount;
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
        Size size{float(texture->getWidth()), float(texture->getHeight())};
        Point offset;
        Size content = size;
        if (size_t(frame) < status.offsets.size()) {
            float scale = NodeManager::GetInstance()->inverseScale();
            Point16 o = status.offsets[size_t(frame)];
            offset = {scale * float(o.x), scale * float(o.y)};
            content = {size.width + std::abs(offset.x), size.height * 0.5f + offset.y};
        }
        if (status.contentSize == Size()) status.contentSize = content;
        slot = SpriteFrame::create(texture, Rect({}, size), offset);
    }
    sprite->setFrame(slot);
    sprite->setOpacityModifyRGB(true);
}

Texture* ActionManager::GetTexture(const NodeStatus& status) {
    if (!status.texture && !status.pattern.empty() && status.pattern[0] != '.')
        status.texture = TextureCache::load(onlyPicture(status));
    return status.texture;
}

// --- Actions

FiniteAction* ActionManager::GetFlyAction(Node* node, const NodeStatus& fly, int x, int y, float& seconds,
                                          FiniteAction* arrival) {
    Point from = node->getPosition(), to{float(x), float(y)};
    float dx = std::trunc(to.x - from.x), dy = std::trunc(to.y - from.y);
    // Without a speed it arrives at once.
    seconds = fly.speed > 0 ? std::sqrt(dx * dx + dy * dy) / float(fly.speed) * m_delayFactor : 0;

    if (fly.jumpHeight <= 0) {
        node->setRotation(Facing::rotationTo(dx, dy));
        FiniteAction* flight = Sequence::create(MoveTo::create(seconds, to), arrival);
        if (fly.deltaAngle >= 0) return flight;
        return Together::create({flight, RotateBy::create(seconds, 360)});
    }
    // The height of the arc depends on the direction: high for flights to the side, flat for straight up and
    // down.
    constexpr float pi = std::numbers::pi_v<float>;
    float angle = std::atan2(dy, dx);
    if (angle < 0) angle += 2 * pi;
    bool up = angle <= pi;
    float part = (up ? angle : angle - pi) / pi;
    float a = fly.startAngle, d = fly.deltaAngle, h = fly.jumpHeight;
    auto start = int(up ? a - 2 * a * part : -a - (360 - 2 * a) * part);
    auto spin = int(up ? d - 2 * d * part : -d + 2 * d * part);
    auto height = std::abs(int(h - 2 * h * part));
    if (d > 0)
        node->setRotation(float(start));
    else
        spin = 360 * (fly.deltaAngle + 4);  // four turns; a `deltaAngle` of -1 makes it three
    return Together::create({Sequence::create(JumpTo::create(seconds, to, float(height), 1), arrival),
                             RotateBy::create(seconds, float(spin))});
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
    if (m_info->blendSource > 0) {
        m_sprite->setBlend(m_info->blendSource, m_info->blendDestination);
        m_sprite->setOpacityModifyRGB(true);
    }
    float scale = NodeManager::GetInstance()->inverseScale();
    m_sprite->setPosition(scale * float(m_info->base.offsetX), scale * float(m_info->base.offsetY));
}

void ActionNode::PlayAndStop(int status, int frame, bool loop) {
    Play(status, 0, loop);
    if (NodePlayState* play = GetPlayState(); play && m_status == status) play->restFrame = frame;
}

bool ActionNode::NodeTouched(Point point) {
    Point local = toParentTransform().inverse().apply(point);
    return m_sprite->boundingBox().contains(local);
}

}  // namespace QZ_SAME_NAME
