// Who taps a question twice has answered it once. Its button is gone by the second tap, which goes no further:
// the town or the window behind it doesn't hear of it.
#pragma once

class D_Control;

void keepSecondTap(const D_Control* button);

// Nor does what rises under his finger, such as a menu. It has to be expected before: from then on somebody
// remembers where fingers come down.
void expectSecondTap();
void keepSecondTapFrom(const D_Control* risen);
