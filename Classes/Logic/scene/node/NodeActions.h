// Ways that nodes take and the engine has no action for.
#pragma once

#include "engine/actions/Actions.h"

// Round a point, which is where the target is when it first starts.
class CircularAction : public engine::IntervalAction {
public:
    // From an angle in degrees; counter-clockwise or the other way.
    static CircularAction* create(float seconds, float radius, float startAngle, bool counterClockwise);
    void start(engine::Node* target) override;
    void update(float t) override;

private:
    CircularAction(float seconds, float radius, float startAngle, bool counterClockwise);
    float m_radius, m_startAngle;
    bool m_counterClockwise, m_centred = false;
    engine::Point m_centre;
};

// Once along a flat loop: over the upper arc to its right end and back over the lower one.
class EllipseMove : public engine::IntervalAction {
public:
    static EllipseMove* create(float seconds, float width, float height);
    void start(engine::Node* target) override;
    void update(float t) override;
    // Where that is, from the loop's middle. Also for those who move things without actions.
    static engine::Point at(float t, float width, float height);

private:
    EllipseMove(float seconds, float width, float height);
    float m_width, m_height;
    bool m_centred = false;
    engine::Point m_centre;
};

// Takes no time and does nothing: the end of lists that need one. It may stand in many at once.
class ExtraAction : public engine::FiniteAction {
public:
    static ExtraAction* create();
    void update(float) override {}
    ExtraAction* reverse() const override { return create(); }
    ExtraAction* copy() const override { return engine::autoreleased(new ExtraAction); }

private:
    ExtraAction() = default;
};

// An action that counts frames from 0 while it runs, and calls once when it has ended.
class CustomQZSequence : public engine::Sequence {
public:
    static CustomQZSequence* create(engine::FiniteAction* action, const engine::Callback<void()>& ended,
                                    int frames);
    void update(float t) override;
    int GetFrameId() const { return m_frame; }

private:
    CustomQZSequence(engine::FiniteAction* action, const engine::Callback<void()>& ended, int frames);
    engine::Callback<void()> m_ended;
    int m_frame = 0, m_frames;
};
