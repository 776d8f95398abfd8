// Shared by the screens of pets: their pictures, and the cards that they need for the next level.
#pragma once

#include <cstdint>
#include <string>

class D_Canvas;
class Hero;
struct T_HeroInfo;

// Fills "Img", "Name" and "Bg" of a card. The picture is grey if the player doesn't have the pet.
void showPet(D_Canvas* card, const T_HeroInfo& kind, bool owned);
// The cards that a pet has and needs for its next level. At level 1, the pet itself counts as a card.
struct PetCardCount {
    static constexpr int HighestLevel = -1;  // value of `needed` if there is no next level
    int held, needed;
    int percent() const;  // 100 at most; 0 at the highest level
    bool areEnough() const { return percent() >= 100; }
};
PetCardCount petCards(const Hero& pet);
// Whether any pet that hatches from eggs still needs cards for its higher levels.
bool anyPetNeedsCards();
// Shows a pet's cards. Returns whether they are enough for its next level.
bool showPetCards(D_Canvas* canvas, const Hero& pet);
// Shows the hero whom a pet follows in "Img" and "Lvl"; null hides the canvas.
void showPetsHero(D_Canvas* canvas, const Hero* hero);
