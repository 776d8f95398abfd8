// Makes the game, for the host that runs it.
#pragma once

#include <memory>

#include "engine/scene/Host.h"

std::unique_ptr<engine::Application> makeGame();
