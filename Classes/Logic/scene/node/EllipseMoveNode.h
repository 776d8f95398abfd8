// Lights that circle a control on a screen, in front of it and behind it, and leave a trail.
#pragma once

#include <vector>

#include "engine/render/SpriteBatch.h"

class EllipseMoveNode : public engine::Ref {
public:
    // A mean value, and how far a random one may differ from it.
    struct Spread {
        float mean = 0, reach = 0;
        float pick() const;
    };
    struct Settings {
        int node = 0;                              // number of their picture's folder
        Spread period;                             // seconds for one round
        float newInterval = 0, trailInterval = 0;  // seconds between lights, and between growths of a trail
        Spread trailLife, trailRise, trailDrift;   // seconds, and units a second
        float rotationSpeed = 0;                   // degrees a second
        float height = 0;                          // of the ellipse, above and below its middle
        Spread scale;
        engine::Color4 color{0, 0, 0, 0}, colorReach{0, 0, 0, 0};
    };
    static EllipseMoveNode* create(const Settings& settings);
    ~EllipseMoveNode() override { Stop(); }

    // The first call sets the colour with which the first light begins, the next one that of the second, and
    // so on. Further lights begin with a random colour. Each time a light passes behind the control, it gets
    // a new random one.
    void AddColor(engine::Color3 color) { m_colors.push_back(color); }
    void PlayWhitTarget(engine::Node* target, int count, float scaleX, float scaleY);
    void Stop();
    int orbiterCount() const { return int(m_orbiters.size()); }

private:
    struct Orbiter {
        engine::Ptr<engine::SpriteBatch> front, back;
        engine::Ptr<engine::Sprite> sprite;
        float width = 0, period = 1, elapsed = 0;
        bool recolored = false;  // whether it has changed its colour in this round
    };
    struct Trail {
        engine::Ptr<engine::Sprite> sprite;
        engine::Point speed;
        float opacity, fading, shrinking;  // `fading` and `shrinking`: per second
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
