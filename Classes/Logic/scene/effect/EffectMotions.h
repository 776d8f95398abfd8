// The steps of effect scripts that take time. EffectSteps.cpp makes them from the parameters in a script.
// Times are in seconds, opacity is up to 255.
#pragma once

#include "Classes/Logic/scene/effect/EffectPlayer2.h"

// An amount that is used up at an even rate. The parts add up to it exactly.
class Amount {
public:
    Amount() = default;
    Amount(float amount, float seconds) : m_left(amount), m_rate(seconds > 0 ? amount / seconds : 0) {}
    float spend(float dt);  // returns how much of the amount is due in this time
    bool spent() const { return m_left == 0; }

private:
    float m_left = 0, m_rate = 0;
};

// --- Steps that change values at an even rate

struct IE_Move : IEffect {
    Amount x, y;
    bool update(float dt, engine::Node& node) override;
};

// Changes the scale factors, also for steps that give the change as a size.
struct IE_Scale : IEffect {
    Amount x, y;
    bool update(float dt, engine::Node& node) override;
};

struct IE_Rotation : IEffect {
    Amount plain, x, y;  // `plain`: rotation in the plane; `x`, `y`: about these axes
    bool update(float dt, engine::Node& node) override;
};

struct IE_Fade : IEffect {
    Amount amount;
    float current = 0;
    bool update(float dt, engine::Node& node) override;
    // Changes the node and all below it, except what is below hit-point tips and their bars.
    static void setOpacity(engine::Node& node, float opacity);
};

// --- Steps that follow a curve. EffectTool.cpp lists the values of `curve`

struct IE_EasingQuart : IEffect {  // moves the node
    engine::Point start, way;
    float duration = 0, elapsed = 0;
    int curve = 0;
    bool update(float dt, engine::Node& node) override;
};

struct IE_Scale_Easing : IEffect {
    engine::Point base, change;
    float duration = 0, elapsed = 0;
    int curve = 0;
    bool update(float dt, engine::Node& node) override;
};

// --- Steps that repeat

// Repeats a cycle and a pause `count` times; 0: for ever.
struct Repeating : IEffect {
    float duration = 0, pause = 0;  // `duration`: of a cycle; `pause`: after each cycle
    int count = 0;
    bool update(float dt, engine::Node& node) final;

protected:
    // Called in each frame of a cycle. `t`: seconds since the cycle began.
    virtual void show(float t, engine::Node& node) = 0;
    // Called once in each pause.
    virtual void hold(engine::Node& node) { show(duration, node); }
    // Called after the last pause.
    virtual void end(engine::Node& node) { show(duration, node); }
    // Rises until the middle of a cycle, then falls.
    float wave(float t) const { return t < duration * 0.5f ? t : duration - t; }

private:
    float m_elapsed = 0;
    bool m_holds = false;  // whether `hold` was already called in this pause
};

struct IE_Scale_Repeat : Repeating {
    engine::Point base, rate;  // `rate`: change per second
    bool returns = false;      // goes back within the cycle

protected:
    void show(float t, engine::Node& node) override;
    void end(engine::Node& node) override;
};

struct IE_Fade_Repeat : Repeating {
    float base = 0, rate = 0;  // `rate`: change per second
    bool returns = false;      // goes back within the cycle
    // Changes the node and its direct children.
    static void SetOpacity(engine::Node& node, float opacity);

protected:
    void show(float t, engine::Node& node) override;
};

struct IE_Rotation_Repeat : Repeating {
    // Numbers in scripts; with other numbers, the node doesn't rotate.
    enum Axis { AboutY = 0, AboutX = 1, InPlane = 2 };
    int axis = AboutY;
    float base = 0, rate = 0;  // degrees, and degrees per second

protected:
    void show(float t, engine::Node& node) override;
};

struct IE_Move_Repeat : Repeating {
    engine::Point start, way;
    int curve = -1;  // below 0: the node moves at an even speed

protected:
    void show(float t, engine::Node& node) override;
    void hold(engine::Node& node) override { node.setPosition(start + way); }
    void end(engine::Node& node) override { hold(node); }
};

// Swings to one side, back, to the other side and back; weaker after every fourth swing.
struct IE_Shake : IEffect {
    engine::Point amplitude;
    float seconds = 0;     // seconds that one swing takes
    float damping = 0;     // factor for the amplitude after every four swings
    bool byTurns = false;  // whether the node changes its axis every four swings
    bool alongX = true, alongY = false;
    int most = 0;  // the last swing, from 1 to 4; other numbers: ends when the swings are too weak to be seen
    void swing();  // begins the next swing
    bool update(float dt, engine::Node& node) override;

private:
    int m_swings = 0;  // swings done in the present round of four
    Amount m_x, m_y;
};
