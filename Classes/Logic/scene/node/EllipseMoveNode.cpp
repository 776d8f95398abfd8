#include "Classes/Logic/scene/node/EllipseMoveNode.h"

#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeReader.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {
constexpr float smallest = 0.1f, shortestTrail = 0.05f, trailScale = 0.9f;
uint8_t byteOf(float value) { return uint8_t(std::clamp(value, 0.f, 255.f)); }

// The ends of a light's path across a control, relative to it.
struct Ends {
    Point from, to;
};
// Picks the ends at random: below and above the control, or at its left and right. `room` is how far they
// stay away from its corners, `margin` from its edges.
Ends pickEnds(Size control, bool upwards, float room, float margin) {
    const auto within = [room](float length) {
        const int choice = int(length - 2 * room);
        return choice > 0 ? room + float(randomInt() % choice) : length / 2;
    };
    Ends ends;
    if (upwards) {
        ends.from = {within(control.width), -margin};
        ends.to = {within(control.width), control.height + margin};
    } else {
        ends.from = {-margin, within(control.height)};
        ends.to = {control.width + margin, within(control.height)};
    }
    return ends;
}
}  // namespace

float EllipseMoveNode::Spread::pick() const { return mean + (2 * random01() - 1) * reach; }

EllipseMoveNode* EllipseMoveNode::create(const Settings& settings) {
    auto* node = autoreleased(new EllipseMoveNode);
    node->m_settings = settings;
    node->m_picture = GetFileName(formatText("animation/%d/1.png", settings.node));
    return node;
}

void EllipseMoveNode::PlayWhitTarget(Node* target, int count, float scaleX, float scaleY) {
    m_extraScale = std::min(scaleX, scaleY);
    m_count = count;
    m_target = target;
    m_made = 0;
    m_sinceNew = 0;
    CreateNode();
    Scheduler::schedule(bind(this, &EllipseMoveNode::_OnFrame));
}

void EllipseMoveNode::Stop() {
    Scheduler::unschedule(bind(this, &EllipseMoveNode::_OnFrame));
    for (Orbiter& orbiter : m_orbiters) {
        orbiter.front->remove();
        orbiter.back->remove();
    }
    m_orbiters.clear();
    m_trails.clear();
}

Color3 EllipseMoveNode::pickColor() const {
    const Settings& s = m_settings;
    auto part = [](uint8_t mean, uint8_t reach) { return byteOf(Spread{float(mean), float(reach)}.pick()); };
    return {part(s.color.r, s.colorReach.r), part(s.color.g, s.colorReach.g),
            part(s.color.b, s.colorReach.b)};
}

// Adds a light whose ellipse crosses the control.
void EllipseMoveNode::CreateNode() {
    Node* target = m_target.get();
    Node* parent = target ? target->getParent() : nullptr;
    int index = m_made++;
    if (!parent) return;
    Orbiter o;
    o.front = SpriteBatch::create(m_picture);
    o.back = SpriteBatch::create(m_picture);
    if (!o.front || !o.back) return;
    o.sprite = Sprite::create(o.front->getTexture());

    const Settings& s = m_settings;
    const float scale = s.scale.pick(), margin = o.sprite->getContentSize().width * scale / 2;
    // The first two lights go up and to the right, the next two down and to the left, and all others as the
    // first two.
    const bool upwards = index % 2 == 0, turned = index / 2 == 1;
    auto [from, to] = pickEnds(target->getContentSize(), upwards, s.height, margin);
    if (turned && upwards) std::swap(from.y, to.y);
    if (turned && !upwards) std::swap(from.x, to.x);
    Point way = to - from;
    float angle = way.x == 0 ? 90 : std::atan(way.y / way.x) * 57.295776f;
    for (SpriteBatch* batch : {o.front.get(), o.back.get()}) {
        batch->setPosition(target->getPosition() + from + way * 0.5f);
        batch->setRotation(angle);
        batch->setBlend(1, 1);
        if (turned) batch->setScale(upwards ? 1 : -1, upwards ? -1 : 1);
        parent->addChild(batch, target->getZ() + (batch == o.front ? 1 : -1));
    }

    o.width = way.length();
    o.period = std::max(s.period.pick(), shortestTrail);
    o.elapsed = random01() * o.period;
    o.sprite->setScale(scale * m_extraScale);
    o.sprite->setOpacity(byteOf(Spread{150, 100}.pick()));
    o.sprite->setColor(size_t(index) < m_colors.size() ? m_colors[size_t(index)] : pickColor());
    o.front->addChild(o.sprite);
    m_orbiters.push_back(std::move(o));
}

void EllipseMoveNode::_OnFrame(float dt) {
    PlayParticle(dt);
    if (m_made < m_count && (m_sinceNew += dt) >= m_settings.newInterval) {
        m_sinceNew = 0;
        CreateNode();
    }
    bool leavesTrail = (m_sinceTrail += dt) >= m_settings.trailInterval;
    if (leavesTrail) m_sinceTrail = 0;
    for (Orbiter& orbiter : m_orbiters) move(orbiter, dt, leavesTrail);
}

void EllipseMoveNode::move(Orbiter& o, float dt, bool leavesTrail) {
    o.elapsed = std::fmod(o.elapsed + dt, o.period);
    float t = o.elapsed / o.period;
    bool behind = t > 0.5f;
    if (behind && !o.recolored) o.sprite->setColor(pickColor());
    o.recolored = behind;
    SpriteBatch* batch = behind ? o.back : o.front;
    if (o.sprite->getParent() != batch) batch->addChild(o.sprite);
    o.sprite->setPosition(EllipseMove::at(t, o.width, m_settings.height));
    o.sprite->setRotation(o.sprite->getRotation() + dt * m_settings.rotationSpeed);
    for (int i = 0; leavesTrail && i < 2; ++i) CreatePartical(o, behind);
}

void EllipseMoveNode::CreatePartical(const Orbiter& o, bool behind) {
    Trail trail;
    trail.sprite = Sprite::create(o.front->getTexture());
    trail.sprite->setRotation(o.sprite->getRotation());
    trail.sprite->setPosition(o.sprite->getPosition());
    trail.sprite->setScale(trailScale * o.sprite->getScale());
    trail.sprite->setColor(o.sprite->getColor());
    trail.sprite->setOpacity(o.sprite->getOpacity());
    float life = std::max(m_settings.trailLife.pick(), shortestTrail), drift = m_settings.trailDrift.pick();
    trail.speed = {behind ? -drift : drift, m_settings.trailRise.pick()};
    trail.opacity = o.sprite->getOpacity();
    trail.fading = trail.opacity / life;
    trail.shrinking = (o.sprite->getScale() - smallest) / life;
    (behind ? o.back : o.front)->addChild(trail.sprite);
    m_trails.push_back(std::move(trail));
}

void EllipseMoveNode::PlayParticle(float dt) {
    std::erase_if(m_trails, [&](Trail& trail) {
        Sprite& sprite = *trail.sprite;
        trail.opacity -= dt * trail.fading;
        float scale = sprite.getScale() - dt * trail.shrinking;
        if (trail.opacity <= 0 || scale <= 0) {
            sprite.remove();
            return true;
        }
        sprite.setPosition(sprite.getPosition() + trail.speed * dt);
        sprite.setRotation(sprite.getRotation() + dt * m_settings.rotationSpeed);
        sprite.setOpacity(byteOf(trail.opacity));
        sprite.setScale(scale);
        return false;
    });
}
