/*
 * Turns a ring of places by drags or by `turn`, and lets it come to rest at a whole step. The
 * places are empty child nodes of `m_wheel`, whose positions the delegate is told as the wheel
 * rotates. A drag runs from `touchBegan` through `touchMoved` to `touchEnded`, where the size of
 * the last move decides how the ring stops. `m_busy` is set during drags and animations, and keeps
 * new touches and `turn` out until `stopScrolling` clears it.
 */
#include "Classes/Widgets/QZRoundView.h"

#include <cmath>
#include <utility>

#include "Classes/Widgets/D_Control.h"
#include "engine/actions/Actions.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {
constexpr bool AtOnce = false, Animated = true;
constexpr int touchPriority = -6;
constexpr float startInches = 0.1875f;  // shorter drags don't turn the ring
constexpr float flingSeconds = 0.75f, snapSeconds = 0.15f;
constexpr float slowStep = 1, fastStep = 3;  // degrees in the last move
constexpr float overshootDegrees = 10;
constexpr float pi = 3.1415927f;
}  // namespace

QZRoundView* QZRoundView::create(float radiusX, float radiusY, float startAngle) {
    auto* view = autoreleased(new QZRoundView);
    return view->init(radiusX, radiusY, startAngle) ? view : nullptr;
}

bool QZRoundView::init(float radiusX, float radiusY, float startAngle) {
    if (radiusX <= 0 || radiusY <= 0) return false;
    m_startAngle = startAngle;
    m_circumference = 2 * pi * radiusX;
    setContentSize({2 * radiusX, 2 * radiusY});
    setAnchor({0, 0});
    setPlacedByCorner(false);
    setTouchEnabled(true);
    m_wheel = Node::create();
    addChild(m_wheel);
    return true;
}

// --- Places

int QZRoundView::count() const { return int(m_wheel->children().size()); }

void QZRoundView::addPlace() { m_wheel->addChild(Node::create()); }

void QZRoundView::formatChildrenPlace() {
    for (int i = 0; i < count(); ++i) {
        // The places lie on a circle of radius 1, counter-clockwise from the start angle: 4 places
        // with a start of 90 degrees are at 90, 180, 270 and 360.
        float angle = (m_startAngle + i * 360.f / count()) * pi / 180;
        m_wheel->children()[i]->setPosition(std::cos(angle), std::sin(angle));
    }
    notifyLocal();
}

void QZRoundView::notifyLocal() {
    if (!m_delegate || !count()) return;
    std::vector<Point> places;
    for (Node* place : m_wheel->children()) places.push_back(m_wheel->toParent(place->getPosition()));
    m_delegate->relocateNode(places);
}

// --- Turning

QZRoundView::Rest QZRoundView::getBalanceRotatle() const {
    // Needs at least one place, which the callers check. With 4 places, an angle of 100 gives
    // upper 180, lower 90 and nearer 90; -100 gives -90, -180 and -90. `trunc` rounds towards 0,
    // so only angles from 0 up need the 1 added.
    float step = 360.f / count(), now = angle();
    float upper = step * (std::trunc(now / step) + (now < 0 ? 0 : 1));
    float lower = upper - step;
    return {upper, lower, step * 0.5f > upper - now ? upper : lower};
}

void QZRoundView::setRotateOffset(float angle, bool animated) {
    if (animated) {
        setRotateOffsetInDuration(angle, snapSeconds);
    } else {
        m_wheel->setRotation(angle);
        notifyLocal();
    }
}

void QZRoundView::relocateContainer(bool animated) {
    if (count()) setRotateOffset(getBalanceRotatle().nearer, animated);
}

void QZRoundView::turn(int places) {
    if (m_busy || !count()) return;
    float step = 360.f / count();
    setRotateOffsetInDuration(step * (std::round(angle() / step) + places), flingSeconds);
}

