// The functions that `InstallHome` calls to install the parts of this folder.
#pragma once

void InstallSoldiers();
void InstallTraining();
void InstallBuildingJobs();
void InstallBuilders();
