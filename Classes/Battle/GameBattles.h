// The game's own battles: the kernel with the game's tables, stepped by the stage.
#pragma once

void InstallBattles();
