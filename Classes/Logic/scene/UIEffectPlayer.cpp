#include "Classes/Logic/scene/UIEffectPlayer.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/Glints.h"
#include "Classes/Logic/scene/node/CometNode.h"
#include "Classes/Logic/scene/node/EllipseMoveNode.h"
#include "Classes/Logic/scene/node/MixNode.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/actions/Actions.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

// Indices of an effect's values, by its type. The first value is always its node. For `PlayAt`, see also the
// top of UIEffect.xml.
namespace PlayAt {
enum : size_t { X = 1, Y, Size, Z, InTheMiddle, Until, Seconds, Fits };
}
// Values at `PlayAt::Fits`, for windows of another size than the one for which the effect was made. With
// `KeepsOffset`, only the effect's size is adapted.
constexpr float KeepsOffset = 0, FillsWindow = 2;
namespace RunAt {
enum : size_t { Lap = 1, Direction, Corner, StaysAtCorners, Stays = Corner };
}
namespace CrossAt {
enum : size_t { Z = 1, Stays };
}
namespace FlyAt {
enum : size_t { FromX = 1, FromY, ToX, ToY, Size };
}

// Returns the middle of `node` in the coordinates of `in`.
Point middleOf(const Node* node, const Node* in) {
    const Size size = node->getContentSize();
    const Point middle{size.width / 2, size.height / 2};
    return node == in ? middle : in->toLocal(node->toWorld(middle));
}

void enlarge(Node* node, float factor) {
    node->setScale(node->getScaleX() * factor, node->getScaleY() * factor);
}

// Settings of things that circle a control. In `orbitsOf`, a value such as `periodReach` is how far `period`
// varies.
struct Orbits {
    EllipseMoveNode::Settings settings;
    int count;
};
Orbits orbitsOf(const std::array<float, 25>& values) {
    const auto [node, period, periodReach, newInterval, trailInterval, life, lifeReach, rise, riseReach,
                drift, driftReach, rotationSpeed, height, scale, scaleReach, red, green, blue, alpha,
                redReach, greenReach, blueReach, alphaReach, count, unused] = values;
    return {{.node = int(node),
             .period = {period, periodReach},
             .newInterval = newInterval,
             .trailInterval = trailInterval,
             .trailLife = {life, lifeReach},
             .trailRise = {rise, riseReach},
             .trailDrift = {drift, driftReach},
             .rotationSpeed = rotationSpeed,
             .height = height,
             .scale = {scale, scaleReach},
             .color = {uint8_t(red), uint8_t(green), uint8_t(blue), uint8_t(alpha)},
             .colorReach = {uint8_t(redReach), uint8_t(greenReach), uint8_t(blueReach), uint8_t(alphaReach)}},
            int(count)};
}

}  // namespace

UIEffectPlayer* UIEffectPlayer::GetInstance() {
    static auto* player = new UIEffectPlayer(Tinyxml_loader::LoadDescription("xml/act/UIEffect.xml").get());
    return player;
}

UIEffectPlayer::UIEffectPlayer(const DataFile* effects) {
    // A row begins with these values: id, type, and width and height of the window.
    constexpr size_t head = 4;
    for (Row row : Row(effects)) {
        const std::vector<float> values = row.values(head + std::tuple_size_v<decltype(UIEffectData::p)>);
        if (values.size() < head) continue;
        UIEffectData& effect = m_effects[int(values[0])];
        effect = {.type = Type(int(values[1])), .width = values[2], .height = values[3]};
        std::copy(values.begin() + head, values.end(), effect.p.begin());
    }
}

const UIEffectPlayer::UIEffectData* UIEffectPlayer::find(int effect) const {
    auto found = m_effects.find(effect);
    return found == m_effects.end() ? nullptr : &found->second;
}

INode* UIEffectPlayer::nodeOf(int handle) const {
    auto running = m_running.find(handle);
    return running == m_running.end() ? nullptr : running->second.node.get();
}

