// Signals about changes of the player's heroes.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Platform/base/Signal.h"

class Building;

// A new hero, as the Calling Bell shows him.
struct NewHero {
    uint16_t kind = 0;
    int chips = 0;  // not 0: in place of the hero, the player gets so many pieces of his keepsake
};

namespace HeroNews {

// --- New and removed heroes
inline Signal<> grown;            // a hero has learned from others, or has another star, peak level or figure
inline Signal<int32_t> leaves;    // a hero is about to be removed: his id
inline Signal<> gone;             // a hero was removed
inline Signal<> placeBought;      // the player has bought a place for heroes, or used an item for it
inline Signal<> swapAnswered;     // a swap of keepsakes for a hero was made or refused
inline Signal<> recruitAnswered;  // a recruitment was refused, or a special offer's draw was answered
inline Signal<> offersChanged;    // a special offer of the Calling Bell was announced, or has ended
enum class Draw { Recruit, Limited, Lottery };          // `Limited` and `Lottery` are the special offers
inline Signal<Draw, const std::vector<NewHero>&> came;  // the heroes whom the player has drawn

// --- Experience, stars and talents
enum class Answer { Done, Refused };
inline Signal<> heroExpChanged;   // a hero has learned from books, for his level
inline Signal<> skillExpChanged;  // a hero has learned from books, for his skill
inline Signal<> promoted;         // a hero has another star
inline Signal<Answer> awakeningAnswered;
inline Signal<> peakAnswered;  // a peak level was reached, or refused
struct Talent {
    uint32_t hero;
    uint16_t talent;
    bool kept;  // false: only offered
};
inline Signal<Talent> talentCame;  // a talent was drawn for a hero, or the hero has got the drawn talent
inline Signal<> talentRefused;     // the server has refused to draw a talent, or to keep it
inline Signal<Answer> talentUpgradeAnswered;
struct SecondTalent {
    uint32_t hero, asked;  // `asked`: an `E_TalentSkill`, which was requested
    Answer answer;
};
inline Signal<SecondTalent> secondTalentAnswered;

// --- Posts in buildings
inline Signal<Building*> stationed;  // a porch or carved post has another hero, or none any more
inline Signal<Building*> towerHeroesChanged;

// --- Bonuses of families and races
inline Signal<> ownedSkinsChanged;  // skins were added or lost, or are worn or not
inline Signal<> skinsChanged;       // a skin was redeemed, or its level or wearer has changed
inline Signal<> dressedAnew;        // heroes have another kind through their skins
inline Signal<> manualExchanged;    // pieces from the manual were swapped for a hero's keepsake
inline Signal<> guardiansWoke;
inline Signal<> guardianAnswered;  // a guardian was upgraded, or the server has refused it

}  // namespace HeroNews
