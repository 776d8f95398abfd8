// Reads the description files of display nodes. Broken or missing ones give a description without statuses.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"

// Pixel lengths in the files are written for the size in which pictures are drawn.
void readNodeDescription(NodeInfo& info, float inverseScale);

// Map and node art ships packed.
std::string GetFileName(const std::string& picture);
