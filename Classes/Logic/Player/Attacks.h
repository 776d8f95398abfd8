// The player's ways out to other towns.
#pragma once

void InstallAttacks();
