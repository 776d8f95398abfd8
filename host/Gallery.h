// What the engine can draw, on one screen: ./run --gallery
#pragma once

#include <memory>

#include "engine/scene/Host.h"

std::unique_ptr<engine::Application> makeGallery();
