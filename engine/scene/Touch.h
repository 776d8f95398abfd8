// Fingers on the screen, and the objects that get their touches.
#pragma once

#include <array>
#include <functional>
#include <limits>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

namespace engine {

class Node;
class TouchDelegate;

// A finger on the screen: the same object from the moment it comes down until it is lifted. Points are in the
// world.
class Touch : public Ref {
public:
    Touch(int id, Point at);
    // The finger's number. Later touches may have the same number.
    int getId() const { return m_id; }
    Point getLocation() const { return m_location; }
    Point getStartLocation() const { return m_start; }
    // Units a second over the last frames; 0 once the finger has rested for a moment.
    Point getSpeed() const;
    // The size of the box around the finger's whole path, even if it has returned to its start.
    Size getSpan() const { return {m_high.x - m_low.x, m_high.y - m_low.y}; }
    // Whether the finger has moved so little that it only taps, and doesn't drag.
    bool hasOnlyRolled() const;
    // Milliseconds since the finger last moved. Trembling doesn't count.
    double getRestTime() const;
    // Whether the player means this delegate: the finger came down on it, or closer to it than to others. See
    // `distanceTo`.
    bool means(const TouchDelegate* delegate) const { return m_meant == delegate; }
    void moveTo(Point at);  // called by the dispatcher

private:
    friend class TouchDispatcher;
    struct Step {
        double time;  // when the step ended
        Point to;
    };
    int m_id;
    Point m_start, m_location;
    std::array<Step, 4> m_way;  // the newest first
    Step m_rest;                // the last step that was more than trembling
    Point m_low, m_high;        // corners of the box around the whole path
    const TouchDelegate* m_meant = nullptr;
};

// Has to be a Ref, too, so that the dispatcher notices when it is deleted.
class TouchDelegate {
public:
    virtual ~TouchDelegate() = default;
    // Returns true to claim the touch: only then are its movements and its end reported.
    virtual bool touchBegan(Touch* touch) = 0;
    virtual void touchMoved(Touch*) {}
    virtual void touchEnded(Touch*) {}
    virtual void touchCancelled(Touch*) {}

    // Fingers often come down beside the control that the player means. Returns the finger's distance from
    // this control: 0 if the finger is on it, infinite if the player can't mean this control, or can't mean it
    // from so far away.
    virtual float distanceTo(const Touch*) { return std::numeric_limits<float>::infinity(); }
    // Whether the finger is on this delegate, and it is a background: nothing behind it can be meant.
    virtual bool isGroundUnder(const Touch*) { return false; }
};

class TouchDispatcher {
public:
    // Offers touches to a delegate. Lower priorities come first; with equal priority, delegates that aren't
    // nodes, then nodes from front to back. If `swallows`, a touch that the delegate claims isn't offered to
    // those after it. Adding it again changes priority and `swallows`.
    static void add(TouchDelegate* delegate, int priority, bool swallows);
    static void remove(TouchDelegate* delegate);

    // Whether the finger is still down and the delegate still gets its touch, which may be deleted already.
    static bool follows(const TouchDelegate* delegate, const Touch* touch);
    // Cancels a touch for all delegates in the subtree that have claimed it, except one: a drag has begun.
    static void takeFrom(Node* subtree, Touch* touch, TouchDelegate* except);

    // Returns the touch that would begin if a finger came down at this point now, with the delegate that it
    // would mean.
    static Ptr<Touch> wouldTouch(int id, Point at);

    // Hosts send these numbers.
    enum Phase { Down, Moved, Up, Cancelled };
    static void dispatch(Phase phase, int id, Point at);
    // Cancels all touches, as when the game leaves the screen.
    static void cancelAll();
};

// Calls `ask` for all nodes that take touches, in the order in which they would be offered one, until it
// returns true. `swallows`: the node would keep a claimed touch from all that follow.
void askInTouchOrder(const std::function<bool(Node& node, bool swallows)>& ask);

}  // namespace engine
