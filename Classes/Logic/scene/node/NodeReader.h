// Reads the description files of nodes. The table in NodeManager.cpp shows which function reads which type.
// If a file is missing or damaged, the description has neither statuses, parts nor entries.
#pragma once

#include <string>

#include "Classes/Logic/scene/node/NodeInfo.h"

// --- Animations and pictures: `statuses`
void readFrames(NodeInfo& info);
void readPictures(NodeInfo& info);
void readFlights(NodeInfo& info);
void readDelayedFlights(NodeInfo& info);  // also reads an `EffectEntry` for each status

// --- Composites: `parts`
void readParts(NodeInfo& info);

// --- Effects with a list of steps: `statuses`, and an `EffectStepsEntry` for each
void readEffect(NodeInfo& info);
void readAnimatedEffect(NodeInfo& info);  // also reads a second file, which lists the effect's pictures

// --- Other types: `entries`
void readMasks(NodeInfo& info);
void readScripts(NodeInfo& info);
void readActionLists(NodeInfo& info);
void readBeams(NodeInfo& info);
void readSwarms(NodeInfo& info);
void readChimneys(NodeInfo& info);
void readLines(NodeInfo& info);
void readParticles(NodeInfo& info);

// Reads how the node flies. Its particles are described in another file, which isn't read here.
void readSentParticles(NodeInfo& info);

// Returns the name under which a node's picture is packed.
std::string GetFileName(const std::string& picture);
