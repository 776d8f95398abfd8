// Shows the maps of all game states as a player first sees them, for artists: ./run --grounds. A state's
// number, typed, shows its map, and 9/32 that of state 9 on map 32; a space begins the next number.
#pragma once

#include <memory>

#include "engine/scene/Host.h"

std::unique_ptr<engine::Application> makeGroundViewer();
