// What the screens of pets share: pictures by quality, and how far a pet is from its next level.
#pragma once

#include <cstdint>
#include <string>

class D_Canvas;
class Hero;
struct T_HeroInfo;

// "Img", "Name" and "Bg" of a card; grey for one that the player doesn't have.
void showPet(D_Canvas* card, const T_HeroInfo& kind, bool owned);
// Towards the next level. The first one counts the pet itself.
struct PetCardCount {
    int held, needed;  // below 0: nobody knows
    int percent() const;
};
PetCardCount petCards(const Hero& pet);
// Whether one of those out of an egg has too few of them for all its levels.
bool anyPetNeedsCards();
// The percent of them.
int showPetCards(D_Canvas* canvas, const Hero& pet);
// The hero whom it follows, in "Img" and "Lvl"; nobody hides the canvas.
void showPetsHero(D_Canvas* canvas, const Hero* hero);
