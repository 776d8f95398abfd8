#include "Classes/Logic/scene/node/EllipseMoveNode.h"

#include "Classes/Logic/scene/node/ByteOf.h"
#include "Classes/Logic/scene/node/NodeActions.h"
#include "Classes/Logic/scene/node/NodeReader.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {
constexpr float shortest = 0.05f;  // seconds for a round of a light, and for the life of its trail

// The ends of a light's path across a control, relative to it.
struct Ends {
    Point from, to;
};
// Picks the ends at random: below and above the control, or at its left and right. The ends are at least
// `inside` away from the control's corners, and `margin` outside of its edges.
Ends pickEnds(Size control, bool upwards, float inside, float margin) {
    const auto within = [inside](float length) {
        const int choice = int(length - 2 * inside);
        return choice > 0 ? inside + float(randomInt() % choice) : length / 2;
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
    const Color4 mean = m_settings.color, reach = m_settings.colorReach;
    const auto pick = [](uint8_t partOfMean, uint8_t partOfReach) {
        return byteOf(Spread{float(partOfMean), float(partOfReach)}.pick());
    };
    return {pick(mean.r, reach.r), pick(mean.g, reach.g), pick(mean.b, reach.b)};
}

// Adds a light whose ellipse crosses the control.
void EllipseMoveNode::CreateNode() {
    Node* target = m_target.get();
    Node* parent = target ? target->getParent() : nullptr;
    const int index = m_made++;
    if (!parent) return;
    Orbiter light;
    light.front = SpriteBatch::create(m_picture);
    light.back = SpriteBatch::create(m_picture);
    if (!light.front || !light.back) return;
    light.sprite = Sprite::create(light.front->getTexture());

    const float scale = m_settings.scale.pick(), margin = light.sprite->getContentSize().width * scale / 2;
    // Lights with an even `index` cross the control upwards or downwards, depending on their random ends. The
    // others cross it from left to right, except with `index` 3: from right to left.
    const bool upwards = index % 2 == 0, turned = index / 2 == 1;
    auto [from, to] = pickEnds(target->getContentSize(), upwards, m_settings.height, margin);
    if (turned && upwards) std::swap(from.y, to.y);
    if (turned && !upwards) std::swap(from.x, to.x);
    const Point way = to - from;
    constexpr float degreesPerRadian = 57.295776f;
    // Nodes turn clockwise, but this angle is counter-clockwise. So a path falls where its ends rise. This
    // can't be seen, since the ends are random.
    const float angle = way.x == 0 ? 90 : std::atan(way.y / way.x) * degreesPerRadian;
    for (SpriteBatch* batch : {light.front.get(), light.back.get()}) {
        batch->setPosition(target->getPosition() + from + way * 0.5f);
        batch->setRotation(angle);
        batch->setBlend(Blend::One, Blend::One);  // adds its colours to those behind it
        // Reverses a sideways path. An upright one curves to its other side instead.
        if (turned) batch->setScale(upwards ? 1 : -1, upwards ? -1 : 1);
        parent->addChild(batch, target->getZ() + (batch == light.front ? 1 : -1));
    }

    constexpr Spread opacity{.mean = 150, .reach = 100};
    light.width = way.length();
    light.period = std::max(m_settings.period.pick(), shortest);
    light.elapsed = random01() * light.period;
    light.sprite->setScale(scale * m_extraScale);
    light.sprite->setOpacity(byteOf(opacity.pick()));
    light.sprite->setColor(size_t(index) < m_colors.size() ? m_colors[size_t(index)] : pickColor());
    light.front->addChild(light.sprite);
    m_orbiters.push_back(std::move(light));
}

void EllipseMoveNode::_OnFrame(float dt) {
    PlayParticle(dt);
    if (m_made < m_count) {
        m_sinceNew += dt;
        if (m_sinceNew >= m_settings.newInterval) {
            m_sinceNew = 0;
            CreateNode();
        }
    }
    m_sinceTrail += dt;
    const bool leavesTrail = m_sinceTrail >= m_settings.trailInterval;
    if (leavesTrail) m_sinceTrail = 0;
    for (Orbiter& light : m_orbiters) move(light, dt, leavesTrail);
}

void EllipseMoveNode::move(Orbiter& light, float dt, bool leavesTrail) {
    light.elapsed = std::fmod(light.elapsed + dt, light.period);
    const float part = light.elapsed / light.period;  // the part of the round that is over
    const bool behind = part > 0.5f;
    if (behind && !light.recolored) light.sprite->setColor(pickColor());
    light.recolored = behind;
    SpriteBatch* batch = behind ? light.back : light.front;
    if (light.sprite->getParent() != batch) batch->addChild(light.sprite);
    light.sprite->setPosition(EllipseMove::at(part, light.width, m_settings.height));
    light.sprite->setRotation(light.sprite->getRotation() + dt * m_settings.rotationSpeed);
    constexpr int atOnce = 2;  // parts that are added to the trail at once
    for (int i = 0; leavesTrail && i < atOnce; ++i) CreatePartical(light, behind);
}

void EllipseMoveNode::CreatePartical(const Orbiter& light, bool behind) {
    constexpr float scaleAtStart = 0.9f;  // scale of a new part, compared with the light's
    constexpr float smallest = 0.1f;      // scale to which a part shrinks
    Trail trail;
    trail.sprite = Sprite::create(light.front->getTexture());
    trail.sprite->setRotation(light.sprite->getRotation());
    trail.sprite->setPosition(light.sprite->getPosition());
    trail.sprite->setScale(scaleAtStart * light.sprite->getScale());
    trail.sprite->setColor(light.sprite->getColor());
    trail.sprite->setOpacity(light.sprite->getOpacity());
    const float life = std::max(m_settings.trailLife.pick(), shortest), drift = m_settings.trailDrift.pick();
    trail.speed = {behind ? -drift : drift, m_settings.trailRise.pick()};
    trail.opacity = light.sprite->getOpacity();
    trail.fading = trail.opacity / life;
    trail.shrinking = (light.sprite->getScale() - smallest) / life;
    (behind ? light.back : light.front)->addChild(trail.sprite);
    m_trails.push_back(std::move(trail));
}

void EllipseMoveNode::PlayParticle(float dt) {
    std::erase_if(m_trails, [&](Trail& trail) {
        Sprite& sprite = *trail.sprite;
        trail.opacity -= dt * trail.fading;
        const float scale = sprite.getScale() - dt * trail.shrinking;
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
