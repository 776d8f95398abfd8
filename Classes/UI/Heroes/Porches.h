// Finds a Hero Porch for a new hero.
#pragma once

class BaseFrame;

namespace Porches {

// Whether a porch is free, or another one can be built at some level of the town.
bool haveRoom();
// Closes `from`. Opens the free porch, or if there is none, the porch's card in the shop. If the Great Lamp
// has to be upgraded before another porch can be built, leads to the lamp.
void go(BaseFrame* from);

}  // namespace Porches