void QZRoundView::calculateSpeed() {
    if (!count()) return;
    Rest rest = getBalanceRotatle();
    // With 4 places and the ring at 100 degrees, a last move of 0.5 goes back to 90, one of 2 goes
    // on to 180, and one of 4 swings to 190 before it settles at 180.
    if (std::abs(m_step) <= slowStep)
        setRotateOffset(rest.nearer, Animated);
    else
        setRotateOffsetInDuration(m_step > 0 ? rest.upper : rest.lower, flingSeconds,
                                  std::abs(m_step) > fastStep);
}

void QZRoundView::setRotateOffsetInDuration(float angle, float seconds, bool overshoots) {
    m_busy = true;
    // This also drops the end call of an earlier turn, which would otherwise clear `m_busy` during
    // this one.
    m_wheel->stopActions();
    auto* end = Call::create(bind(this, &QZRoundView::stopScrolling));
    if (overshoots) {
        const float past = angle + (m_step > 0 ? overshootDegrees : -overshootDegrees);
        m_wheel->run(
            Sequence::create({RotateTo::create(seconds, past), RotateTo::create(snapSeconds, angle), end}));
    } else {
        m_wheel->run(Sequence::create({RotateTo::create(seconds, angle), end}));
    }
    schedule(bind(this, &QZRoundView::reportTurn));
}

void QZRoundView::reportTurn(float) {
    if (m_touching) {  // a finger drags the ring now
        unschedule(bind(this, &QZRoundView::reportTurn));
        return;
    }
    notifyLocal();
    if (m_delegate) m_delegate->roundViewRotating();
}

void QZRoundView::stopScrolling() {
    // Cleared before the delegate is told, so that `turn` already works within
    // `roundViewEndRotate`.
    m_busy = false;
    m_wheel->stopActions();
    unschedule(bind(this, &QZRoundView::reportTurn));
    notifyLocal();
    if (m_delegate) m_delegate->roundViewEndRotate();
}

void QZRoundView::onExit() {
    m_touching = m_moved = false;
    // Ends a drag or an animation at once, so that the ring isn't left between two places with
    // `m_busy` still set.
    relocateContainer(AtOnce);
    stopScrolling();
    Layer::onExit();
}

// --- Touches

void QZRoundView::registerWithTouchDispatcher() {
    constexpr bool swallows = false;  // items on the ring can be tapped
    TouchDispatcher::add(this, touchPriority, swallows);
}

bool QZRoundView::touchBegan(Touch* touch) {
    auto* area = dynamic_cast<D_Control*>(getParent());
    if (m_busy || !count() || !isVisible() || !area || !area->isVisible() || !area->IsTouchEnable() ||
        !area->IsTouchInRectEx(touch))
        return false;
    m_touchPoint = toLocal(touch->getLocation());
    m_touching = true;
    m_moved = false;
    m_step = 0;
    return true;
}

void QZRoundView::touchMoved(Touch* touch) {
    if (!m_touching) return;
    Point now = toLocal(touch->getLocation());
    const float moved = m_touchPoint.x - now.x;  // above 0: to the left, which turns the ring clockwise
    if (!m_moved) {
        // At 160 dots per inch and a scale of 1, a drag has to cover 30 units.
        if (std::abs(moved) * getScaleX() / Director::dotsPerInch() < startInches) return;
        m_moved = m_busy = true;
        m_step = 0;
        // Later moves are measured from here, so that the ring doesn't jump by the distance
        // already dragged.
        m_touchPoint = now;
        if (m_delegate) m_delegate->roundViewStartRotate();
        return;
    }
    m_touchPoint = now;
    // A drag as long as the circumference is a full turn: with a horizontal radius of 100, 10
    // units are about 5.7 degrees.
    m_step = moved * 360 / m_circumference;
    setRotateOffset(angle() + m_step, AtOnce);
}

void QZRoundView::touchEnded(Touch* touch) {
    // Has to come before `m_moved` is reset, as `touchCancelled` reads it.
    if (!isVisibleInTree()) return touchCancelled(touch);
    const bool turned = std::exchange(m_moved, false);
    m_touching = false;
    if (turned) calculateSpeed();
}

void QZRoundView::touchCancelled(Touch*) {
    // If the system takes the touch away, the ring comes to rest with the nearest place in front.
    if (m_moved) relocateContainer(Animated);
    m_touching = m_moved = false;
}
