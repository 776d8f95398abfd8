// Changes that take time: moving, scaling, fading, one after the other or together.
#pragma once

#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/base/Geometry.h"

namespace engine {

class Node;

class Action : public Ref {
public:
    virtual void start(Node* target) { m_target = target; }
    virtual void step(float dt) = 0;
    virtual bool isDone() const = 0;
    // Leaves the node as it is.
    virtual void stop() { m_target = nullptr; }
    // Null for kinds that don't know their way back.
    virtual Action* reverse() { return nullptr; }
    virtual Action* copy() = 0;

    void setTag(int32_t tag) { m_tag = tag; }
    int32_t getTag() const { return m_tag; }

protected:
    Node* target() const { return m_target; }

private:
    Node* m_target = nullptr;
    int32_t m_tag = -1;
};

// Has a length, which may be 0. Parts of a sequence are of this kind.
class FiniteAction : public Action {
public:
    float getDuration() const { return m_duration; }
    void setDuration(float seconds) { m_duration = seconds; }
    // How far it is, 0 to 1; the last call is always exactly 1.
    virtual void update(float t) = 0;

    void start(Node* target) override;
    void step(float dt) override;
    bool isDone() const override { return m_elapsed >= m_duration; }
    // What was left of a step when the action was over.
    float getOverrun() const { return m_elapsed - m_duration; }

    FiniteAction* reverse() override { return nullptr; }
    FiniteAction* copy() override = 0;

protected:
    explicit FiniteAction(float seconds = 0) : m_duration(seconds) {}

private:
    float m_duration;
    float m_elapsed = 0;
};

using IntervalAction = FiniteAction;

// One after the other. Time that a part doesn't need goes to the next one.
class Sequence : public FiniteAction {
public:
    static Sequence* create(std::vector<Ptr<FiniteAction>> parts);
    void start(Node* target) override;
    void step(float dt) override;
    void update(float t) override;
    void stop() override;
    FiniteAction* reverse() override;
    FiniteAction* copy() override;

private:
    explicit Sequence(std::vector<Ptr<FiniteAction>> parts) : m_parts(std::move(parts)) { measure(); }
    // Anew at every step: parts may be lengthened while they run.
    void measure();

    std::vector<Ptr<FiniteAction>> m_parts;
    size_t m_current = 0;
    bool m_started = false;
};

// Lasts as long as the longest of them.
class Together : public FiniteAction {
public:
    static Together* create(std::vector<Ptr<FiniteAction>> parts);
    void start(Node* target) override;
    void update(float t) override;
    void stop() override;
    FiniteAction* reverse() override;
    FiniteAction* copy() override;

private:
    explicit Together(std::vector<Ptr<FiniteAction>> parts);

    std::vector<Ptr<FiniteAction>> m_parts;
    std::vector<bool> m_done;
};

class Repeat : public FiniteAction {
public:
    static Repeat* create(FiniteAction* action, int times);
    void start(Node* target) override;
    void update(float t) override;
    void stop() override;
    FiniteAction* copy() override { return create(m_action->copy(), m_times); }

private:
    Repeat(FiniteAction* action, int times);

    Ptr<FiniteAction> m_action;
    int m_times;
    int m_finished = 0;
};

class RepeatForever : public Action {
public:
    static RepeatForever* create(FiniteAction* action) { return autoreleased(new RepeatForever(action)); }
    void start(Node* target) override;
    void step(float dt) override;
    void stop() override;
    bool isDone() const override { return false; }
    Action* copy() override { return create(m_action->copy()); }
    FiniteAction* getInner() const { return m_action; }

private:
    explicit RepeatForever(FiniteAction* action) : m_action(action) {}

    Ptr<FiniteAction> m_action;
};

// Another action's time, bent: slow at the beginning, at the end, or at both.
class Sine : public FiniteAction {
public:
    enum Shape { In, Out, InOut };
    void start(Node* target) override;
    void update(float t) override;
    void stop() override;
    FiniteAction* reverse() override;
    FiniteAction* copy() override;

protected:
    Sine(Shape shape, FiniteAction* action);

private:
    Shape m_shape;
    Ptr<FiniteAction> m_action;
};

struct SineIn : Sine {
    static SineIn* create(FiniteAction* action) { return autoreleased(new SineIn(action)); }
    explicit SineIn(FiniteAction* action) : Sine(In, action) {}
};
struct SineOut : Sine {
    static SineOut* create(FiniteAction* action) { return autoreleased(new SineOut(action)); }
    explicit SineOut(FiniteAction* action) : Sine(Out, action) {}
};
struct SineInOut : Sine {
    static SineInOut* create(FiniteAction* action) { return autoreleased(new SineInOut(action)); }
    explicit SineInOut(FiniteAction* action) : Sine(InOut, action) {}
};

// Does nothing for a while.
class Delay : public FiniteAction {
public:
    static Delay* create(float seconds) { return autoreleased(new Delay(seconds)); }
    void update(float) override {}
    FiniteAction* reverse() override { return copy(); }
    FiniteAction* copy() override { return create(getDuration()); }

private:
    using FiniteAction::FiniteAction;
};

// Calls once. The target is held weakly.
class Call : public FiniteAction {
public:
    static Call* create(Callback<void()> callback);
    static Call* create(Callback<void(Node*)> callback) {
        return autoreleased(new Call(std::move(callback)));
    }
    void update(float) override;
    FiniteAction* reverse() override { return copy(); }
    FiniteAction* copy() override { return create(m_callback); }

private:
    explicit Call(Callback<void(Node*)> callback) : m_callback(std::move(callback)) {}

