// Places for more heroes: the altar gives some, and a few can be bought.
#pragma once

class FormBase;

namespace HeroPlaces {

bool canBuy();
// Returns whether `heroes` places are free. If not, it offers another place. If no more can be bought, it
// says so, and OK leads back to the screen or to the player's heroes.
enum ThenTo { Screen, Heroes };
bool ensureFree(int heroes, FormBase* screen, ThenTo then = Screen);

}  // namespace HeroPlaces
