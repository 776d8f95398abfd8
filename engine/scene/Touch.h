// Fingers on the screen, and who hears of them.
#pragma once

#include <array>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

namespace engine {

class Node;

// The same object from the moment a finger comes down until it is gone. Points are in the world.
class Touch : public Ref {
public:
    Touch(int id, Point at);
    int getId() const { return m_id; }
    Point getLocation() const { return m_location; }
    Point getStartLocation() const { return m_start; }
    // Units a second over the last frames; none once the finger has rested for a moment.
    Point getSpeed() const;
    void moveTo(Point at);

private:
    struct Step {
        double time;  // of the frame that it ended with
        Point to;
    };
    int m_id;
    Point m_start, m_location;
    std::array<Step, 4> m_way;  // the newest first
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

    enum Phase { Down, Moved, Up, Cancelled };
    static void dispatch(Phase phase, int id, Point at);
    // The system took the fingers away.
    static void cancelAll();
};

}  // namespace engine
