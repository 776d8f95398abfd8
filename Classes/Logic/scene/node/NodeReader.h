// Reads the description files of nodes. `NodeManager` has a table of which type is read by which function.
// What a missing or broken file should contain is missing in the description.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"

void readFrames(NodeInfo& info);
void readPictures(NodeInfo& info);
void readParts(NodeInfo& info);  // of composites
void readFlights(NodeInfo& info);
void readDelayedFlights(NodeInfo& info);
void readEffect(NodeInfo& info);  // reads the steps of an effect
void readAnimatedEffect(NodeInfo& info);
void readMasks(NodeInfo& info);
void readScripts(NodeInfo& info);
void readActionLists(NodeInfo& info);
void readBeams(NodeInfo& info);
void readSwarms(NodeInfo& info);
void readChimneys(NodeInfo& info);
void readLines(NodeInfo& info);
void readParticles(NodeInfo& info);
void readSentParticles(NodeInfo& info);

// Returns the name under which a node's picture is packed.
std::string GetFileName(const std::string& picture);