// Returns the scale that fits an effect to the present window.
float UIEffectPlayer::scaleFor(const UIEffectData& effect) const {
    const Size window = Director::winSize();
    const float x = effect.width < 1 ? 1 : window.width / effect.width;
    const float y = effect.height < 1 ? 1 : window.height / effect.height;
    return effect.p[PlayAt::Fits] == FillsWindow ? std::max(x, y) : std::min(x, y);
}

// --- Playing

int UIEffectPlayer::PlayEffect(int id, Node* parent, const Ended& ended, const EffectOptions& around) {
    const UIEffectData* effect = parent ? find(id) : nullptr;
    if (!effect && parent && id > 0 && missing) missing(id);
    if (!effect) return -1;
    // Forgets effects whose screens were deleted.
    std::erase_if(m_running, [](const auto& entry) { return !entry.second.node && !entry.second.orbit; });

    const int handle = ++m_lastHandle;
    RunningData running{effect};
    if (effect->type == Orbits) {
        const float scale = scaleFor(*effect);
        const auto [settings, count] = orbitsOf(effect->p);
        EllipseMoveNode* orbit = EllipseMoveNode::create(settings);
        orbit->PlayWhitTarget(parent, count, scale, scale);
        running.orbit = orbit;
    } else {
        running.node = start(handle, *effect, parent, around);
        if (!running.node) return -1;
    }
    m_lastPlayed = handle;
    m_running[handle] = running;
    // With `ended`, the effect isn't stopped when its time is over: only `ended` is called.
    if (ended) {
        auto own = m_callbacks.find(handle);
        m_callbacks[handle] = {
            .ended = ended, .played = {}, .countdown = own == m_callbacks.end() ? -1 : own->second.countdown};
    }
    return handle;
}

INode* UIEffectPlayer::start(int handle, const UIEffectData& effect, Node* parent,
                             const EffectOptions& around) {
    const auto& p = effect.p;
    INode* node = nullptr;
    switch (effect.type) {
        case RunsInCircle:
        case RunsInRectangle:
        case RunsCornerToCorner: {
            node = runAround(effect, parent, around);
            const float stays = effect.type == RunsInRectangle      ? p[RunAt::Stays]
                                : effect.type == RunsCornerToCorner ? p[RunAt::StaysAtCorners]
                                                                    : 0;
            if (node && stays > 0) removeAfter(handle, node, stays);
            return node;
        }
        case Crosses:
        case Flies:
            node = effect.type == Flies ? fly(effect, parent, around) : sendAcross(effect, parent, around);
            if (node) node->SetMoveEndEvent(endOf(handle));
            return node;
        case PlaysOnce:
        case Plays:
        case PlaysByPlayer:
        case PlaysAlone:
        case PlaysOnceAlone:
        case Orbits: break;  // `PlayEffect` starts these itself
    }
    return play(handle, effect, parent, around);
}

INode* UIEffectPlayer::play(int handle, const UIEffectData& effect, Node* parent,
                            const EffectOptions& around) {
    enum { UntilItIsOver = 0, OverOrTimeUp = 2 };
    const auto& p = effect.p;
    INode* node = NodeManager::GetInstance()->GetNode(effect.node());
    if (!node) return nullptr;
    const float countdown = p[PlayAt::Seconds];
    const int until = int(p[PlayAt::Until]);
    float scale = around.onMap ? 1 : scaleFor(effect);
    enlarge(node, p[PlayAt::Size] * scale);
    if (p[PlayAt::Fits] == KeepsOffset) scale = 1;
    const Point offset = Point{p[PlayAt::X], p[PlayAt::Y]} * scale;
    if (around.anchor)
        node->setPosition(middleOf(around.anchor, parent) + offset);
    else
        node->setPosition(p[PlayAt::InTheMiddle] == 1 ? middleOf(parent, parent) + offset : offset);

    // Only with `UntilItIsOver` and `OverOrTimeUp` can the effect stop when its time is over.
    if (countdown > 0)
        m_callbacks[handle] = {.ended = {},
                               .played = {},
                               .countdown = countdown,
                               .stops = until == UntilItIsOver || until == OverOrTimeUp};
    if (until == OverOrTimeUp || (until == UntilItIsOver && countdown <= 0))
        node->SetPlayStopEvent(endOf(handle));
    if (countdown > 0 || effect.type == PlaysByPlayer) needFrames();

    parent->addChild(node, int(p[PlayAt::Z]));
    if (effect.type == PlaysAlone || effect.type == PlaysOnceAlone) node->PlayWithoutMap();
    const bool repeats = effect.type == Plays || effect.type == PlaysAlone;
    if (repeats)
        node->Play(around.status);
    else
        node->playOnce(around.status);
    if (effect.node() == Glints::Star) Glints::add(node, around.anchor ? around.anchor : parent, repeats);
    return node;
}

