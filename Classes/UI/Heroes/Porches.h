// Only heroes on a Hero Porch come along when the player goes out: where a new one could still sit.
#pragma once

class BaseFrame;

namespace Porches {

// A porch is free, or another one may be built.
bool haveRoom();
// To that porch, to its card in the shop, or to the Lamp while that is too small for one more.
void go(BaseFrame* from);

}  // namespace Porches
