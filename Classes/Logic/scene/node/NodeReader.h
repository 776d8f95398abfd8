// Reads the description files of nodes. If a file is missing or broken, the description has no statuses.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"

// `inverseScale` converts lengths in the files, which are for the map's scale, to pixels of the pictures.
void readNodeDescription(NodeInfo& info, float inverseScale);

// Returns the name under which a picture of a map or node is packed.
std::string GetFileName(const std::string& picture);
