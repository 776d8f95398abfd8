// The player's ways out to other towns.
#pragma once

constexpr int BattleRefused = 13;  // the alert that follows, and then the way home

void InstallAttacks();
