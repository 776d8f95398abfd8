// Relics: what has to be done before each can be unlocked, which heroes carry them, and their upgrades.
//
// A relic has two kinds of ids: `hallow` is the relic itself, and `equipment` is the relic at one of its
// levels. An upgrade replaces the `equipment` that the player owns.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Classes/Platform/base/Signal.h"

struct T_Hallow;

namespace HeroHallows {

// Conditions for unlocking a relic, by "UnlockId". The sample server checks them, too: see `isEarned` in
// server/HeroHallows.cpp.
enum Condition {
    DungeonStars = 1,        // all stars in stage `UnlockNumber` of the dungeons
    DefensiveProgress = 2,   // night `UnlockNumber` defended
    HeroBattleProgress = 3,  // a hero invasion won at level `UnlockNumber`
    BattlePower = 4,         // a battle power of `UnlockNumber`
    ConditionEnd
};
struct Requirement {
    std::function<bool(int32_t number)> isMet;  // `number`: the relic's `UnlockNumber`
    std::function<void()> go;                   // opens the screen where the player can meet the condition
};
// Called at the start by the feature that a condition is about. Without this call, relics with this condition
// stay locked.
void on(Condition condition, Requirement requirement);
bool isMet(const T_Hallow& hallow);           // whether the relic's condition is met
void go(const T_Hallow& hallow);              // see `Requirement::go`
bool hasRequirement(const T_Hallow& hallow);  // whether a feature has added the relic's condition

inline Signal<> changed;          // the player's relics, or the heroes who carry them, may have changed
inline Signal<uint8_t> upgraded;  // a relic was upgraded: its new `equipment`
inline Signal<> upgradeRefused;
inline Signal<uint8_t> unlocked;  // a relic was unlocked: its `hallow`

std::vector<uint8_t> owned();                       // the player's relics, as `equipment` ids
std::vector<uint32_t> carriers(uint8_t equipment);  // ids of the heroes who carry the relic

void requestInfo();
// Lets these heroes carry the relic, and no others. Only the first six are sent.
void requestEquip(uint8_t equipment, const std::vector<uint32_t>& heroes);
bool requestLevelUp(uint8_t equipment);  // false: not sent, see `sendOnce` in Message.h
void requestUnlock(uint8_t hallow);
// Gives a relic to one hero, and takes it from another one if necessary. The values are those of the question
// AlertTakeRelic, which no screen asks at present.
void requestEquipByHero(uint8_t first, uint8_t second, uint8_t third);
// Gives all relics back for the thanks that the player has spent on them.
void requestRecycling();

}  // namespace HeroHallows
