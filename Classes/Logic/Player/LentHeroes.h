// Heroes who help out in one battle, such as a newcomer's first. They go alone, and aren't the player's.
#pragma once

#include <cstdint>
#include <vector>

class Hero;

namespace LentHeroes {

// Their records belong to the game's object cache, and are forgotten back in the main city.
void lend(std::vector<Hero*> heroes);
const std::vector<Hero*>& all();
// Who goes into the battle under this id: one of them, or one of the player's own.
Hero* findFighter(uint32_t id);

}  // namespace LentHeroes
