// What has become of the player's heroes, for whoever shows them.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Platform/base/Signal.h"

class Building;

// As he is shown when he comes.
struct NewHero {
    uint16_t kind = 0;
    int chips = 0;  // that came in his place
};

namespace HeroNews {

// --- Who is there
inline Signal<> grown;              // in level, stars or looks
inline Signal<int32_t> leaves;      // one of them: his id
inline Signal<> gone;               // and he has
inline Signal<> roomBought;         // for one more
inline Signal<uint16_t> fromPages;  // came for keepsakes: his kind
inline Signal<> recruitAnswered;    // also with a refusal
inline Signal<> offersChanged;      // the bell's: opened, closed, or with other terms
enum class Draw { Recruit, Limited, Lottery };
inline Signal<Draw, const std::vector<NewHero>&> came;

// --- How they grow
enum class Answer { Done, Refused };
inline Signal<> heroExpChanged;
inline Signal<> skillExpChanged;
inline Signal<> promoted;
inline Signal<Answer> awoken;
inline Signal<> peakAnswered;  // the peak, or was refused
struct Talent {
    uint32_t hero;
    uint16_t talent;
    bool kept;  // or only offered
};
inline Signal<Talent> talentCame;
inline Signal<> talentRefused;
inline Signal<Answer> talentRaised;
struct SecondTalent {
    uint32_t hero, asked;  // as the request had it
    Answer answer;
};
inline Signal<SecondTalent> secondTalent;

// --- Where they stand
inline Signal<Building*> stationed;
inline Signal<Building*> towerHeroesChanged;

// --- What all of a family or a folk gain
inline Signal<> ownedSkinsChanged;  // or went
inline Signal<> skinsChanged;       // in level, or on whom
inline Signal<> dressedAnew;        // some have become other kinds
inline Signal<> manualExchanged;
inline Signal<> guardiansWoke;
inline Signal<> guardianRaised;  // or refused

}  // namespace HeroNews
