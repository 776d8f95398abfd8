// For what goes on where a text ends: a number behind its title, a sign behind a name.
#pragma once

class D_Control;
class D_Label;

// In the direction in which the player reads: behind a text's last letter, or behind a picture. The gap is in
// units of layouts.
void placeBehind(D_Control* before, D_Control* control, float gap);

// Before a text that stands in the middle of its room: from so far in front of its first letter.
void placeBefore(D_Label* text, D_Control* control, float distance);

// So far from the side of its canvas at which the player begins to read, in units of layouts.
void placeFromStart(D_Control* control, float distance);

// Where a control rests whose X was remembered in _initUI: the layout turns for readers from right to left later.
float restingX(const D_Control* control, float remembered);
