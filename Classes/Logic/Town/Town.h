// The player's own base.
#pragma once

#include <cstdint>

// Plays the sound of a newly trained soldier.
void playTrainedSound(uint16_t soldier);

// Requests the training queue of a barracks again.
void RequestBuildSoldierInfo(int32_t barracks);

void InstallSoldiers();
void InstallBuildingJobs();
void InstallBuilders();
