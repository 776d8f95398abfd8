// All display nodes, a page at a time, for whoever draws them: ./run --nodes
// A swipe to the side, or an arrow key, turns the page; one up or down shows the next status. A number that
// is typed, with a level behind a slash or not, shows that node alone.
#pragma once

#include <memory>

#include "engine/scene/Host.h"

std::unique_ptr<engine::Application> makeNodeViewer();
