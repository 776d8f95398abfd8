// The player's own base.
#pragma once

#include <cstdint>

// A soldier who has just been trained, aloud.
void playTrainedSound(uint16_t soldier);

// For a barracks' queue anew.
void RequestBuildSoldierInfo(int32_t barracks);

void InstallSoldiers();
void InstallBuildingJobs();
void InstallBuilders();
