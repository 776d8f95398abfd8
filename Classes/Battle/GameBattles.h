// The tables for battles in the game. GameBattles.cpp also makes the game's instances of the battle engine,
// and connects them with the map, the recorder and the server's messages.
#pragma once

class BattleTables;

// The rows of the game's data files.
const BattleTables& gameTables();
