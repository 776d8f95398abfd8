// Finds a Hero Porch for a new hero.
#pragma once

class BaseFrame;

namespace Porches {

// Whether a porch is free, or another one can be built at some level of the town.
bool haveRoom();
// Opens the free porch, the porch's card in the shop, or the way to upgrade the Great Lamp if that comes
// first.
void go(BaseFrame* from);

}  // namespace Porches
