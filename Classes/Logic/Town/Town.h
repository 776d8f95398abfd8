// The player's own base.
#pragma once

void InstallHome();
void InstallSoldiers();
void InstallBuildingJobs();
void InstallBuilders();
