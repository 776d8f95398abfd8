// Who comes to a defence, as the servers or a video name it.
#pragma once

#include "Classes/Battle/BattleHub.h"

// Twice as many as the largest army of the tables: each of them looks for his way in every frame.
constexpr size_t MostMonsters = 1'000;

// The world boss's, of the tables. It never leaves by itself: the attack ends so many frames after its last wave. Like
// the waves, that is an AI frame.
const std::vector<DefenceWave>& legionWaves();
constexpr int LegionStays = 486;

// They come with the wave of that frame. False when so many come altogether that somebody has made them up.
bool addMonsters(std::vector<DefenceWave>& waves, uint16_t frame, const DefenceWave::Soldiers& soldiers);
bool addMonsters(std::vector<DefenceWave>& waves, uint16_t frame, const DefenceWave::Heroes& heroes);
