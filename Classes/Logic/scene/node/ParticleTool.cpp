#include "Classes/Logic/scene/node/ParticleTool.h"

#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/node/ByteOf.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "engine/base/Random.h"
#include "engine/particles/ParticleQuad.h"

using namespace engine;

namespace {

// How particles move. Descriptions use these numbers.
enum Motion {
    Falling = 0,
    ToOrigin = 1,  // arrives at the origin at the end of its life
    Slowing = 2,
    SlowingRound = 3,   // as `Slowing`, but in all directions
    FallingAtOnce = 4,  // as `Falling`, but the first particles start at once
    Straight = 5,
    Driven = 6,  // gravity pulls against its direction
    // These are added to the number of a curve of `EffectTool::Elastic`. In each frame, the curve changes a
    // particle's speed: with `EasedSpeed` for good, with `EasedWay` only for this frame.
    EasedSpeed = 100,
    EasedWay = 200,
};

// Whether the two speeds in the settings are a length and an angle, instead of those along x and y.
bool hasAngle(int motion) {
    return motion == SlowingRound || motion == Straight || motion == Driven || motion >= EasedSpeed;
}

constexpr float shortestLife = 0.001f;  // avoids a division by 0

// Return a random number: up to `range` above `least`, or up to `reach` above or below 0.
float spread(float least, float range) { return least + random01() * range; }
float eitherWay(float reach) { return (2 * random01() - 1) * reach; }

// Returns the rotation in degrees with which a picture that points up points in the direction of flight.
float rotationAlong(Point speed) {
    constexpr float degreesPerRadian = 57.297f;
    return 90 - std::atan2(speed.y, speed.x) * degreesPerRadian;
}

}  // namespace

ParticleTool* ParticleTool::create(const ParticleSettings& settings, const Ended& ended) {
    auto* tool = autoreleased(new ParticleTool);
    tool->m_settings = &settings;
    tool->m_ended = ended;
    return tool;
}

void ParticleTool::Play(int count) {
    m_limit = std::max(count, 0);
    m_emitted = 0;
    m_particles.clear();
    m_particles.reserve(size_t(m_limit));
    if (!m_settings->texture) m_settings->texture = TextureCache::load(m_settings->FileName);
    m_sinceEmission = m_settings->ParticalType == FallingAtOnce ? m_settings->IntervalTime : 0;
    schedule(bind(this, &ParticleTool::_OnFrame));
}

void ParticleTool::_OnFrame(float dt) {
    dt *= QZ_SAME_NAME::ActionManager::GetInstance()->GetSpeedUp();
    int toMake = 0;
    m_sinceEmission += dt;
    if (m_sinceEmission >= m_settings->IntervalTime) {
        m_sinceEmission = 0;
        toMake = m_settings->OneTimeNodeNum;
    }
    for (; toMake > 0 && m_emitted < m_limit; --toMake, ++m_emitted) {
        Particle& p = m_particles.emplace_back();
        if (m_settings->FrameInterval != -1) p.frame = randomInt() % frameCount();
        start(p);
    }
    int living = 0;
    for (Particle& p : m_particles) {
        if (p.life >= 0) {
            ++living;
            update(p, dt);
        } else if (m_settings->Loop == 1) {
            ++living;  // counts as living, since it will begin again
            if (toMake <= 0) continue;
            --toMake;
            nextFrame(p);
            start(p);
        }
    }
    if (m_emitted < m_limit || living > 0) return;
    unschedule(bind(this, &ParticleTool::_OnFrame));
    m_ended(this);
}

// --- Start of a particle

