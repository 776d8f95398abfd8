// `Last` gets touches before any control. It notes the latest taps, and decides whether the next tap belongs
// to them.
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

constexpr int BeforeAll = -998;  // priority: before controls and guides

double ago(float seconds) { return Time::now() - 1000 * seconds; }

using Pictures = std::vector<Weak<TintedNode>>;
void gather(Node* node, Pictures& pictures) {
    if (auto* picture = dynamic_cast<TintedNode*>(node))
        pictures.emplace_back(picture);
    else
        for (Node* child : node->children()) gather(child, pictures);
}
// Changes only the displayed opacity; the pictures keep their own.
void show(const Pictures& pictures, uint8_t opacity) {
    for (const Weak<TintedNode>& picture : pictures)
        if (picture) picture->updateDisplayedOpacity(opacity);
}

struct Tap {
    Ptr<Touch> finger;
    double time = 0;  // when the finger came down or was lifted

    bool wasWithin(float seconds) const { return finger && finger->hasOnlyRolled() && time > ago(seconds); }
    bool isNear(const Touch& touch) const {
        return finger && (touch.getLocation() - finger->getLocation()).length() < uiScaled(thumb::Width);
    }
    bool isBefore(const Touch& touch, float pause) const { return isNear(touch) && wasWithin(pause); }
};

// A row of taps that follow each other.
struct Row {
    bool goesOn = false;  // false: the last tap was the first of a new row
    double begun = 0;

    void add(bool belongsToIt) {
        goesOn = belongsToIt;
        if (!goesOn) begun = Time::now();
    }
    bool isOlderThan(double time) const { return goesOn && time >= begun; }
};

struct Last : Ref, TouchDelegate {
    Tap latest, elsewhere;  // `elsewhere`: the last tap in another place, perhaps of the other thumb
    bool isAgain = false;   // whether the last tap soon follows another one in its place
    bool isHeard = false;   // whether a control has reacted to the latest taps
    Row quick;              // taps in one place
    Row hurried;            // taps anywhere, perhaps with two thumbs
    struct Heard {
        Weak<D_Control> by;
        Weak<D_TableView> list;  // the list that contains it
        size_t rows = 0;
        double since = 0, until = 0;  // what appeared between these times is a result of the tap
    } heard;
    Weak<D_Control> next;
    Pictures pale;

    bool touchBegan(Touch* touch) override {
        isAgain = latest.isBefore(*touch, LongestTapPause) || elsewhere.isBefore(*touch, ReactionTime);
        quick.add(latest.isBefore(*touch, DoubleTap));
        const bool takesTurns =
            latest.wasWithin(ReactionTime) && elsewhere.isBefore(*touch, 2 * ReactionTime);
        hurried.add(isAgain || takesTurns || (hurried.goesOn && latest.wasWithin(DoubleTap)));
        if (!latest.isNear(*touch)) elsewhere = latest;
        latest = {touch, Time::now()};
        // The second tap of a double tap, and a quick third one, aren't meant for what has appeared since the
        // first tap. After a pause, the player has seen it.
        isHeard = isHeard && quick.goesOn && heard.since > ago(ReactionTime);
        return isHeard && (isGone() || isSpent(touch->getLocation()));
    }
    void touchEnded(Touch*) override { latest.time = Time::now(); }  // no control has got this touch

    // Whether the control that has reacted last isn't visible any more, or the next row has moved to its
    // place.
    bool isGone() const {
        const bool hasMovedUp = heard.list && heard.list->items().size() < heard.rows;
        return hasMovedUp || !heard.by || !heard.by->isEntered() || !heard.by->IsVisibleEx();
    }
    // Whether the control that has reacted last is at this point, but can't be tapped again. The tap isn't
    // meant for what is behind that control, either.
    bool isSpent(Point at) const {
        return !heard.by->IsTouchEnable() && heard.by->placeToTouch().contains(at);
    }
    // Whether the player has been tapping hurriedly since before `time`. What appeared only just before his
    // first hurried tap doesn't count as seen, either.
    bool hurriesSince(double time) const { return isAgain && hurried.isOlderThan(time + 1000 * DoubleTap); }
    bool isInHaste(const D_Control& control) const {
        const double since = control.shownSince();
        const bool isOnceMore = heard.by == &control && since < heard.since;
        if (isAgain)
            return (heard.since >= hurried.begun && isGone()) || (hurriesSince(since) && !isOnceMore);
        // The player hasn't seen the control yet, unless it has appeared because of his last tap and he aims
        // at it.
        return (since >= ago(DoubleTap) || hurried.isOlderThan(since)) &&
               (since < heard.since || since > heard.until);
    }

    // Makes the control pale until it reacts to taps again.
    void rest(D_Control* control, double milliseconds) {
        constexpr uint8_t half = 128;
        wake(0);
        gather(control, pale);
        show(pale, half);
        Scheduler::schedule(bind(this, &Last::wake), float(milliseconds / 1000));
    }
    // Called each frame after a tap on a final control. If it then shows something new, such as the price of
    // the next level, it becomes pale at once, before the player taps it in vain.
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
