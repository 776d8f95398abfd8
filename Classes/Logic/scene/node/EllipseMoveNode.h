// Lights that circle a control on a screen, in front of it and behind it, and leave a trail.
#pragma once

#include <string>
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
        float newInterval = 0, trailInterval = 0;  // seconds between new lights, and between parts of a trail
        Spread trailLife;                          // seconds until a part of the trail has faded
        Spread trailRise, trailDrift;  // speed of a part of the trail, up and to the side, in units a second
        float rotationSpeed = 0;       // degrees a second
        float height = 0;              // of the ellipse, above and below its middle
        Spread scale;
        engine::Color4 color{0, 0, 0, 0}, colorReach{0, 0, 0, 0};
    };
    static EllipseMoveNode* create(const Settings& settings);
    ~EllipseMoveNode() override { Stop(); }

    // The first call sets the colour with which the first light begins, the next one that of the second, and
    // so on. Further lights begin with a random colour. Each time a light passes behind the control, it gets
    // a new random one.
    void AddColor(engine::Color3 color) { m_colors.push_back(color); }
    // Lets `count` lights circle a control. They are scaled by the smaller one of the two factors.
    void PlayWhitTarget(engine::Node* target, int count, float scaleX, float scaleY);
    void Stop();  // removes the lights
    int orbiterCount() const { return int(m_orbiters.size()); }

private:
    // A light that circles the control.
    struct Orbiter {
        engine::Ptr<engine::SpriteBatch> front, back;  // `front`: in front of the control; `back`: behind it
        engine::Ptr<engine::Sprite> sprite;            // the light's picture, a child of `front` or `back`
        float width = 0;                               // width of the ellipse
        // `period`: seconds for a round; `elapsed`: seconds since this round began.
        float period = 1, elapsed = 0;
        bool recolored = false;  // whether it has changed its colour in this round
    };
    // A part of a light's trail.
    struct Trail {
        engine::Ptr<engine::Sprite> sprite;
        engine::Point speed;
        float opacity, fading, shrinking;  // `fading` and `shrinking`: per second
    };
    void _OnFrame(float dt);
    void CreateNode();                                       // adds a light
    void CreatePartical(const Orbiter& light, bool behind);  // adds a part to its trail
    void PlayParticle(float dt);                             // moves and fades the trails
    void move(Orbiter& light, float dt, bool leavesTrail);
    engine::Color3 pickColor() const;

    Settings m_settings;
    std::string m_picture;                 // file name
    std::vector<engine::Color3> m_colors;  // the colours that `AddColor` has added
    std::vector<Orbiter> m_orbiters;
    std::vector<Trail> m_trails;
    engine::Weak<engine::Node> m_target;     // the control
    int m_count = 0, m_made = 0;             // how many lights there will be, and how many were made
    float m_extraScale = 1;                  // the smaller one of the two factors of `PlayWhitTarget`
    float m_sinceNew = 0, m_sinceTrail = 0;  // seconds since the last light, and the last part of the trails
};
