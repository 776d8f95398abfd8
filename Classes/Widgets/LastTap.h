// Ignores taps that can't be meant for what is on the screen now. Taps that follow each other in one place
// belong together: they are meant for what was there at first.
//
// The second tap of a double tap is meant for the control of the first one, and not for what has appeared
// since. It is ignored if that control is gone or can't be tapped any more, or if it would undo the first
// tap.
//
// A player who taps on to hurry what he sees, with one thumb or two, mustn't pay by mistake: final controls
// (D_Control::IsFinal) that appear meanwhile, such as a price at the end of an animation, ignore most taps
// until he pauses. One that has ignored a tap is pale until then.
//
// A control whose tap has sent a request is pale, too, if the answer is slow: the player sees that his tap counts.
// If its window has closed by then, the control that had opened the window is pale.
#pragma once

#include <functional>

#include "engine/base/Thumb.h"
#include "engine/base/Time.h"

class D_Control;
class D_TableView;

namespace engine {
class Touch;
}

// Remembers since when a control has been there for the player: only a tap that began later can be meant for
// it. A short absence doesn't count, as when a button is disabled until the server answers.
class Presence {
public:
    void note(bool isThere) {
        if (isThere == m_isThere) return;
        m_isThere = isThere;
        const double now = engine::Time::now();
        if (!isThere)
            m_leftAt = now;
        else if (now - m_leftAt >= 1000 * engine::ReactionTime)
            m_since = now;
    }
    // Lets the control count as having just appeared.
    void renew() { m_since = engine::Time::now(); }
    double since() const { return m_since; }

private:
    bool m_isThere = false;
    // In milliseconds, as `Time::now`.
    double m_since = 0;
    double m_leftAt = -1e9;  // long ago, so that the first appearance isn't a return
};

namespace LastTap {

constexpr int NoFinger = -1;  // a tap by the game itself, for a guide or a key: `isRepeat` is false for it

void watch();  // from now on notes touches before any control gets them

// --- For controls
// Whether a touch on the control only goes on with earlier taps, so that it has to be ignored.
bool isRepeat(const engine::Touch& touch, const D_Control& control);
// Called when a control reacts to the last touch: notes that, and calls `react`. `list` contains the control,
// or is null.
void handle(D_Control* control, D_TableView* list, const std::function<void()>& react);
// Called when the last touch is ignored: a final control is then pale until it reacts again.
void ignored(D_Control* control);

// --- Set by `Classes/UI`, for requests that change something (Classes/Net/Changes.h)
inline int (*lastRequest)() = [] { return 0; };  // number of the last one
inline bool (*isUnanswered)(int request) = [](int) { return false; };

// --- For screens and maps
// Lets a final control react to a quick tap, as for one piece of a hedge after the other. The second tap of a
// double tap is still ignored.
void expectNext(D_Control* control);
// Whether the last touch is the second tap of a double tap, or a quick third one.
bool isDoubleTap();
// Whether the player has been tapping hurriedly since before `time`, or since just after it. `time` is in
// milliseconds, as `Time::now`.
bool hurriesSince(double time);

}  // namespace LastTap
