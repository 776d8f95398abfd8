// Who taps a question twice has answered it once. Its button is gone by the second tap, which goes no further:
// the town or the window behind it doesn't hear of it.
#pragma once

class D_Control;

void keepSecondTap(const D_Control* button);
