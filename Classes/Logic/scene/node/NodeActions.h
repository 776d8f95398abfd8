// Actions that the engine doesn't have: moves along a circle or an ellipse, an empty action, and a sequence
// that counts frames.
#pragma once

#include "engine/actions/Actions.h"

// The base of actions that move a node in rounds. The middle is where the node was at the first start, also
// when the action is repeated.
class RoundAction : public engine::FiniteAction {
public:
    void start(engine::Node* target) override;

protected:
    using engine::FiniteAction::FiniteAction;
    engine::Point m_middle;

private:
    bool m_hasStarted = false;
};

// One round of a circle. `startAngle` is in degrees, counted from the right.
class CircularAction : public RoundAction {
public:
    static CircularAction* create(float seconds, float radius, float startAngle, bool counterClockwise);
    void update(float t) override;

private:
    CircularAction(float seconds, float radius, float startAngle, bool counterClockwise);
    float m_radius, m_startAngle;  // `m_startAngle` is in radians
    bool m_counterClockwise;
};

// One round of an ellipse: along the upper half to the right end, and back along the lower half. `height`: of
// one half of the ellipse.
class EllipseMove : public RoundAction {
public:
    static EllipseMove* create(float seconds, float width, float height);
    void update(float t) override;
    // Returns the position at `t`, from the middle of the ellipse, for callers that move nodes without
    // actions.
    static engine::Point at(float t, float width, float height);

private:
    EllipseMove(float seconds, float width, float height);
    float m_width, m_height;
};

// Does nothing and takes no time: the end of sequences that need one. The same object can be used in many
// sequences.
class ExtraAction : public engine::FiniteAction {
public:
    static ExtraAction* create();
    void update(float) override {}
    ExtraAction* reverse() const override { return create(); }
    ExtraAction* copy() const override { return engine::autoreleased(new ExtraAction); }

private:
    ExtraAction() = default;
};

// Runs an action. While it runs, counts from 0 to `frames`. Calls `ended` once at the end.
class CustomQZSequence : public engine::Sequence {
public:
    static CustomQZSequence* create(engine::FiniteAction* action, const engine::Callback<void()>& ended,
                                    int frames);
    void update(float t) override;
    int GetFrameId() const { return m_frame; }  // the number up to which it has counted

private:
    CustomQZSequence(engine::FiniteAction* action, const engine::Callback<void()>& ended, int frames);
    engine::Callback<void()> m_ended;
    int m_frame = 0, m_frames;
};
