// `Taps` gets touches before any control. It notes the latest taps, and which control has reacted to them.
// From that `isRepeat` concludes whether a control ignores the next tap.
#include "Classes/Widgets/LastTap.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_TableView.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Thumb.h"
#include "engine/base/Time.h"
#include "engine/render/TintedNode.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Touch.h"

using namespace engine;

namespace {

constexpr int BeforeAll = -998;  // priority: before controls and guides

// Times are in milliseconds, as `Time::now`, but the pauses of Thumb.h are in seconds.
double milliseconds(float seconds) { return 1000 * seconds; }
double ago(float seconds) { return Time::now() - milliseconds(seconds); }

using Pictures = std::vector<Weak<TintedNode>>;
void gather(Node* node, Pictures& pictures) {
    if (auto* picture = dynamic_cast<TintedNode*>(node))
        pictures.emplace_back(picture);
    else
        for (Node* child : node->children()) gather(child, pictures);
}
// Changes only the displayed opacity; the pictures keep their own.
void display(const Pictures& pictures, uint8_t opacity) {
    for (const Weak<TintedNode>& picture : pictures)
        if (picture) picture->updateDisplayedOpacity(opacity);
}

const Node* windowOf(const Node* control) {
    const Node* window = control;
    for (; control; control = control->getParent())
        if (dynamic_cast<const D_Control*>(control)) window = control;
    return window;
}

struct Tap {
    Ptr<Touch> finger;
    double time = 0;  // when the finger came down or was lifted

    bool wasWithin(float seconds) const { return finger && finger->hasOnlyRolled() && time > ago(seconds); }
    bool isNear(const Touch& touch) const {
        return finger && (touch.getLocation() - finger->getLocation()).length() < uiScaled(thumb::Width);
    }
    // Whether the touch begins in the place of this tap, at most `pause` seconds later.
    bool isFollowedBy(const Touch& touch, float pause) const { return isNear(touch) && wasWithin(pause); }
};

// Taps that follow each other.
struct Series {
    bool goesOn = false;  // false: the last tap was the first of a new series
    double begun = 0;

    void add(bool belongsToIt) {
        goesOn = belongsToIt;
        if (!goesOn) begun = Time::now();
    }
    bool hasBegunBefore(double time) const { return goesOn && time >= begun; }
};

struct Taps : Ref, TouchDelegate {
    Tap latest, elsewhere;  // `elsewhere`: the last tap in another place, perhaps of the other thumb
    bool isAgain = false;   // whether the last tap soon follows another one in its place
    Series quick;           // taps in one place
    Series hurried;         // taps anywhere, perhaps with two thumbs

    bool hasReaction = false;  // whether a control has reacted to the latest taps
    struct Reaction {
        Weak<D_Control> control;
        Weak<D_TableView> list;  // the list that contains it
        size_t rows = 0;         // how many rows the list had before the reaction
        double begun = 0, ended = 0;
        const Node* window = nullptr;  // may be deleted: only compare the pointer
        bool hasShown(double since) const { return since >= begun && since <= ended; }
        // Whether the next row has moved to the place of the tapped one.
        bool hasNextRow() const { return list && list->items().size() < rows; }
        // Whether the control isn't visible any more, or the next row has moved to its place.
        bool isGone() const {
            return hasNextRow() || !control || !control->isEntered() || !control->IsVisibleEx();
        }
    } reaction;                  // the last reaction of a control
    std::vector<Reaction> path;  // the last reactions, each of which has shown the control of the next
    Weak<D_Control> expected;    // see `expectNext`
    Pictures pale;               // of the final control that ignores taps now, or of the one in `waiting`
    struct Waiting {
        std::vector<Reaction> path;  // its last tap has sent the request
        int request = 0;
        double since = 0;
        bool hasClosed = false;  // whether the control that was tapped has gone meanwhile
        bool isPale = false;
    } waiting;

    // Returns true for a tap that no control may get.
    bool touchBegan(Touch* touch) override {
        isAgain =
            latest.isFollowedBy(*touch, LongestTapPause) || elsewhere.isFollowedBy(*touch, ReactionTime);
        quick.add(latest.isFollowedBy(*touch, DoubleTap));
        const bool thumbsTakeTurns =
            latest.wasWithin(ReactionTime) && elsewhere.isFollowedBy(*touch, 2 * ReactionTime);
        hurried.add(isAgain || thumbsTakeTurns || (hurried.goesOn && latest.wasWithin(DoubleTap)));
        if (!latest.isNear(*touch)) elsewhere = latest;
        latest = {touch, Time::now()};
        // The second tap of a double tap, and a quick third one, aren't meant for what has appeared since the
        // first tap. After a pause, the player has seen it.
        hasReaction = hasReaction && quick.goesOn && reaction.begun > ago(ReactionTime);
        return hasReaction && (reaction.isGone() || isSpent(touch->getLocation()));
    }
    void touchEnded(Touch*) override { latest.time = Time::now(); }  // no control has got this touch

    // Whether the control that has reacted last is at this point, but can't be tapped again. The tap isn't
    // meant for what is behind that control, either.
    bool isSpent(Point at) const {
        return !reaction.control->IsTouchEnable() && reaction.control->placeToTouch().contains(at);
    }

