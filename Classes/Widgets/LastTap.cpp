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
constexpr float Hurry = 0.65f;   // seconds: who taps slower than that has looked up

double ago(float seconds) { return Time::now() - 1000 * seconds; }

struct Last : Ref, TouchDelegate {
    struct Finger {
        Point at;
        double time = 0;
        bool isHeard = false;  // by this control, which stands in that list
        bool goesOn = false;   // in haste, where one has been that was heard
    } before, now;
    Weak<D_Control> control, next;
    Weak<D_TableView> list;
    size_t rows = 0;
    double changed = 0;  // when what he taps on became something else; 0 if it hasn't since he paused

    bool touchBegan(Touch* touch) override {
        before = std::exchange(now, {touch->getLocation(), Time::now()});
        now.goesOn = (before.isHeard || before.goesOn) && isNear() && before.time > ago(Hurry);
        return false;
    }
    bool isNear() const { return (now.at - before.at).length() < uiScaled(thumb::Width); }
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
    constexpr float longest = 2 * Glance;  // then a button that doesn't hear is only annoying
    Last& tap = last();
    const bool isFinal = g_isFinal(&control) && tap.next != &control;
    const bool isElsewhere = tap.before.isHeard && tap.control && !tap.control->isGroundUnder(&touch) &&
                             tap.control->GetMainCanvas() != control.GetMainCanvas();
    // Who comes from another window, as to the question that it asks, knows where he is going, unless he has come
    // there in haste, too.
    const bool isOnHisWay = isElsewhere && !tap.before.goesOn;
    const bool goesOn = tap.isNear() && tap.before.time > ago(isFinal && !isOnHisWay ? Hurry : DoubleTap);
    // Also when it went while the finger before this one lay on it.
    const bool wasFor = tap.before.isHeard || (isFinal && tap.before.goesOn);
    const bool wasForGone = goesOn && wasFor && !tap.isStillThere();
    if (!isFinal) return wasForGone;
    if (!goesOn) tap.changed = 0;
    if (wasForGone || (goesOn && isElsewhere)) tap.changed = tap.before.time;
    const double since = control.isThereSince();
    // He can't have meant what came up only just before his finger, or while it was down.
    if (since >= (goesOn ? tap.before.time - 1000 * DoubleTap : ago(DoubleTap))) tap.changed = since;
    return tap.changed > ago(longest);
}
