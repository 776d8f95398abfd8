// A tap is for what its owner has seen. Taps that follow each other in one place belong together: they are for what was
// there at first.
//
// The second half of a double tap is for what the first one was on, and not for what has come up since. Nobody hears it
// once that has gone or can't be tapped any more, or when it would undo the first one.
//
// Who taps on to hurry what he sees, with one thumb or two, pays for nothing: what is final (D_Control::IsFinal), such
// as a price at the end of a show, hears him only once he has paused, and is pale until then.
#pragma once

#include <functional>

#include "engine/base/Thumb.h"
#include "engine/base/Time.h"

class D_Control;
class D_TableView;

namespace engine {
class Touch;
}

// Since when something has been there for the player. What is gone for a moment, as a button is while the servers
// answer, hasn't been away.
class Presence {
public:
    void note(bool isThere) {
        if (isThere == m_isThere) return;
        m_isThere = isThere;
        const double now = engine::Time::now();
        if (!isThere)
            m_left = now;
        else if (now - m_left >= 1000 * engine::ReactionTime)
            m_since = now;
    }
    // What is there now is other than before.
    void renew() { m_since = engine::Time::now(); }
    double since() const { return m_since; }

private:
    bool m_isThere = false;
    double m_since = 0, m_left = -1e9;
};

namespace LastTap {

constexpr int NoFinger = -1;  // the game itself taps, for a guide or a key: it means what it taps

void watch();  // from now on fingers are noticed, before anybody hears them
// Whether a finger that comes down on the control only goes on with what another one was for.
bool isRepeat(const engine::Touch& touch, const D_Control& control);
// The control has heard the finger that was noticed last, and does this.
void handle(D_Control* control, D_TableView* list, const std::function<void()>& does);
void ignored(D_Control* control);  // it hasn't, and shows until when it rests
// The next of a row, as of pieces of a hedge: a quick tap is meant, too, unless it is the second half of a double tap.
void expectNext(D_Control* control);
// Whether the finger on a map is the second half of a double tap, or a quick third one.
bool isDoubleTap();
// Whether the finger that has come down taps on in its place since before that time.
bool isRepeatSince(double time);

}  // namespace LastTap