void ParticleTool::start(Particle& p) const {
    const ParticleSettings& s = *m_settings;
    startPlace(p);
    p.firstLife = p.life = std::max(spread(s.Life, s.LifeVar) + m_extraLife, shortestLife);
    startMotion(p);
    startColour(p);
    p.bounceLeft = s.HideTime;
    // A random part of the bounce's duration.
    p.bounceSeconds = s.BounceDuration * float(randomInt() % 10) / 10;
    p.bounceHeight = s.BounceHeight;
    p.lift = 0;
    p.frameSeconds = s.FrameInterval == -1 ? p.life / float(frameCount()) : s.FrameInterval;
    p.untilFrame = p.frameSeconds;
    p.scale = spread(s.Scale, s.ScaleVar);
    p.growing = spread(s.ScaleSpeed, s.ScaleSpeedVar);
    startAtFollowed(p);
    if (s.HasDir == 1)
        p.rotation = rotationAlong(p.speed);
    else if (p.turning > 0)
        p.rotation += p.turning;  // starts as if the particle had already turned for a second
}

void ParticleTool::startPlace(Particle& p) const {
    const ParticleSettings& s = *m_settings;
    const int reachX = std::max<int>(s.spreadX, 0);
    const int reachY = s.spreadY == ParticleSettings::AsX ? reachX : s.spreadY;
    p.place = {};
    // If the reach is 0, y takes a random number, and x doesn't. It has to stay so, since all later random
    // numbers depend on it.
    if (reachX > 0) p.place.x = eitherWay(float(reachX));
    p.place.y = eitherWay(float(reachY));
}

void ParticleTool::startMotion(Particle& p) const {
    const ParticleSettings& s = *m_settings;
    const int type = s.ParticalType;
    p.turning = type == ToOrigin ? 0 : spread(s.RotationSpeed, s.RotationSpeedVar);
    p.pull = {};
    p.speed = {spread(s.XSpeed, s.XSpeedVar), spread(s.YSpeed, s.YSpeedVar)};
    if (type == ToOrigin) {
        p.speed = p.place * (-1 / p.life);
    } else if (hasAngle(type)) {
        const float length = p.speed.x, angle = p.speed.y;
        const Point direction{std::cos(angle), std::sin(angle)};
        p.speed = direction * length;
        p.rotation = random01() * 360;
        if (type == Driven) p.pull = direction * -spread(s.Gravity, s.GravityVar);
        if (type >= EasedSpeed && s.spreadX >= 1) {
            // Here the spreads are times: the particle starts where it would be after this many milliseconds.
            p.place = p.speed * (spread(s.spreadX, s.spreadY) / 1000);
        }
    } else if (type != Slowing) {
        p.pull.y = -spread(s.Gravity, s.GravityVar);
    }
}

void ParticleTool::startColour(Particle& p) const {
    const ParticleSettings& s = *m_settings;
    if (s.AutoColor == 1) {
        auto part = [] { return uint8_t(randomInt() % 255); };
        p.tint = {part(), part(), part()};
    }
    if (s.CustomColor != -1)
        p.tint = {uint8_t(s.CustomColor >> 16), uint8_t(s.CustomColor >> 8), uint8_t(s.CustomColor)};
    p.alpha = s.StartAlpha;
    p.targetAlpha = s.EndAlpha;
    const int fades = std::max<int>(s.FadeNum, 1);
    p.fading = float(s.EndAlpha - s.StartAlpha) / (s.HideTime + p.life) * float(fades);
    p.opacity = 0;  // invisible until its first update
}

void ParticleTool::startAtFollowed(Particle& p) const {
    Node* head = m_followed.get();
    if (!head) return;
    auto carried = [&](Point point) { return toLocal(head->toWorld(point)); };
    Point origin = carried({});
    p.place = carried(p.place);
    p.speed = carried(p.speed) - origin;
    p.pull = carried({0, p.pull.y}) - origin;
}

void ParticleTool::nextFrame(Particle& p) const {
    p.untilFrame = p.frameSeconds;
    p.frame = (p.frame + 1) % frameCount();
}

// --- Movement of particles

void ParticleTool::update(Particle& p, float dt) const {
    if (p.untilFrame > 0) {
        p.untilFrame -= dt;
        if (p.untilFrame <= 0) nextFrame(p);
    }
    p.rotation += dt * p.turning;
    fade(p, dt);
    p.scale += dt * p.growing;
    if (p.life > 0)
        fly(p, dt);
    else
        bounce(p, dt);
}

