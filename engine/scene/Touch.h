// Fingers on the screen, and who hears of them.
#pragma once

#include <array>
#include <functional>
#include <limits>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

namespace engine {

class Node;
class TouchDelegate;

// The same object from the moment a finger comes down until it is gone. Points are in the world.
class Touch : public Ref {
public:
    Touch(int id, Point at);
    int getId() const { return m_id; }
    Point getLocation() const { return m_location; }
    Point getStartLocation() const { return m_start; }
    // Units a second over the last frames; none once the finger has rested for a moment.
    Point getSpeed() const;
    // The box around its whole way: who rolls back and then drags has gone as far as he dragged.
    Size getSpan() const { return {m_high.x - m_low.x, m_high.y - m_low.y}; }
    // It has tapped, and dragged nothing.
    bool hasOnlyRolled() const;
    // Milliseconds since it last went anywhere. Trembling doesn't count.
    double getRestTime() const;
    // Whether the finger came down on it, or closer to it than to anything else.
    bool means(const TouchDelegate* delegate) const { return m_meant == delegate; }
    void moveTo(Point at);

private:
    friend class TouchDispatcher;
    struct Step {
        double time;  // of the frame that it ended with
        Point to;
    };
    int m_id;
    Point m_start, m_location;
    std::array<Step, 4> m_way;  // the newest first
    Step m_rest;
    Point m_low, m_high;
    const TouchDelegate* m_meant = nullptr;
};

// Also a Ref, which is how the dispatcher knows that it is still there.
class TouchDelegate {
public:
    virtual ~TouchDelegate() = default;
    // True claims the touch: only then the rest of it follows.
    virtual bool touchBegan(Touch* touch) = 0;
    virtual void touchMoved(Touch*) {}
    virtual void touchEnded(Touch*) {}
    virtual void touchCancelled(Touch*) {}

    // Fingers come down beside what they mean. How far away is it? None on it, infinite when nobody would mean
    // it, or not from there.
    virtual float distanceTo(const Touch*) { return std::numeric_limits<float>::infinity(); }
    // The ground under all that has been asked: what lies behind it isn't meant.
    virtual bool isGroundUnder(const Touch*) { return false; }
};

class TouchDispatcher {
public:
    // Lower priorities first; among equals what is drawn in front, and before all nodes whoever is none. A
    // claimed touch goes no further when the claimer swallows it. Adding again changes priority and
    // swallowing.
    static void add(TouchDelegate* delegate, int priority, bool swallows);
    static void remove(TouchDelegate* delegate);

    // Whether the finger is down and this delegate still hears of it. The touch may be long gone.
    static bool follows(const TouchDelegate* delegate, const Touch* touch);
    // Takes the touch from all claimers within the subtree but one, who goes on with it: a drag has begun.
    static void takeFrom(Node* subtree, Touch* touch, TouchDelegate* except);

    // A finger that would come down there now, and knows whom it means.
    static Ptr<Touch> wouldTouch(int id, Point at);

    enum Phase { Down, Moved, Up, Cancelled };
    static void dispatch(Phase phase, int id, Point at);
    // The system took the fingers away.
    static void cancelAll();
};

// Who would hear of a finger, before one comes down: the first of them first, until one answers true. Those who swallow
// keep it from all that follow.
void askInTouchOrder(const std::function<bool(Node& node, bool swallows)>& ask);

}  // namespace engine
