// Glowing things that circle a control on a screen, before it and behind it, and leave a trail.
#pragma once

#include <vector>

#include "engine/render/SpriteBatch.h"

class EllipseMoveNode : public engine::Ref {
public:
    // A value and how far it may differ, either way.
    struct Spread {
        float mean = 0, reach = 0;
        float pick() const;
    };
    struct Settings {
        int node = 0;   // whose first picture they are
        Spread period;  // seconds of a round
        float newInterval = 0, trailInterval = 0;
        Spread trailLife, trailRise, trailDrift;  // seconds, and units a second
        float rotationSpeed = 0;                  // degrees a second
        float height = 0;                         // of a round, above and below its middle
        Spread scale;
        engine::Color4 color{0, 0, 0, 0}, colorReach{0, 0, 0, 0};
        int mode = 2;   // 0: all go upwards, 1: sideways, 2: in turn
        int order = 1;  // how far before and behind the control they are drawn
    };
    static EllipseMoveNode* create(const Settings& settings);
    ~EllipseMoveNode() override { Stop(); }

    // One for each of the first ones; the others' colours are picked.
    void AddColor(engine::Color3 color) { m_colors.push_back(color); }
    void PlayWhitTarget(engine::Node* target, int count, float scaleX, float scaleY);
    void Stop();
    int orbiterCount() const { return int(m_orbiters.size()); }

private:
    struct Orbiter {
        engine::Ptr<engine::SpriteBatch> front, back;
        engine::Ptr<engine::Sprite> sprite;
        float width = 0, period = 1, elapsed = 0;
        bool recolored = false;  // in this round
    };
    struct Trail {
        engine::Ptr<engine::Sprite> sprite;
        engine::Point speed;
        float opacity, fading, shrinking;  // a second
    };
    void _OnFrame(float dt);
    void CreateNode();
    void CreatePartical(const Orbiter& orbiter, bool behind);
    void PlayParticle(float dt);
    void move(Orbiter& orbiter, float dt, bool leavesTrail);
    engine::Color3 pickColor() const;

    Settings m_settings;
    std::string m_picture;
    std::vector<engine::Color3> m_colors;
    std::vector<Orbiter> m_orbiters;
    std::vector<Trail> m_trails;
    engine::Weak<engine::Node> m_target;
    int m_count = 0, m_made = 0;
    float m_extraScale = 1, m_sinceNew = 0, m_sinceTrail = 0;
};
