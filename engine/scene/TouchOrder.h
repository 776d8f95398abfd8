// Who would hear of a finger, before one comes down.
#pragma once

#include <functional>

namespace engine {

class Node;

// The first to hear of it first, until one answers true. Those who swallow keep it from all that follow.
void askInTouchOrder(const std::function<bool(Node& node, bool swallows)>& ask);

}  // namespace engine