// Lets a trail run around the parent's outline.
INode* UIEffectPlayer::runAround(const UIEffectData& effect, Node* parent, const EffectOptions& around) {
    const auto& p = effect.p;
    const Ptr<INode> node(NodeManager::GetInstance()->GetNode(effect.node()));
    auto* trail = dynamic_cast<TrajectoryNode*>(node.get());
    auto* corners = dynamic_cast<TrajectoryNode2*>(node.get());
    if (effect.type == RunsCornerToCorner ? !corners : !trail) return nullptr;

    Node* holder = around.holder ? around.holder : parent;
    Size size = parent->getContentSize();
    if (around.holder) size = {size.width * parent->getScaleX(), size.height * parent->getScaleY()};
    m_trailHolder = holder;
    m_trailMiddle = middleOf(parent, holder);
    m_trailSize = size;
    holder->addChild(node);
    node->setPosition(m_trailMiddle);
    enlarge(node, scaleFor(effect));
    const float lap = p[RunAt::Lap];
    const bool direction = p[RunAt::Direction] == 1;
    if (effect.type == RunsInCircle) trail->PlayWidthRadius(lap, size.width / 2, direction);
    if (effect.type == RunsInRectangle) trail->PlayWidthRect(lap, size.width, size.height, direction);
    if (corners) corners->PlayWidthRect(lap, size.width, size.height, direction, int(p[RunAt::Corner]));
    return node;
}

// Moves the effect's node from the parent's position to the right, over the parent's whole width.
INode* UIEffectPlayer::sendAcross(const UIEffectData& effect, Node* parent, const EffectOptions& around) {
    INode* node = NodeManager::GetInstance()->GetNode(effect.node());
    if (!node) return nullptr;
    float width = parent->getContentSize().width;
    if (around.holder) {
        width *= parent->getScaleX();
        around.holder->addChild(node, int(effect.p[CrossAt::Z]));
        node->setPosition(parent->getPosition());
    } else {
        parent->addChild(node);
    }
    enlarge(node, scaleFor(effect));
    node->PlayWithoutMap();
    node->Play(0);
    node->MoveTo(UsualSpeed, node->getPositionX() + width, node->getPositionY());
    return node;
}

// Lets the effect's node fly from the middle of the holder to the middle of the anchor. Both have to be set.
INode* UIEffectPlayer::fly(const UIEffectData& effect, Node* parent, const EffectOptions& around) {
    const auto& p = effect.p;
    INode* node = NodeManager::GetInstance()->GetNode(effect.node());
    if (!node || !around.holder || !around.anchor) return nullptr;
    const float scale = scaleFor(effect);
    node->setPosition(middleOf(around.holder, parent) + Point{p[FlyAt::FromX], p[FlyAt::FromY]} * scale);
    parent->addChild(node);
    node->setScale(p[FlyAt::Size] * scale);
    node->PlayWithoutMap();
    node->Play(0);
    const Point to = middleOf(around.anchor, parent) + Point{p[FlyAt::ToX], p[FlyAt::ToY]} * scale;
    node->MoveTo(UsualSpeed, to.x, to.y);
    return node;
}