    Callback<void(Node*)> m_callback;
};

// --- Place

class MoveTo : public FiniteAction {
public:
    static MoveTo* create(float seconds, Point to) { return autoreleased(new MoveTo(seconds, to)); }
    void start(Node* target) override;
    void update(float t) override;
    FiniteAction* copy() override { return create(getDuration(), m_to); }

private:
    MoveTo(float seconds, Point to) : FiniteAction(seconds), m_to(to) {}
    Point m_from, m_to;
};

// Adds to whatever else moves the node.
class MoveBy : public FiniteAction {
public:
    static MoveBy* create(float seconds, Point by) { return autoreleased(new MoveBy(seconds, by)); }
    void start(Node* target) override;
    void update(float t) override;
    FiniteAction* reverse() override { return create(getDuration(), m_by * -1); }
    FiniteAction* copy() override { return create(getDuration(), m_by); }

private:
    MoveBy(float seconds, Point by) : FiniteAction(seconds), m_by(by) {}
    Point m_by;
    float m_done = 0;
};

class ScaleTo : public FiniteAction {
public:
    static ScaleTo* create(float seconds, float to) { return create(seconds, to, to); }
    static ScaleTo* create(float seconds, float x, float y) {
        return autoreleased(new ScaleTo(seconds, {x, y}));
    }
    void start(Node* target) override;
    void update(float t) override;
    FiniteAction* copy() override { return create(getDuration(), m_to.x, m_to.y); }

private:
    ScaleTo(float seconds, Point to) : FiniteAction(seconds), m_to(to) {}
    Point m_from, m_to;
};

// Multiplies the scale that it finds.
class ScaleBy : public FiniteAction {
public:
    static ScaleBy* create(float seconds, float by) { return create(seconds, by, by); }
    static ScaleBy* create(float seconds, float x, float y) {
        return autoreleased(new ScaleBy(seconds, {x, y}));
    }
    void start(Node* target) override;
    void update(float t) override;
    FiniteAction* reverse() override { return create(getDuration(), 1 / m_by.x, 1 / m_by.y); }
    FiniteAction* copy() override { return create(getDuration(), m_by.x, m_by.y); }

private:
    ScaleBy(float seconds, Point by) : FiniteAction(seconds), m_by(by) {}
    Point m_from, m_by;
};

// Straight from one angle to the other: no shorter way round.
class RotateTo : public FiniteAction {
public:
    static RotateTo* create(float seconds, float degrees) { return create(seconds, degrees, degrees); }
    static RotateTo* create(float seconds, float x, float y) {
        return autoreleased(new RotateTo(seconds, {x, y}));
    }
    void start(Node* target) override;
    void update(float t) override;
    FiniteAction* copy() override { return create(getDuration(), m_to.x, m_to.y); }

private:
    RotateTo(float seconds, Point to) : FiniteAction(seconds), m_to(to) {}
    Point m_from, m_to;
};

class RotateBy : public FiniteAction {
public:
    static RotateBy* create(float seconds, float degrees) {
        return autoreleased(new RotateBy(seconds, degrees));
    }
    void start(Node* target) override;
    void update(float t) override;
    FiniteAction* reverse() override { return create(getDuration(), -m_by); }
    FiniteAction* copy() override { return create(getDuration(), m_by); }

private:
    RotateBy(float seconds, float by) : FiniteAction(seconds), m_by(by) {}
    Point m_from;
    float m_by;
};

// --- Colour. On nodes without any they only take time.

class FadeTo : public FiniteAction {
public:
    static FadeTo* create(float seconds, uint8_t to) { return autoreleased(new FadeTo(seconds, -1, to)); }
    void start(Node* target) override;
    void update(float t) override;
    FiniteAction* copy() override { return autoreleased(new FadeTo(getDuration(), m_given, m_to)); }

protected:
    // From -1: whatever it is.
    FadeTo(float seconds, int from, int to) : FiniteAction(seconds), m_given(from), m_to(to) {}

private:
    int m_given, m_from = 0, m_to;
};

// The whole way, whatever the opacity is.
class FadeIn : public FadeTo {
public:
    static FadeIn* create(float seconds) { return autoreleased(new FadeIn(seconds)); }
    FiniteAction* reverse() override;

protected:
    explicit FadeIn(float seconds) : FadeTo(seconds, 0, 255) {}
};

class FadeOut : public FadeTo {
public:
    static FadeOut* create(float seconds) { return autoreleased(new FadeOut(seconds)); }
    FiniteAction* reverse() override { return FadeIn::create(getDuration()); }

protected:
    explicit FadeOut(float seconds) : FadeTo(seconds, 255, 0) {}
};

class TintTo : public FiniteAction {
public:
    static TintTo* create(float seconds, Color3 to) { return autoreleased(new TintTo(seconds, to)); }
    void start(Node* target) override;
    void update(float t) override;
    FiniteAction* copy() override { return create(getDuration(), m_to); }

private:
    TintTo(float seconds, Color3 to) : FiniteAction(seconds), m_to(to) {}
    Color3 m_from, m_to;
};

}  // namespace engine
