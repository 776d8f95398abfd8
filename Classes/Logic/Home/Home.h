// The player's own base.
#pragma once

void InstallHome();
void InstallSoldiers();
