#include "Classes/Widgets/LastTap.h"

#include <utility>

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_TableView.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/DoubleTap.h"
#include "engine/base/Time.h"
#include "engine/scene/Thumb.h"
#include "engine/scene/Touch.h"

using namespace engine;

namespace {

constexpr int BeforeAll = -998;  // also fingers that nobody hears

struct Last : Ref, TouchDelegate {
    struct Finger {
        Point at;
        double time = 0;
        bool isHeard = false;  // by this control, which stands in that list
    } before, now;
    Weak<D_Control> control, next;
    Weak<D_TableView> list;
    size_t rows = 0;
    double changed = 0;  // when what he taps on became something else; 0 if it hasn't since he paused

    bool touchBegan(Touch* touch) override {
        before = std::exchange(now, {touch->getLocation(), Time::now()});
        return false;
    }
    bool isStillThere() const {
        const bool hasMovedUp = list && list->items().size() < rows;
        return !hasMovedUp && control && control->isEntered() && control->IsVisibleEx();
    }
};
Last& last() {
    static Last* last = [] {
        auto* made = new Last;  // outlives the controls that it remembers
        TouchDispatcher::add(made, BeforeAll, false);
        return made;
    }();
    return *last;
}

double ago(float seconds) { return Time::now() - 1000 * seconds; }

}  // namespace

void LastTap::of(D_Control* control, D_TableView* list) {
    Last& tap = last();
    tap.now.time = Time::now();
    tap.now.isHeard = true;
    tap.control = control;
    tap.list = list;
    tap.rows = list ? list->items().size() : 0;
}

void LastTap::expectNext(D_Control* control) { last().next = control; }

bool LastTap::goesOnWith(const Touch& touch, const D_Control& control) {
    if (touch.getId() == NoFinger) return false;
    constexpr float hurry = 0.65f;         // who taps slower than that has looked up
    constexpr float longest = 2 * Glance;  // then a button that doesn't hear is only annoying
    Last& tap = last();
    const bool isFinal = g_isFinal(&control) && tap.next != &control;
    const bool isNear = (tap.now.at - tap.before.at).length() < uiScaled(thumb::Width);
    // Who comes from another window, as to the question that it asks, knows where he is going.
    const bool isOnHisWay = tap.before.isHeard && tap.control && !tap.control->isGroundUnder(&touch) &&
                            tap.control->GetMainCanvas() != control.GetMainCanvas();
    const bool goesOn = isNear && tap.before.time > ago(isFinal && !isOnHisWay ? hurry : DoubleTap);
    const bool wasForGone = goesOn && tap.before.isHeard && !tap.isStillThere();
    if (!isFinal) return wasForGone;
    if (!goesOn) tap.changed = 0;
    if (wasForGone) tap.changed = tap.before.time;
    const double since = control.isThereSince();
    // He can't have meant what came up only just before his finger, or while it was down.
    if (since >= (goesOn ? tap.before.time - 1000 * DoubleTap : ago(DoubleTap))) tap.changed = since;
    return tap.changed > ago(longest);
}
