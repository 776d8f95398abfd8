// Relics: what each waits for before it can be unlocked, who carries it, and how it is raised.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Classes/Platform/base/Signal.h"

struct T_Hallow;

namespace HeroHallows {

// What a relic waits for, by "UnlockId". The feature that knows installs its row.
enum Condition { DungeonStars = 1, DefensiveProgress = 2, HeroBattleProgress = 3, BattlePower = 4 };
struct Requirement {
    std::function<bool(int32_t number)> isMet;
    std::function<void()> go;
};
void on(Condition condition, Requirement way);
bool isMet(const T_Hallow& hallow);
void go(const T_Hallow& hallow);

inline Signal<> changed;        // who has which, and who carries them
inline Signal<uint8_t> raised;  // what it is now; 0: refused
inline Signal<uint8_t> unlocked;

// The equipment ids that the player has.
std::vector<uint8_t> owned();
std::vector<uint32_t> carriers(uint8_t equipment);

void requestInfo();
void requestEquip(uint8_t equipment, const std::vector<uint32_t>& heroes);
bool requestLevelUp(uint8_t equipment);
void requestUnlock(uint8_t hallow);
// One hero gets it, from another one if need be.
void requestEquipByHero(uint8_t first, uint8_t second, uint8_t third);
void requestRecycling();

}  // namespace HeroHallows
