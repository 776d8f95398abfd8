// Draws sparks, smoke or snow: many small pictures that fly, turn and fade as a particle file describes.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"

namespace engine {

class PropertyList;

// At first placed at the file's source position. Its particles move, turn and scale with the node.
class ParticleSystem : public Node, public BlendCarrier {
public:
    static ParticleSystem* create(const std::string& file);  // null when missing or broken
    // Begins anew with another file. Returns false if the file is missing or broken.
    bool init(const std::string& file);

    float getDuration() const { return m_duration; }  // seconds during which particles are made; -1: endless
    float getLife() const { return m_life.mean; }     // average seconds that a particle lives
    void setRemovedWhenFinished(bool removed) { m_removedWhenFinished = removed; }
    int particleCount() const { return int(m_particles.size()); }

    void setBlend(int source, int destination) override { m_blend = {source, destination}; }
    void update(float dt) override;
    using Node::draw;
    void draw(Renderer& renderer) override;

private:
    // A value that differs from particle to particle: by up to `variance` from `mean`.
    struct Spread {
        float mean = 0, variance = 0;
        float pick() const;
    };
    struct Tint {
        float red = 0, green = 0, blue = 0, alpha = 0;
    };
    struct SpreadTint {
        Spread red, green, blue, alpha;
        Tint pick() const;
    };
    struct Particle {
        float left;  // seconds until it vanishes
        Point place, speed;
        float outward, sideways;  // acceleration away from the source, and round it
        // For particles that circle around the source: their angle in radians, 0 to its left, and their
        // distance in pixels, each followed by its change per second.
        float angle, turning, radius, growing;
        float size, sizeChange, rotation, rotationChange;  // in pixels and degrees; changes are per second
        Tint tint, tintChange;
    };
    void read(const PropertyList& list);
    void emit();
    void move(Particle& particle, float dt) const;
    Color4 colorOf(const Tint& tint) const;

    // `m_due`: how many particles have to be made, with the fraction that is left for the next frame.
    float m_duration = -1, m_elapsed = 0, m_due = 0;
    size_t m_most = 0;  // particles at a time
    bool m_removedWhenFinished = false;
    bool m_circling = false;  // particles circle around the source; false: they fly away from it
    // Values for new particles, as in the file: in seconds, pixels and degrees.
    Spread m_life, m_angle, m_speed, m_outward, m_sideways, m_sourceX, m_sourceY;
    Spread m_startSize, m_finishSize, m_startRotation, m_finishRotation;
    Spread m_startRadius, m_finishRadius, m_turning;
    SpreadTint m_startTint, m_finishTint;
    Point m_gravity;
    Ptr<Texture> m_texture;
    Blend m_blend;
    std::vector<Particle> m_particles;
};

}  // namespace engine
