// What the files of this folder share.
#pragma once

#include <cstdint>

constexpr uint16_t OrderedSound = 159;  // played when the player orders work on a building

// Whether the player can have one more building of a kind. `ordered`: how many buildings he has just ordered,
// which the town doesn't contain yet.
bool mayHaveMoreHouses(uint16_t kind, int ordered = 0);

// --- Called by `InstallHome`

void InstallSoldiers();
void InstallTraining();
void InstallBuildingJobs();
void InstallBuildingAnswers();
void InstallBuilders();
