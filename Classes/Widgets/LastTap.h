// Taps that follow each other in one place belong together: they are for what was there at first.
//
// The second half of a double tap is for what the first one was on, and not for what has come up since. Nobody hears it
// once that has gone or can't be tapped any more, or when it would undo the first one.
//
// Who taps on to hurry what he sees pays for nothing: what is final, such as a price at the end of a show, hears him
// only once he has paused, and is pale until then.
#pragma once

#include <functional>

class D_Control;
class D_TableView;

namespace engine {
class Touch;
}

// It has tapped, and dragged nothing.
bool hasOnlyRolled(const engine::Touch& touch);

namespace LastTap {

constexpr int NoFinger = -1;  // the game itself taps, for a guide or a key: it means what it taps

void watch();  // from now on fingers are noticed
// The control has heard the finger that was noticed last, and does this.
void of(D_Control* control, D_TableView* list, const std::function<void()>& does);
// Whether a finger that comes down on the control only goes on with what another one was for.
bool goesOnWith(const engine::Touch& touch, const D_Control& control);
void ignoredBy(D_Control* control);  // such a finger, and shows until when it rests
// The next of a row, as of pieces of a hedge: a quick tap is meant, too, unless it is the second half of a double tap.
void expectNext(D_Control* control);
// Whether the finger on a map is the second half of a double tap, or a quick third one.
bool isSecond();
// Whether the finger that has come down taps on in its place since before that time.
bool goesOnSince(double time);
// Whether that finger drags something down, as one pulls a lever.
bool pullsDown();

}  // namespace LastTap
