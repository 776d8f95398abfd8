// Names and numbers cut by a window's edge look broken: what stands at the edges of a map is out of sight while a
// large window is open.
#pragma once

#include <functional>

class D_Control;

// From now on. It stays where it is, for guides that point at it and for all that counts in it.
// In sight all the same as long as `stays` says so.
void hideBehindWindows(D_Control& part, std::function<bool()> stays = {});
