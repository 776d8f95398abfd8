// The player's heroes who have fallen since the last battle began; his soldiers are `Player::lostSoldiers`.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"

extern PerAccount<std::vector<uint32_t>> lostHeroes;
