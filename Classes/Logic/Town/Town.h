// The functions that `InstallHome` calls to install the parts of this folder.
#pragma once

#include <cstdint>

constexpr uint16_t OrderedSound = 159;  // played when the player orders work on a building

void InstallSoldiers();
void InstallTraining();
void InstallBuildingJobs();
void InstallBuilders();
