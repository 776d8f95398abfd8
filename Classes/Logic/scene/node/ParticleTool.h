// Shows bursts of small pictures, such as sparks, crumbs, splashes and trails, with the settings of a node's
// description.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "engine/base/Callback.h"
#include "engine/scene/Node.h"

class ParticleTool : public engine::Node {
public:
    using Ended = engine::Callback<void(ParticleTool*)>;
    // The settings aren't copied: they have to exist as long as the tool.
    static ParticleTool* create(const ParticleSettings& settings, const Ended& ended);

    // Makes `count` particles, some at a time, and calls `ended` when the last one has disappeared. If the
    // settings loop, `ended` is never called. `Play` can be called again, also after `SetSettings`.
    void Play(int count);
    void SetSettings(const ParticleSettings& settings) { m_settings = &settings; }
    // Makes no more particles. Those that fly continue to their end.
    void Stop() { m_sinceEmission = -99999; }  // new particles would only be due after more than a day

    // Lets new particles live longer by this time.
    void SetExtraLife(float seconds) { m_extraLife = seconds; }
    // New particles start at this node, and fly in the direction in which it is turned.
    void Follow(engine::Node* node) { m_followed = node; }
    int particleCount() const { return int(m_particles.size()); }

    void draw(engine::Renderer& renderer) override;

private:
    struct Particle {
        engine::Point place, speed;
        engine::Point pull;    // acceleration
        float firstLife = 0;   // seconds for which it flies in all
        float life = 0;        // seconds left to fly; 0: it bounces, below 0: it is gone
        float bounceLeft = 0;  // seconds left to bounce
        // The present bounce: seconds since it began, its duration, its height, and how high the particle is
        // now.
        float bounced = 0, bounceSeconds = 0, bounceHeight = 0, lift = 0;
        // Each value is followed by its change per second.
        float rotation = 0, turning = 0;  // in degrees
        float scale = 1, growing = 0;
        float alpha = 0, fading = 0;
        int targetAlpha = 0;  // the value to which `alpha` fades
        int frame = 0;        // index in the settings' `frames`
        // `untilFrame`: seconds until the next frame; `frameSeconds`: seconds per frame.
        float untilFrame = 0, frameSeconds = 0;
        uint8_t opacity = 0;  // `alpha` as it is drawn
        engine::Color3 tint;
    };
    void _OnFrame(float dt);
    void nextFrame(Particle& p) const;
    void start(Particle& p) const;
    // Parts of `start`. Their order matters, as they share random numbers.
    void startPlace(Particle& p) const;
    void startMotion(Particle& p) const;
    void startColour(Particle& p) const;
    void startAtFollowed(Particle& p) const;
    void update(Particle& p, float dt) const;
    void fade(Particle& p, float dt) const;
    void fly(Particle& p, float dt) const;
    void bounce(Particle& p, float dt) const;
    int frameCount() const { return std::max<int>(1, int(m_settings->frames.size())); }

    const ParticleSettings* m_settings = nullptr;  // part of the node's description
    Ended m_ended;
    engine::Weak<engine::Node> m_followed;
    std::vector<Particle> m_particles;
    int m_limit = 0, m_emitted = 0;              // how many particles to make, and how many were made
    float m_sinceEmission = 0, m_extraLife = 0;  // in seconds
};
