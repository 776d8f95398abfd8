// A ring of places seen at a slant. A drag turns it, and it comes to rest with one place in front. It draws
// nothing: its delegate learns where the places are, and puts the items there.
#pragma once

#include <vector>

#include "engine/scene/Layer.h"
#include "engine/scene/Touch.h"

class QZRoundViewDelegate {
public:
    virtual ~QZRoundViewDelegate() = default;
    // Called after each change. `places` has the position of each place on the ring, from -1 to 1 on both
    // axes.
    virtual void relocateNode(const std::vector<engine::Point>& places) = 0;
    virtual void roundViewStartRotate() = 0;  // a drag begins to turn the ring
    virtual void roundViewRotating() = 0;     // called each frame while the ring turns by itself
    virtual void roundViewEndRotate() = 0;    // the ring has come to rest
};

class QZRoundView : public engine::Layer {
public:
    // All angles are in degrees. `startAngle` is that of the first place. Null if a radius isn't above 0.
    static QZRoundView* create(float radiusX, float radiusY, float startAngle);
    bool init(float radiusX, float radiusY, float startAngle);
    void setDelegate(QZRoundViewDelegate* delegate) { m_delegate = delegate; }

    void addPlace();
    void formatChildrenPlace();  // distributes the places evenly; called after the last `addPlace`
    void notifyLocal();          // tells the delegate where the places are now

    float angle() const { return m_wheel->getRotation(); }  // how far the ring is turned
    bool isBusy() const { return m_busy; }                  // whether the ring is dragged, or turns by itself
    void setRotateOffset(float angle, bool animated);       // turns the ring to this angle
    void relocateContainer(bool animated);  // turns the ring until the nearest place is in front
    void turn(int places);                  // above 0: clockwise. Does nothing while the ring is busy

    void onExit() override;
    void registerWithTouchDispatcher() override;
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override;

private:
    // The next angles in both directions at which a place is in front, and the nearer one.
    struct Rest {
        float upper, lower, nearer;
    };
    Rest getBalanceRotatle() const;
    int count() const;  // the number of places
    // Called after a drag: turns to the nearest place, or after a quick one to the next in its direction.
    void calculateSpeed();
    // `overshoots`: turns a little too far first.
    void setRotateOffsetInDuration(float angle, float seconds, bool overshoots = false);
    void stopScrolling();
    void reportTurn(float);  // called each frame while the ring turns by itself

    QZRoundViewDelegate* m_delegate = nullptr;
    engine::Ptr<engine::Node> m_wheel;  // has one node for each place, and turns with the ring
    bool m_touching = false;            // a finger is on the ring
    bool m_moved = false;               // the finger on the ring drags it
    bool m_busy = false;                // the ring is dragged, or turns by itself
    float m_step = 0;                   // degrees by which the finger has turned the ring in its last move
    float m_circumference = 0, m_startAngle = 0;
    engine::Point m_touchPoint;  // where the finger was last, in the ring's coordinates
};