void ParticleTool::fade(Particle& p, float dt) const {
    p.alpha += dt * p.fading;
    auto target = float(p.targetAlpha);
    bool reached = (p.fading > 0 && p.alpha >= target) || (p.fading < 0 && p.alpha <= target);
    p.opacity = byteOf(reached ? target : p.alpha);
    if (!reached || !m_settings->FadeNum) return;
    // Fades back and forth.
    p.fading = -p.fading;
    p.alpha = target;
    p.targetAlpha = p.targetAlpha == m_settings->EndAlpha ? m_settings->StartAlpha : m_settings->EndAlpha;
}

void ParticleTool::fly(Particle& p, float dt) const {
    int type = m_settings->ParticalType;
    if (type >= EasedWay) {
        // Follows the curve backwards, from its end to its beginning.
        p.place = p.place + p.speed * (dt * EffectTool::Elastic(type - EasedWay, p.firstLife, p.life));
    } else {
        p.place = p.place + p.speed * dt;
        if (type >= EasedSpeed)
            p.speed =
                p.speed * EffectTool::Elastic(type - EasedSpeed, p.firstLife, p.firstLife - p.life + dt);
        else if (type == Slowing || type == SlowingRound)
            p.speed = p.speed * (p.life / p.firstLife);
        else
            p.speed = p.speed + p.pull * dt;
    }
    p.life -= dt;
    if (p.life >= 0 || p.bounceLeft <= 0) return;
    // The particle begins to bounce, and moves on to the same side.
    p.life = p.bounced = p.lift = 0;
    const float speed = p.bounceSeconds > 0 ? m_settings->BounceX * random01() / p.bounceSeconds : 0;
    p.speed.x = p.speed.x < 0 ? -speed : speed;
}

void ParticleTool::bounce(Particle& p, float dt) const {
    p.bounceLeft -= dt;
    if (p.bounceLeft <= 0) {
        p.life = -1;
        return;
    }
    p.bounced += dt;
    p.place.y -= p.lift;  // back to the ground, for a moment
    const float t = p.bounceSeconds > 0 ? p.bounced / p.bounceSeconds : 1;
    if (t >= 1) {  // the next bounce is lower and shorter
        p.lift = p.bounced = 0;
        p.bounceHeight *= m_settings->BounceD;
        p.bounceSeconds *= m_settings->BounceD;
        p.speed.x *= m_settings->BounceD;
    } else {
        p.lift = 4 * p.bounceHeight * (1 - t) * t;  // the height is largest in the middle of the bounce
        p.place = p.place + Point{dt * p.speed.x, p.lift};
    }
}

void ParticleTool::draw(Renderer& renderer) {
    const ParticleSettings& s = *m_settings;
    Texture* texture = s.texture;
    if (!texture || m_particles.empty()) return;
    const Size whole{float(texture->getWidth()), float(texture->getHeight())};
    const bool hasBlend = s.BlendSrc > 0;
    const Blend blend = hasBlend ? Blend{s.BlendSrc, s.BlendDest} : texture->defaultBlend();
    const bool premultiplied = hasBlend || texture->isPremultiplied();
    for (const Particle& p : m_particles) {
        if (p.life < 0 || p.opacity == 0) continue;
        const Rect frame = s.frames.empty() ? Rect({}, whole) : s.frames[size_t(p.frame)];
        Vertex* v = renderer.quads(texture, blend, Shader::Normal, 1);
        if (!v) return;
        const auto part = [&](uint8_t color) {
            return premultiplied ? uint8_t(color * p.opacity / 255) : color;
        };
        const ParticleQuad quad{.middle = p.place,
                                .size = frame.size * p.scale,
                                .degrees = p.rotation,
                                .part = {frame.minX() / whole.width, frame.minY() / whole.height,
                                         frame.size.width / whole.width, frame.size.height / whole.height},
                                .color = {part(p.tint.r), part(p.tint.g), part(p.tint.b), p.opacity}};
        quad.write(v, drawTransform());
    }
}
