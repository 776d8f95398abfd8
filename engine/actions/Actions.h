// The ready-made actions, made by `create` and started by `Node::run`. `reverse()` returns null for `Frames`,
// and for actions that lead from the node's present state to a given one, such as `MoveTo`. Actions that run
// others are implemented in Lists.cpp.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/actions/Action.h"
#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/base/Geometry.h"

namespace engine {

class ColorCarrier;
class ProgressTimer;

// --- Lists

// Runs actions one after the other; time left over passes to the next.
class Sequence : public FiniteAction {
public:
    static Sequence* create(const std::vector<FiniteAction*>& actions);
    static Sequence* create(FiniteAction* first, FiniteAction* second);
    float getDuration() const override { return m_parts[0]->getDuration() + m_parts[1]->getDuration(); }
    void start(Node* target) override;
    void update(float t) override;
    void stop() override;
    Sequence* reverse() const override;
    Sequence* copy() const override;

protected:
    Sequence(FiniteAction* first, FiniteAction* second) : m_parts{first, second} {}

private:
    void advance(int part, float t);
    // The two parts of the sequence. Of three or more actions, the second part is a sequence of all but the
    // first.
    Ptr<FiniteAction> m_parts[2];
    int m_running = -1;   // index of the part that started last; -1: none
    float m_reached = 0;  // the progress of that part, from 0 to 1; -1: the part has only started
};

// Runs actions at the same time; lasts as long as the longest.
class Together : public FiniteAction {
public:
    static Together* create(const std::vector<FiniteAction*>& actions);
    float getDuration() const override;
    void start(Node* target) override;
    void update(float t) override;
    void stop() override;
    Together* reverse() const override;
    Together* copy() const override;

private:
    struct Part {
        Ptr<FiniteAction> action;
        bool done = false;
    };
    std::vector<Part> m_parts;
};

class Repeat : public FiniteAction {
public:
    static Repeat* create(FiniteAction* inner, int times);
    float getDuration() const override { return m_inner->getDuration() * float(m_times); }
    void start(Node* target) override;
    void update(float t) override;
    void stop() override;
    Repeat* reverse() const override;
    Repeat* copy() const override;

private:
    Repeat(FiniteAction* inner, int times) : m_inner(inner), m_times(times) {}
    Ptr<FiniteAction> m_inner;
    int m_times;
    int m_ended = 0;  // how many times `m_inner` has ended
};

class RepeatForever : public Action {
public:
    static RepeatForever* create(FiniteAction* inner);
    void start(Node* target) override;
    void step(float dt) override;
    bool isDone() const override { return false; }
    void stop() override;
    RepeatForever* reverse() const override;
    RepeatForever* copy() const override;

private:
    explicit RepeatForever(FiniteAction* inner) : m_inner(inner) {}
    Ptr<FiniteAction> m_inner;
};

// --- Time and calls

class Delay : public FiniteAction {
public:
    static Delay* create(float seconds);
    void update(float) override {}
    Delay* reverse() const override { return copy(); }
    Delay* copy() const override { return create(getDuration()); }

private:
    using FiniteAction::FiniteAction;
};

// Calls a function once. Does nothing if the callback's target has been deleted.
class Call : public FiniteAction {
public:
    static Call* create(const Callback<void()>& callback);
    static Call* create(const Callback<void(Node*)>& callback);
    void update(float) override;
    Call* reverse() const override { return copy(); }
    Call* copy() const override;

private:
    Callback<void()> m_plain;
    Callback<void(Node*)> m_withNode;
};

// Runs another action, but at a speed that changes along a curve.
class Ease : public FiniteAction {
public:
    using Curve = float (*)(float);  // from the part of the time, 0 to 1, to the progress
    // `back` is the curve of the reversed action.
    static Ease* create(FiniteAction* inner, Curve curve, Curve back);
    float getDuration() const override { return m_inner->getDuration(); }
    void start(Node* target) override;
    void update(float t) override { m_inner->update(t >= 1 ? 1 : m_curve(t)); }
    void stop() override;
    Ease* reverse() const override;
    Ease* copy() const override;

private:
    Ease(FiniteAction* inner, Curve curve, Curve back) : m_inner(inner), m_curve(curve), m_back(back) {}
    Ptr<FiniteAction> m_inner;
    Curve m_curve, m_back;
};

struct SineIn {  // begins slowly
    static Ease* create(FiniteAction* inner);
};
struct SineOut {  // ends slowly
    static Ease* create(FiniteAction* inner);
};
struct SineInOut {
    static Ease* create(FiniteAction* inner);
};

// --- Position

// Moves the node by an offset. The offsets of several such actions add up.
class MoveBy : public FiniteAction {
public:
    static MoveBy* create(float seconds, Point offset);
    void start(Node* target) override;
    void update(float t) override;
    MoveBy* reverse() const override { return create(getDuration(), m_offset * -1); }
    MoveBy* copy() const override { return create(getDuration(), m_offset); }

private:
    MoveBy(float seconds, Point offset) : FiniteAction(seconds), m_offset(offset) {}
    Point m_offset;
    Point m_moved;  // the part of the offset that the node has moved already
};

// Moves the node from its present position to a point, where it ends exactly.
class MoveTo : public FiniteAction {
public:
    static MoveTo* create(float seconds, Point end);
    void start(Node* target) override;
    void update(float t) override;
    MoveTo* copy() const override { return create(getDuration(), m_end); }

protected:
    MoveTo(float seconds, Point end) : FiniteAction(seconds), m_end(end) {}
    virtual Point at(float t) const { return m_begin + (m_end - m_begin) * t; }
    Point m_begin, m_end;
};

// Moves the node to a point in `jumps` equal arcs, each `height` high.
class JumpTo : public MoveTo {
public:
    static JumpTo* create(float seconds, Point end, float height, int jumps);
    JumpTo* copy() const override { return create(getDuration(), m_end, m_height, m_jumps); }

private:
    JumpTo(float seconds, Point end, float height, int jumps)
        : MoveTo(seconds, end), m_height(height), m_jumps(jumps) {}
    Point at(float t) const override;
    float m_height;
    int m_jumps;
};

// Moves the node to a point along a curve that two control points bend.
class BezierTo : public MoveTo {
public:
    static BezierTo* create(float seconds, Point control1, Point control2, Point end);
    BezierTo* copy() const override { return create(getDuration(), m_control1, m_control2, m_end); }

private:
    BezierTo(float seconds, Point control1, Point control2, Point end)
        : MoveTo(seconds, end), m_control1(control1), m_control2(control2) {}
    Point at(float t) const override;
    Point m_control1, m_control2;
};

// --- Scale and rotation

class ScaleTo : public FiniteAction {
public:
    static ScaleTo* create(float seconds, float scale) { return create(seconds, scale, scale); }
    static ScaleTo* create(float seconds, float x, float y);
    void start(Node* target) override;
    void update(float t) override;
    ScaleTo* copy() const override { return create(getDuration(), m_end.x, m_end.y); }

protected:
    ScaleTo(float seconds, Point end) : FiniteAction(seconds), m_end(end) {}
    Point m_begin, m_end;
};

// Multiplies the scale that the node has at the start.
class ScaleBy : public ScaleTo {
public:
    static ScaleBy* create(float seconds, float factor) { return create(seconds, factor, factor); }
    static ScaleBy* create(float seconds, float x, float y);
    void start(Node* target) override;
    ScaleBy* reverse() const override { return create(getDuration(), 1 / m_factor.x, 1 / m_factor.y); }
    ScaleBy* copy() const override { return create(getDuration(), m_factor.x, m_factor.y); }

private:
    ScaleBy(float seconds, Point factor) : ScaleTo(seconds, factor), m_factor(factor) {}
    Point m_factor;
};

// Turns the node from its present angle to the given one, even if the other direction would be shorter.
class RotateTo : public FiniteAction {
public:
    static RotateTo* create(float seconds, float degrees) { return create(seconds, degrees, degrees); }
    static RotateTo* create(float seconds, float x, float y);
    void start(Node* target) override;
    void update(float t) override;
    RotateTo* copy() const override { return create(getDuration(), m_end.x, m_end.y); }

protected:
    RotateTo(float seconds, Point end) : FiniteAction(seconds), m_end(end) {}
    Point m_begin, m_end;
};

class RotateBy : public RotateTo {
public:
    static RotateBy* create(float seconds, float degrees);
    void start(Node* target) override;
    RotateBy* reverse() const override { return create(getDuration(), -m_degrees); }
    RotateBy* copy() const override { return create(getDuration(), m_degrees); }

private:
    RotateBy(float seconds, float degrees) : RotateTo(seconds, {}), m_degrees(degrees) {}
    float m_degrees;
};

// Turns the node over like a card: at 0 degrees it is seen as a whole, at 90 only its edge. For a card with
// two sides, turn the front from 0 to 90, and then the back from 270 to 360.
class TurnFlip : public FiniteAction {
public:
    static TurnFlip* create(float seconds, float fromDegrees, float toDegrees);
    void update(float t) override;
    TurnFlip* reverse() const override { return create(getDuration(), m_to, m_from); }
    TurnFlip* copy() const override { return create(getDuration(), m_from, m_to); }

private:
    TurnFlip(float seconds, float from, float to) : FiniteAction(seconds), m_from(from), m_to(to) {}
    float m_from, m_to;
};

// --- Colour: nodes that have none stay unchanged

// Fades from the present opacity to the given one.
class FadeTo : public FiniteAction {
public:
    static FadeTo* create(float seconds, uint8_t opacity);
    void start(Node* target) override;
    void update(float t) override;
    FadeTo* copy() const override { return create(getDuration(), m_end); }

protected:
    FadeTo(float seconds, uint8_t end) : FiniteAction(seconds), m_end(end) {}
    ColorCarrier* m_carrier = nullptr;
    int m_begin = 0;
    uint8_t m_end;
};

// `FadeIn` fades from 0 to 255, `FadeOut` from 255 to 0, whatever the present opacity.
class FadeIn : public FadeTo {
public:
    static FadeIn* create(float seconds);
    void start(Node* target) override;
    FadeTo* reverse() const override;
    FadeIn* copy() const override { return create(getDuration()); }

protected:
    explicit FadeIn(float seconds) : FadeTo(seconds, 255) {}
};

class FadeOut : public FadeTo {
public:
    static FadeOut* create(float seconds);
    void start(Node* target) override;
    FadeTo* reverse() const override;
    FadeOut* copy() const override { return create(getDuration()); }

protected:
    explicit FadeOut(float seconds) : FadeTo(seconds, 0) {}
};

class TintTo : public FiniteAction {
public:
    static TintTo* create(float seconds, Color3 color);
    void start(Node* target) override;
    void update(float t) override;
    TintTo* copy() const override;

protected:
    // Red, green and blue. `TintBy` may lead beyond 0 and 255.
    using Channels = std::array<int, 3>;
    TintTo(float seconds, Channels end) : FiniteAction(seconds), m_end(end) {}
    ColorCarrier* m_carrier = nullptr;
    Channels m_begin{}, m_end;
};

// Adds these values, which may be negative, to the colour that the node has at the start.
class TintBy : public TintTo {
public:
    static TintBy* create(float seconds, int r, int g, int b);
    void start(Node* target) override;
    TintBy* reverse() const override {
        return create(getDuration(), -m_change[0], -m_change[1], -m_change[2]);
    }
    TintBy* copy() const override { return create(getDuration(), m_change[0], m_change[1], m_change[2]); }

private:
    TintBy(float seconds, Channels change) : TintTo(seconds, change), m_change(change) {}
    Channels m_change;
};

// --- Pictures

// Changes the percentage of a `ProgressTimer`.
class PercentTo : public FiniteAction {
public:
    static PercentTo* create(float seconds, float percent);
    void start(Node* target) override;
    void update(float t) override;
    PercentTo* copy() const override { return create(getDuration(), m_end); }

protected:
    PercentTo(float seconds, float end) : FiniteAction(seconds), m_end(end) {}
    ProgressTimer* m_timer = nullptr;
    float m_begin = 0, m_end;
};

class PercentFromTo : public PercentTo {
public:
    static PercentFromTo* create(float seconds, float from, float to);
    void start(Node* target) override;
    PercentFromTo* reverse() const override { return create(getDuration(), m_end, m_from); }
    PercentFromTo* copy() const override { return create(getDuration(), m_from, m_end); }

private:
    PercentFromTo(float seconds, float from, float to) : PercentTo(seconds, to), m_from(from) {}
    float m_from;
};

// Shows several pictures on a sprite in turn, each for `secondsEach`.
class Frames : public FiniteAction {
public:
    static Frames* create(const std::vector<std::string>& files, float secondsEach);
    void start(Node* target) override;
    void update(float t) override;
    Frames* copy() const override { return create(m_files, getDuration() / float(m_files.size())); }

private:
    using FiniteAction::FiniteAction;
    std::vector<std::string> m_files;
    int m_shown = -1;  // index of the file that is shown; -1: none yet
};

}  // namespace engine
