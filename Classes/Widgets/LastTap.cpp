#include "Classes/Widgets/LastTap.h"

#include <cmath>
#include <utility>
#include <vector>

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_TableView.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/DoubleTap.h"
#include "engine/base/Time.h"
#include "engine/render/TintedNode.h"
#include "engine/scene/Thumb.h"
#include "engine/scene/Touch.h"

using namespace engine;

namespace {

constexpr int BeforeAll = -998;  // also fingers that nobody hears
constexpr float Hurry = 0.8f;    // seconds: nobody drums more slowly, and not every beat is as long

double ago(float seconds) { return Time::now() - 1000 * seconds; }

using Pictures = std::vector<Weak<TintedNode>>;
void gather(Node* node, Pictures& pictures) {
    if (auto* picture = dynamic_cast<TintedNode*>(node))
        pictures.emplace_back(picture);
    else
        for (Node* child : node->children()) gather(child, pictures);
}
// Their own opacity stays as it is.
void show(const Pictures& pictures, uint8_t opacity) {
    for (const Weak<TintedNode>& picture : pictures)
        if (picture) picture->updateDisplayedOpacity(opacity);
}

struct Finger {
    Ptr<Touch> touch;
    double time = 0;
    bool isHeard = false;
    bool isSecond = false;  // half of a double tap
    bool goesOn = false;    // in haste, where the one before it was
};

struct Last : Ref, TouchDelegate {
    Finger before, now;
    double begun = 0;     // since when he taps on in one place
    double quickly = 0;   // and since when he does so without a look, each tap the second half of another
    bool isOver = false;  // what he has tapped there is gone
    struct Heard {
        Weak<D_Control> by;
        Weak<D_TableView> list;  // in which that stands
        size_t rows = 0;
        double since = 0, until = 0;  // what came up meanwhile did so by his tap
    } heard;
    Rect kept;
    double keptSince = 0;
    Weak<D_Control> next;
    Pictures pale;

    bool touchBegan(Touch* touch) override {
        before = std::exchange(now, {touch, Time::now()});
        const bool isNear =
            before.touch && hasOnlyRolled(*before.touch) &&
            (touch->getLocation() - before.touch->getLocation()).length() < uiScaled(thumb::Width);
        now.isSecond = isNear && before.time > ago(DoubleTap);
        now.goesOn = isNear && before.time > ago(Hurry);
        if (!now.goesOn) begun = now.time;
        if (!now.isSecond) quickly = now.time;
        const bool isGone = now.goesOn && heard.since >= begun && !isStillThere();
        isOver = now.goesOn && (isOver || isGone);
        return isKept(touch->getLocation()) || (now.isSecond && before.isHeard && isGone);
    }
    void touchEnded(Touch*) override { now.time = Time::now(); }  // nobody else has heard it
    bool isStillThere() const {
        const bool hasMovedUp = heard.list && heard.list->items().size() < heard.rows;
        return !hasMovedUp && heard.by && heard.by->isEntered() && heard.by->IsVisibleEx();
    }
    bool hasBroughtUp(const D_Control& control) const {
        const double since = control.isThereSince();
        return before.isHeard && since >= heard.since && since <= heard.until;
    }
    bool hasComeUpUnderHim(double since) const { return since >= begun - 1000 * DoubleTap; }
    // Whoever takes one thing after another out of a list wants the next one, too.
    bool isInSameList(const D_Control& control) const {
        const Node* node = &control;
        while (node && node != heard.list) node = node->getParent();
        return node;
    }
    bool isSecondOf(const D_Control& control) const {
        return now.isSecond && control.isThereSince() >= (isInSameList(control) ? before.time : quickly);
    }
    bool isInHaste(const D_Control& control) const {
        const double since = control.isThereSince();
        // He can't have meant what came up only just before his finger, unless he brought it up himself and aims at it.
        const bool isUnseen = since >= ago(DoubleTap);
        if (!now.goesOn) return isUnseen && !hasBroughtUp(control);
        const bool isOnceMore = heard.by == &control && since < heard.since;
        return isOver || (hasComeUpUnderHim(since) && !isOnceMore);
    }

    void keep(const Rect& place) {
        kept = place;
        keptSince = Time::now();
    }
    // A third quick tap belongs to the first two. Who drums on means it.
    bool isKept(Point at) const {
        return kept.contains(at) && keptSince > ago(now.isSecond ? 2 * DoubleTap : DoubleTap);
    }

    // Until it would hear him.
    void rest(D_Control* control, double milliseconds) {
        constexpr uint8_t half = 128;
        wake(0);
        gather(control, pale);
        show(pale, half);
        Scheduler::schedule(bind(this, &Last::wake), float(milliseconds / 1000));
    }
    // The next level's price shows that it waits for him before he taps it in vain.
    void notice(float) {
        const double left = heard.since - ago(Hurry);
        const bool isNew = heard.by && heard.by->isThereSince() > heard.since;
        if (isNew && left > 0) rest(heard.by, left);
        if (isNew || left <= 0) Scheduler::unschedule(bind(this, &Last::notice));
    }
    void wake(float) {
        Scheduler::unschedule(bind(this, &Last::wake));
        show(std::exchange(pale, {}), 255);
    }
};

Last& last() {
    static auto* last = new Last;  // outlives the controls that it remembers
    return *last;
}

}  // namespace

bool hasOnlyRolled(const Touch& touch) {
    const Size way = touch.getSpan();
    return std::hypot(way.width, way.height) < uiScaled(thumb::Roll);
}

void LastTap::watch() { TouchDispatcher::add(&last(), BeforeAll, true); }

void LastTap::of(D_Control* control, D_TableView* list, const std::function<void()>& does) {
    Last& tap = last();
    tap.now.time = Time::now();
    tap.now.isHeard = true;
    tap.heard = {control, list, list ? list->items().size() : 0, tap.now.time, tap.now.time};
    if (g_isFinal(control)) Scheduler::schedule(bind(&tap, &Last::notice));
    does();
    tap.heard.until = Time::now();
}

void LastTap::expectNext(D_Control* control) { last().next = control; }

void LastTap::keepSecond(const D_Control* control) { last().keep(control->placeToTouch()); }

void LastTap::keepSecond() {
    const Last& tap = last();
    if (!tap.now.touch) return;
    const Point at = tap.now.touch->getLocation();
    const float reach = uiScaled(thumb::Width) / 2;
    last().keep({at.x - reach, at.y - reach, 2 * reach, 2 * reach});
}

bool LastTap::goesOnSince(double time) { return last().now.goesOn && last().hasComeUpUnderHim(time); }

bool LastTap::pullsDown() {
    const Touch* touch = last().now.touch;
    if (!touch || hasOnlyRolled(*touch)) return false;
    const Point way = touch->getLocation() - touch->getStartLocation();
    return -way.y > std::abs(way.x);
}

bool LastTap::goesOnWith(const Touch& touch, const D_Control& control) {
    if (touch.getId() == NoFinger) return false;
    const Last& tap = last();
    if (g_isFinal(&control) && tap.next != &control) return tap.isInHaste(control);
    return tap.isSecondOf(control);
}

void LastTap::ignoredBy(D_Control* control) {
    last().now.time = Time::now();
    if (g_isFinal(control)) last().rest(control, 1000 * Hurry);
}
