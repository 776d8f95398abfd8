// The motions of interface effects: from point to point, around their middle, or from slot to slot.
#include <numbers>

#include "Classes/Logic/scene/Glints.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/actions/Actions.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

constexpr float pi = std::numbers::pi_v<float>;
constexpr int GroupSize = 100;  // number of tags in a group

// Returns a copy of the table's keys, since callbacks can change the table during a loop.
std::vector<int> keysOf(const auto& table) {
    std::vector<int> keys;
    for (const auto& [key, value] : table) keys.push_back(key);
    return keys;
}

// Parts that are lower on the screen are drawn over others.
void order(Node* child, float y) { child->getParent()->reorder(child, -int(std::floor(y))); }

// Returns the angle to the horizontal, from 0 to a right angle.
float steepness(float angle) {
    const float a = std::abs(angle);
    return a <= pi / 2 ? a : pi - a;
}

// Turns a part around the middle. Above and below the middle, the part is nearer to it by `radial` than at
// the sides.
void turn(Node& part, float by, float radial) {
    const Point at = part.getPosition();
    const float angle = std::atan2(at.y, at.x), turned = angle + by;
    const float radius = at.length() + radial * (steepness(angle) - steepness(turned)) / (pi / 2);
    part.setPosition(radius * std::cos(turned), radius * std::sin(turned));
    order(&part, radius * std::sin(turned));
}

// Returns the distance for this frame, at most `left`, and subtracts it from `left`.
float advance(float speed, float& left, float dt) {
    float way = speed * dt;
    if (std::abs(way) >= std::abs(left)) way = left;
    left -= way;
    return way;
}

// Returns the highest tag of each group among the parts.
std::map<int, int> lastOfGroups(const Node& node) {
    std::map<int, int> last;
    for (const Node* part : node.children())
        if (const int tag = part->getTag(); tag >= 0) {
            int& highest = last.try_emplace(tag / GroupSize, tag).first->second;
            highest = std::max(highest, tag);
        }
    return last;
}

}  // namespace

// --- From point to point

int UIEffectPlayer::MoveEffect(int id, Point from, Point to, Node* parent) {
    const UIEffectData* effect = parent ? find(id) : nullptr;
    INode* node = effect ? NodeManager::GetInstance()->GetNode(effect->node()) : nullptr;
    if (!node) return -1;
    parent->addChild(node);
    const int handle = ++m_lastHandle;
    m_running[handle] = {effect, node};
    node->SetMoveEndEvent(bind(this, [this](INode*) {
        OnMoveActionEnd();
        return true;
    }));
    node->PlayWithoutMap();
    node->Play(0);
    node->setPosition(from);
    node->MoveTo(UsualSpeed, to.x, to.y);
    return handle;
}

void UIEffectPlayer::OnMoveActionEnd() {
    constexpr float larger = 2.2f, fades = 0.15f;
    constexpr int addsColours = 1;  // the blend factor GL_ONE: adds the flash's colours to those behind it
    if (INode* node = nodeOf(m_lastPlayed)) node->setVisible(true);
    if (m_flash) m_flash->remove();
    if (!m_trailHolder) return;
    Sprite* flash = Sprite::create("animation/20175/0.png.pvr.ccz");
    const Size size = flash->getContentSize();
    if (size.width <= 0 || size.height <= 0) return;
    flash->setBlend(addsColours, addsColours);
    flash->setScale(larger * m_trailSize.width / size.width, larger * m_trailSize.height / size.height);
    flash->setPosition(m_trailMiddle);
    m_trailHolder->addChild(flash);
    flash->run(Sequence::create(FadeIn::create(fades), FadeOut::create(fades)));
    m_flash = flash;
}

bool UIEffectPlayer::RotateEffect(int handle, float degrees, float seconds, const Ended& ended,
                                  float radial) {
    if (!nodeOf(handle) || seconds <= 0 || m_rotations.contains(handle)) return false;
    m_rotations[handle] = {
        .speed = degrees / seconds / 180 * pi, .left = seconds, .radial = radial, .ended = ended};
    needFrames();
    return true;
}

