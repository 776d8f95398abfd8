// For what goes on where a text ends: a number behind its title, a sign behind a name.
#pragma once

class D_Control;
class D_Label;

// In the direction in which the player reads; the gap is in units of layouts.
void placeBehind(D_Label* text, D_Control* control, float gap);

// So far from the side of its canvas at which the player begins to read, in units of layouts.
void placeFromStart(D_Control* control, float distance);
