#include "Classes/Widgets/LastTap.h"

#include <utility>
#include <vector>

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_TableView.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Thumb.h"
#include "engine/base/Time.h"
#include "engine/render/TintedNode.h"
#include "engine/scene/Touch.h"

using namespace engine;

namespace {

constexpr int BeforeAll = -998;  // priority; also fingers that nobody hears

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

struct Tap {
    Ptr<Touch> finger;
    double time = 0;  // when it came down, or was let go by who had it

    bool wasWithin(float seconds) const { return finger && finger->hasOnlyRolled() && time > ago(seconds); }
    bool isNear(const Touch& touch) const {
        return finger && (touch.getLocation() - finger->getLocation()).length() < uiScaled(thumb::Width);
    }
    bool isBefore(const Touch& touch, float pause) const { return isNear(touch) && wasWithin(pause); }
};

// Taps that follow each other.
struct Row {
    bool goesOn = false;  // the last finger wasn't its first
    double begun = 0;

    void add(bool belongsToIt) {
        goesOn = belongsToIt;
        if (!goesOn) begun = Time::now();
    }
    bool isOlderThan(double time) const { return goesOn && time >= begun; }
};

struct Last : Ref, TouchDelegate {
    Tap latest, elsewhere;  // the last one that came down elsewhere may be another thumb's
    bool isAgain = false;   // he hurries, and has just been there
    bool isHeard = false;
    Row quick, hasty;  // in one place; and wherever he hurries on, with two thumbs, say
    struct Heard {
        Weak<D_Control> by;
        Weak<D_TableView> list;  // in which that stands
        size_t rows = 0;
        double since = 0, until = 0;  // what came up meanwhile did so by his tap
    } heard;
    Weak<D_Control> next;
    Pictures pale;

    bool touchBegan(Touch* touch) override {
        isAgain = latest.isBefore(*touch, LongestTapPause) || elsewhere.isBefore(*touch, ReactionTime);
        quick.add(latest.isBefore(*touch, DoubleTap));
        const bool takesTurns =
            latest.wasWithin(ReactionTime) && elsewhere.isBefore(*touch, 2 * ReactionTime);
        hasty.add(isAgain || takesTurns || (hasty.goesOn && latest.wasWithin(DoubleTap)));
        if (!latest.isNear(*touch)) elsewhere = latest;
        latest = {touch, Time::now()};
        // A third one isn't for what lies there now, either. Whoever taps on for longer has seen it.
        isHeard = isHeard && quick.goesOn && heard.since > ago(ReactionTime);
        return isHeard && (isGone() || isSpent(touch->getLocation()));
    }
    void touchEnded(Touch*) override { latest.time = Time::now(); }  // nobody else has heard it

    // What has heard him last isn't seen any more, or the next row has moved up to its place.
    bool isGone() const {
        const bool hasMovedUp = heard.list && heard.list->items().size() < heard.rows;
        return hasMovedUp || !heard.by || !heard.by->isEntered() || !heard.by->IsVisibleEx();
    }
    // It can't be tapped again, and what it stands on isn't meant instead.
    bool isSpent(Point at) const {
        return !heard.by->IsTouchEnable() && heard.by->placeToTouch().contains(at);
    }
    // He can't have meant what came up only just before his first finger, either.
    bool hurriesSince(double time) const { return isAgain && hasty.isOlderThan(time + 1000 * DoubleTap); }
    bool isInHaste(const D_Control& control) const {
        const double since = control.shownSince();
        const bool isOnceMore = heard.by == &control && since < heard.since;
        if (isAgain) return (heard.since >= hasty.begun && isGone()) || (hurriesSince(since) && !isOnceMore);
        // He hasn't seen it yet, unless he brought it up himself and aims at it.
        return (since >= ago(DoubleTap) || hasty.isOlderThan(since)) &&
               (since < heard.since || since > heard.until);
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
        const double left = heard.since - ago(LongestTapPause);
        const bool isNew = heard.by && heard.by->shownSince() > heard.since;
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

void LastTap::watch() { TouchDispatcher::add(&last(), BeforeAll, true); }

void LastTap::handle(D_Control* control, D_TableView* list, const std::function<void()>& does) {
    Last& tap = last();
    const double now = tap.latest.time = Time::now();
    tap.isHeard = true;
    tap.heard = {control, list, list ? list->items().size() : 0, now, now};
    if (control->IsFinal()) Scheduler::schedule(bind(&tap, &Last::notice));
    does();
    tap.heard.until = Time::now();
}

void LastTap::expectNext(D_Control* control) { last().next = control; }

bool LastTap::isDoubleTap() { return last().quick.goesOn && last().latest.time > ago(DoubleTap); }

bool LastTap::isRepeatSince(double time) { return last().hurriesSince(time); }

bool LastTap::isRepeat(const Touch& touch, const D_Control& control) {
    if (touch.getId() == NoFinger) return false;
    const Last& tap = last();
    if (tap.quick.goesOn && control.IsToggle()) return true;
    const bool isFinal = control.IsFinal() && tap.next != &control;
    return isFinal ? tap.isInHaste(control) : tap.quick.isOlderThan(control.shownSince());
}

void LastTap::ignored(D_Control* control) {
    last().latest.time = Time::now();
    if (control->IsFinal()) last().rest(control, 1000 * LongestTapPause);
}
