// The game as its host runs it.
#pragma once

#include <memory>

#include "engine/scene/Host.h"

std::unique_ptr<engine::Application> makeGame();
