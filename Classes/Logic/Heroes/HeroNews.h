// Signals about changes of the player's heroes.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Platform/base/Signal.h"

class Building;

// A new hero, as the screen shows him.
struct NewHero {
    uint16_t kind = 0;
    int chips = 0;  // chips that the player gets in place of the hero
};

namespace HeroNews {

// --- New and removed heroes
inline Signal<> grown;          // a hero has learned from others, or has another star, peak level or figure
inline Signal<int32_t> leaves;  // a hero is about to be removed: his id
inline Signal<> gone;           // a hero was removed
inline Signal<> placeBought;    // the player has bought a place for heroes, or used an item for it
inline Signal<uint16_t> redeemed;  // a swap of keepsakes for a hero was made or refused: the hero's kind
inline Signal<> recruitAnswered;   // a recruitment was refused, or a special offer's draw was answered
inline Signal<> offersChanged;     // a special offer of the Calling Bell was announced, or has ended
enum class Draw { Recruit, Limited, Lottery };
inline Signal<Draw, const std::vector<NewHero>&> came;

// --- Experience, stars and talents
enum class Answer { Done, Refused };
inline Signal<> heroExpChanged;
inline Signal<> skillExpChanged;
inline Signal<> promoted;
inline Signal<Answer> awoken;
inline Signal<> peakAnswered;  // a peak level was reached, or refused
struct Talent {
    uint32_t hero;
    uint16_t talent;
    bool kept;  // false: only offered
};
inline Signal<Talent> talentCame;
inline Signal<> talentRefused;
inline Signal<Answer> talentRaised;
struct SecondTalent {
    uint32_t hero, asked;  // `asked`: the value from the request
    Answer answer;
};
inline Signal<SecondTalent> secondTalent;

// --- Posts in buildings
inline Signal<Building*> stationed;
inline Signal<Building*> towerHeroesChanged;

// --- Bonuses of families and races
inline Signal<> ownedSkinsChanged;  // skins were added or lost, or are worn or not
inline Signal<> skinsChanged;       // a skin was redeemed, or its level or wearer has changed
inline Signal<> dressedAnew;        // heroes have another kind through their skins
inline Signal<> manualExchanged;
inline Signal<> guardiansWoke;
inline Signal<> guardianRaised;  // a guardian was upgraded, or the server has refused it

}  // namespace HeroNews