// --- The end

NodeEvent UIEffectPlayer::endOf(int handle) {
    return bind(this, [this, handle](INode* node) {
        const auto running = m_running.find(handle);
        const UIEffectData* effect = running == m_running.end() ? nullptr : running->second.effect;
        const float stays = effect && effect->type == Crosses ? effect->p[CrossAt::Stays] : 0;
        if (stays > 0)
            removeAfter(handle, node, stays);
        else
            OnActionEnd(handle, false);
        return true;
    });
}

void UIEffectPlayer::removeAfter(int handle, INode* node, float seconds) {
    node->run(Sequence::create(Delay::create(seconds),
                               Call::create(bind(this, [this, handle] { OnActionEnd(handle, Quietly); }))));
}

void UIEffectPlayer::OnActionEnd(int handle, bool quiet) {
    if (m_running.contains(handle)) finish(handle, quiet);
}

void UIEffectPlayer::finish(int handle, bool quiet) {
    auto ended = m_running.extract(handle);
    if (INode* node = ended.mapped().node) node->remove();
    ended.mapped().orbit = nullptr;
    m_rotations.erase(handle);
    m_exchanges.erase(handle);
    if (quiet)
        m_callbacks.erase(handle);
    else
        fire(handle);
}

void UIEffectPlayer::fire(int handle) {
    const auto callback = m_callbacks.extract(handle);
    if (callback.empty()) return;
    if (callback.mapped().ended)
        callback.mapped().ended(handle);
    else if (callback.mapped().played)
        callback.mapped().played();
}

void UIEffectPlayer::StopEffect(int handle, bool quiet) {
    if (!m_running.contains(handle)) return;
    if (m_flash) m_flash->remove();
    finish(handle, quiet);
}

// --- Changes

void UIEffectPlayer::ChageEffectStatus(int handle, int status, const std::function<void()>& played) {
    INode* node = nodeOf(handle);
    if (!node) return;
    const UIEffectData& effect = *m_running.at(handle).effect;
    node->SetPlayStopEvent(bind(this, [this, handle](INode*) {
        fire(handle);
        return true;
    }));
    const bool timed = effect.type == PlaysOnce || effect.type == PlaysByPlayer || effect.type == Plays ||
                       effect.type == PlaysAlone;
    if (played && timed && effect.p[PlayAt::Seconds] != 0) {
        m_callbacks[handle] = {.ended = {}, .played = played, .countdown = effect.p[PlayAt::Seconds]};
        needFrames();
    }
    node->Play(status);
}

void UIEffectPlayer::ChangeTexture(int handle, int part, int id, int status) {
    INode* node = nodeOf(handle);
    const Ptr<Node> old(node ? node->findChild(part) : nullptr);
    INode* fresh = old ? NodeManager::GetInstance()->GetNode(id) : nullptr;
    if (!fresh) return;
    fresh->setScale(old->getScaleX(), old->getScaleY());
    fresh->setPosition(old->getPosition());
    auto* whole = dynamic_cast<MixNode*>(node);
    auto* piece = dynamic_cast<INode*>(old.get());
    if (whole && piece) {
        whole->replacePart(piece, fresh);
    } else {
        old->remove();
        node->CustomAddNode(fresh, old->getZ(), part);
    }
    fresh->PlayWithoutMap();
    fresh->Play(status < 1 ? node->GetStatus() : status);
}

void UIEffectPlayer::AddTexture(int handle, Node* picture, float scale) {
    constexpr float above = 10;
    constexpr int z = 0, noTag = -1;
    INode* node = nodeOf(handle);
    if (!node || !picture) return;
    picture->setScale(scale);
    picture->setPosition(0, above);
    node->CustomAddNode(picture, z, noTag);
}

void UIEffectPlayer::AddTexture(int handle, const std::string& file, float scale) {
    if (nodeOf(handle)) AddTexture(handle, Sprite::create(file), scale);
}
