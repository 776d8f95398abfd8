// Reads binary descriptions of nodes: packed animations, walking figures, preformed nodes. If a file is
// missing or damaged, the description has neither statuses nor entries.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"

void readNodeData(NodeInfo& info);  // may change the node's Type
void readRoleData(NodeInfo& info);
void readPreformData(NodeInfo& info);
