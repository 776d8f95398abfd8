// Places for more heroes: the altar gives some, and a few can be bought.
#pragma once

class FormBase;

namespace HeroPlaces {

bool canBuy();
// Whether there are so many. If not, the player is offered another one; when no more can be bought, he hears
// so, and his OK leads back to the screen or on to his heroes.
enum ThenTo { Screen, Heroes };
bool ensureFree(int heroes, FormBase* screen, ThenTo then = Screen);

}  // namespace HeroPlaces