    // See `LastTap::hurriesSince`. What appeared only just before the first hurried tap doesn't count as
    // seen, either.
    bool hurriesSince(double time) const {
        return isAgain && hurried.hasBegunBefore(time + milliseconds(DoubleTap));
    }
    // Whether the last tap comes too soon for this final control.
    bool isInHaste(const D_Control& control) const {
        const double since = control.shownSince();
        if (isAgain) {
            const bool isForOneThatIsGone = reaction.begun >= hurried.begun && reaction.isGone();
            const bool isOnceMore = reaction.control == &control && since < reaction.begun;
            return isForOneThatIsGone || (hurriesSince(since) && !isOnceMore);
        }
        // The player hasn't seen the control yet, unless it has appeared because of his last tap and he aims
        // at it.
        const bool isNew = since >= ago(DoubleTap) || hurried.hasBegunBefore(since);
        return isNew && !reaction.hasShown(since);
    }

    // Makes a control pale for `time` milliseconds, while it ignores taps.
    void makePale(D_Control* control, double time) {
        constexpr uint8_t half = 128;
        endPaleness();
        gather(control, pale);
        display(pale, half);
        Scheduler::schedule(bind(this, &Taps::endPaleness), float(time / 1000));
    }
    void endPaleness(float = 0) {
        Scheduler::unschedule(bind(this, &Taps::endPaleness));
        display(std::exchange(pale, {}), 255);
    }
    // Called each frame after a tap that has sent a request, until that is answered.
    void lookForAnswer(float) {
        if (showWaiting()) return;
        Scheduler::unschedule(bind(this, &Taps::lookForAnswer));
        if (waiting.isPale) endPaleness();
        waiting = {};
    }
    // Makes the control pale if the answer is slow. Returns false once the player doesn't wait any more.
    bool showWaiting() {
        auto& path = waiting.path;
        if (!LastTap::isUnanswered(waiting.request) || path.back().hasNextRow()) return false;
        if (waiting.isPale) return !path.back().isGone();
        // Windows with a question close at the tap, and may open again for something else.
        waiting.hasClosed |= path.back().isGone();
        if (!pale.empty() || waiting.since > ago(DoubleTap)) return true;
        // In place of a button whose window has closed, the button that had opened this window becomes pale.
        if (waiting.hasClosed) path.pop_back();
        while (!path.empty() && path.back().isGone())
            std::erase_if(path, [closed = path.back().window](auto& tap) { return tap.window == closed; });
        if (path.empty()) return false;
        constexpr double longest = 60'000;
        waiting.isPale = true;
        makePale(path.back().control, longest);
        return true;
    }
    // Called each frame after a tap on a final control. If it then shows something new, such as the price of
    // the next level, it becomes pale at once, before the player taps it in vain.
    void lookForNews(float) {
        const double left = reaction.begun - ago(LongestTapPause);
        const bool isNew = reaction.control && reaction.control->shownSince() > reaction.begun;
        if (isNew && left > 0) makePale(reaction.control, left);
        if (isNew || left <= 0) Scheduler::unschedule(bind(this, &Taps::lookForNews));
    }
};

Taps& taps() {
    static auto* taps = new Taps;  // outlives the controls that it remembers
    return *taps;
}

}  // namespace

void LastTap::watch() {
    constexpr bool swallows = true;  // no control gets the taps that `touchBegan` claims
    TouchDispatcher::add(&taps(), BeforeAll, swallows);
}

bool LastTap::isRepeat(const Touch& touch, const D_Control& control) {
    if (touch.getId() == NoFinger) return false;
    if (taps().quick.goesOn && control.IsToggle()) return true;
    if (control.IsFinal() && taps().expected != &control) return taps().isInHaste(control);
    return taps().quick.hasBegunBefore(control.shownSince());
}

void LastTap::handle(D_Control* control, D_TableView* list, const std::function<void()>& react) {
    const double now = Time::now();
    taps().latest.time = now;
    taps().hasReaction = true;
    const Taps::Reaction tapped{.control = control,  // weak: the reaction may delete it
                                .list = list,
                                .rows = list ? list->items().size() : 0,
                                .begun = now,
                                .ended = now,
                                .window = windowOf(control)};
    taps().reaction = tapped;
    auto& path = taps().path;
    const double since = control->shownSince();
    const auto hasShown = [since](const auto& tap) { return tap.hasShown(since); };
    const auto opener = std::find_if(path.rbegin(), path.rend(), hasShown);
    if (opener != path.rend())
        path.erase(opener.base(), path.end());
    else if (!path.empty() && path.back().window == tapped.window)
        path.pop_back();  // the control was enabled later than its window was opened, such as "-" after "+"
    else
        path.clear();
    if (control->IsFinal()) Scheduler::schedule(bind(&taps(), &Taps::lookForNews));
    const int before = lastRequest();
    react();
    taps().reaction.ended = Time::now();
    path.push_back(taps().reaction);
    if (lastRequest() == before) return;
    if (taps().waiting.isPale) taps().endPaleness();
    taps().waiting = {.path = path, .request = lastRequest(), .since = now};
    Scheduler::schedule(bind(&taps(), &Taps::lookForAnswer));
}

void LastTap::ignored(D_Control* control) {
    taps().latest.time = Time::now();
    if (control->IsFinal()) taps().makePale(control, milliseconds(LongestTapPause));
}

void LastTap::expectNext(D_Control* control) { taps().expected = control; }

bool LastTap::isDoubleTap() { return taps().quick.goesOn && taps().latest.time > ago(DoubleTap); }

bool LastTap::hurriesSince(double time) { return taps().hurriesSince(time); }
