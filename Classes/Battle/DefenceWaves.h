// The waves of monsters in defence battles.
#pragma once

#include "Classes/Battle/BattleHub.h"

// A limit, since each monster searches its own path: at least twice the largest army that a player can have.
constexpr size_t MostMonsters = 1'000;

// The waves of the world boss's legion, from the tables. The attack ends at the latest `LegionStays` frames
// after the last wave. That frame has to be an AI frame, since the end isn't checked in others.
const std::vector<DefenceWave>& legionWaves();
constexpr int LegionStays = 486;

// Adds monsters to the wave of a frame. False if the battle would have more than MostMonsters.
bool addMonsters(std::vector<DefenceWave>& waves, uint16_t frame, const DefenceWave::Soldiers& soldiers);
bool addMonsters(std::vector<DefenceWave>& waves, uint16_t frame, const DefenceWave::Heroes& heroes);