bool UIEffectPlayer::ExchangeLocation(int handle, int steps, float seconds, const Ended& ended) {
    INode* node = nodeOf(handle);
    if (!node || !steps || seconds <= 0 || m_exchanges.contains(handle)) return false;
    const int direction = steps < 0 ? -1 : 1;
    ExchangeLocationInfo exchange{.ways = {},
                                  .secondsEach = seconds / float(std::abs(steps)),
                                  .steps = std::abs(steps),
                                  .direction = direction,
                                  .ended = ended};
    std::map<int, int> lasts = lastOfGroups(*node);
    for (const Node* child : node->children()) {
        const int tag = child->getTag();
        if (tag < 0) continue;
        const int group = tag / GroupSize, first = group * GroupSize, last = lasts[group];
        // A part at the end of its group moves to the group's other end.
        int to = tag + direction;
        if (to < first || to > last || !node->findChild(to)) to = direction < 0 ? last : first;
        const Node* place = node->findChild(to);
        if (!place) continue;
        const Point way = place->getPosition() - child->getPosition();
        exchange.ways[tag] = {.left = way, .speed = way * (1 / exchange.secondsEach)};
    }
    m_exchanges[handle] = exchange;
    needFrames();
    return true;
}

// --- Each frame, while there is something to do

void UIEffectPlayer::needFrames() { Scheduler::schedule(bind(this, &UIEffectPlayer::OnFrame)); }

void UIEffectPlayer::OnFrame(float dt) {
    int busy = 0;
    for (int handle : keysOf(m_running)) {
        INode* node = nodeOf(handle);
        if (!node || m_running.at(handle).effect->type != PlaysByPlayer) continue;
        QZ_SAME_NAME::ActionManager::GetInstance()->UpdateNodeFrame(node, dt);
        ++busy;
    }
    busy += countDown(dt);
    busy += OnFrame_Rotation(dt);
    busy += OnFrame_ExchangeLocation(dt);
    if (!busy) Scheduler::unschedule(bind(this, &UIEffectPlayer::OnFrame));
}

int UIEffectPlayer::countDown(float dt) {
    int busy = 0;
    for (int handle : keysOf(m_callbacks)) {
        auto callback = m_callbacks.find(handle);
        if (callback == m_callbacks.end() || callback->second.countdown < 0) continue;
        ++busy;
        float& left = callback->second.countdown;
        left = std::max(0.f, left - dt);
        const bool stops = callback->second.stops;
        // A star isn't removed while it shines, since it would vanish at its brightest.
        if (left > 0 || (stops && Glints::isShining(nodeOf(handle)))) continue;
        fire(handle);
        if (stops) StopEffect(handle, Quietly);
    }
    return busy;
}

int UIEffectPlayer::OnFrame_Rotation(float dt) {
    int busy = 0;
    for (int handle : keysOf(m_rotations)) {
        auto rotation = m_rotations.find(handle);
        if (rotation == m_rotations.end()) continue;
        ++busy;
        RotationInfo& info = rotation->second;
        INode* node = nodeOf(handle);
        const float step = std::min(dt, info.left);
        const std::vector<Node*> parts = node ? node->children() : std::vector<Node*>();
        for (Node* part : parts) turn(*part, info.speed * step, info.radial);
        info.left -= step;
        if (node && info.left > 0) continue;
        const Ended ended = info.ended;
        m_rotations.erase(handle);
        if (node && ended) ended(handle);
    }
    return busy;
}

int UIEffectPlayer::OnFrame_ExchangeLocation(float dt) {
    int busy = 0;
    for (int handle : keysOf(m_exchanges)) {
        auto found = m_exchanges.find(handle);
        if (found == m_exchanges.end()) continue;
        ++busy;
        bool arrived = true;
        INode* node = nodeOf(handle);
        for (auto& [tag, way] : found->second.ways) {
            Node* part = node ? node->findChild(tag) : nullptr;
            if (!part || way.left == Point()) continue;
            const Point at = part->getPosition() + Point{advance(way.speed.x, way.left.x, dt),
                                                         advance(way.speed.y, way.left.y, dt)};
            part->setPosition(at);
            order(part, at.y);
            arrived &= way.left == Point();
        }
        if (!arrived) continue;
        const ExchangeLocationInfo exchange = std::move(found->second);
        m_exchanges.erase(found);
        const int left = exchange.steps - 1;
        if (left > 0)
            ExchangeLocation(handle, left * exchange.direction, exchange.secondsEach * float(left),
                             exchange.ended);
        else if (node && exchange.ended)
            exchange.ended(handle);
    }
    return busy;
}
