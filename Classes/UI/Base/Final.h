// What pays, attacks, ends or gives something away. A thumb in haste slides a little while it taps: there it does
// nothing then, while everywhere else letting go inside counts.
//
// Buttons tell it by their looks: a price in its dark pill, or the ground of fights or of what ends something. Where the price stands
// elsewhere, the layout says Final="1".
#pragma once

class D_Control;

bool isFinal(const D_Control* control);

// One of several that begins the fight when it is tapped again: from now on it is final. Who taps it twice to choose
// it, or slides over it, has only chosen it.
void setChosen(D_Control* control, bool chosen);

// The picture of what one pays with.
bool isPrice(const D_Control* part);
