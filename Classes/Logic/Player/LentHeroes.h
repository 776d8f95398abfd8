// Heroes who are lent to the player for one battle, such as a newcomer's first. His own heroes don't take
// part in it.
#pragma once

#include <cstdint>
#include <vector>

class Hero;

namespace LentHeroes {

// The heroes have to be objects that are deleted in the main city (`keepUntilHome`). They are also forgotten
// there.
void lend(std::vector<Hero*> heroes);
const std::vector<Hero*>& all();
// Returns the hero who fights under this id: if heroes are lent, one of them, else one of the player's own.
Hero* findFighter(uint32_t id);

}  // namespace LentHeroes
