// The game's own battles: the kernel with the game's tables, stepped by the stage.
#pragma once

class BattleTables;

// The rows of the game's data files.
const BattleTables& gameTables();
