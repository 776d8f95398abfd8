// Taps that follow each other in one place belong together. What the first one has closed or taken out of a list gets
// the second one, too, not what appears there. Who taps on to hurry what he sees pays for nothing: what is final,
// such as a price at the end of a show, hears him only once he has paused.
#pragma once

class D_Control;
class D_TableView;

namespace engine {
class Touch;
}

namespace LastTap {

constexpr int NoFinger = -1;  // the game itself taps, for a guide or a key: it means what it taps

void of(D_Control* control, D_TableView* list);  // it has heard the finger that was noticed last
// Whether a finger that comes down on the control only goes on with what another one was for.
bool goesOnWith(const engine::Touch& touch, const D_Control& control);
// The next of a row, as of pieces of a hedge: a quick tap is meant, too, unless it is the second half of a double tap.
void expectNext(D_Control* control);

}  // namespace LastTap
