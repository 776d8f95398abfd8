// Hides the controls at the edges of a map while a large window is open: names and numbers that its edge cuts
// off look broken.
#pragma once

#include <functional>

class D_Control;

// Hides a control from now on whenever a large window is open, unless a guide is running or `stays` returns
// true. Only its picture disappears: counters in it go on.
void hideBehindWindows(D_Control& part, std::function<bool()> stays = {});
// Called in every frame, and when a screen has opened or closed: the controls change in the same frame as the
// window.
void updateBehindWindows();
