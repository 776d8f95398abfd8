// Shows the maps of all game states, for artists: ./run --grounds. Type the number of a state to see its map,
// or 9/32 for state 9 on map 32. A space begins another number.
#pragma once

#include <memory>

#include "engine/scene/Host.h"

std::unique_ptr<engine::Application> makeGroundViewer();
