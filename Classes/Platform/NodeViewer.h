// Shows all display nodes, a page at a time, for artists: ./run --nodes. A swipe or an arrow key to the side
// turns the page; up or down, it shows another status. Typing a node's number, or number/level, shows that
// node alone.
#pragma once

#include <memory>

#include "engine/scene/Host.h"

std::unique_ptr<engine::Application> makeNodeViewer();
