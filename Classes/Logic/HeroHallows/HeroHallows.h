// Relics: what has to be done before each can be unlocked, which heroes carry them, and their upgrades.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Classes/Platform/base/Signal.h"

struct T_Hallow;

namespace HeroHallows {

// Conditions for unlocking a relic, by "UnlockId".
enum Condition {
    DungeonStars = 1,        // all stars in stage `UnlockNumber` of the dungeons
    DefensiveProgress = 2,   // night `UnlockNumber` defended
    HeroBattleProgress = 3,  // a hero invasion won at level `UnlockNumber`
    BattlePower = 4,         // a battle power of `UnlockNumber`
    ConditionEnd
};
struct Requirement {
    std::function<bool(int32_t number)> isMet;
    std::function<void()> go;
};
void on(Condition condition, Requirement way);
bool isMet(const T_Hallow& hallow);
void go(const T_Hallow& hallow);

inline Signal<> changed;        // the player's relics, or the heroes who carry them, may have changed
inline Signal<uint8_t> raised;  // a relic was upgraded: its new equipment id
inline Signal<> raiseRefused;
inline Signal<uint8_t> unlocked;

// The equipment ids of the player's relics.
std::vector<uint8_t> owned();
std::vector<uint32_t> carriers(uint8_t equipment);

void requestInfo();
void requestEquip(uint8_t equipment, const std::vector<uint32_t>& heroes);
bool requestLevelUp(uint8_t equipment);
void requestUnlock(uint8_t hallow);
// Gives a relic to one hero, and takes it from another one if necessary. The values are those of the question
// AlertTakeRelic, which no screen asks at present.
void requestEquipByHero(uint8_t first, uint8_t second, uint8_t third);
void requestRecycling();

}  // namespace HeroHallows
