// Turns a card over.
#pragma once

#include <functional>

class D_Control;

// `from` narrows to nothing, then `to` widens in its place. `turned` is called when `to` begins to widen.
void flipCard(D_Control* from, D_Control* to, std::function<void()> turned = {});
