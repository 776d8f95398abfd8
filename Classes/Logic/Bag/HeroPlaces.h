// Places for more heroes: the altar and VIP levels give some, and a few can be bought.
#pragma once

class FormBase;

namespace HeroPlaces {

bool canBuy();  // whether the player can buy another place
// Returns whether `heroes` places are free. If not, it offers the player another place. If he can't buy any
// more, a message says so, and its OK button leads back to `screen` or to his heroes.
enum ThenTo { Screen, Heroes };
bool ensureFree(int heroes, FormBase* screen, ThenTo then = Screen);

}  // namespace HeroPlaces
