// The map around a battle: its light, and the celebration at the end.
#pragma once

namespace BattleGround {

// Change the light to evening or to night. At night, houses shed light on the grass, except on slow devices.
void showEvening();
void showNight();

// Preloads the pictures of `celebrate`.
void preloadCelebration();
// Plays the music of victory or defeat. If the map is the battle's own, the winners cheer on it. `wasAttacked`: the
// map shows the replay of an attack on the player.
void celebrate(bool won, bool wasAttacked = false);

}  // namespace BattleGround
