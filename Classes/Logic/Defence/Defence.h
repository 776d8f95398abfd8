// The defence of the player's town against Grumbles. Its battles are called nights; five make a level.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_INSTANCE_INFO;

// Kinds of rewards for nights, and for defeated invaders.
enum E_NightReward {
    NightCoins = 0,
    NightDew = 1,
    NightExperience = 2,  // for the heroes
    NightKeepsakes = 3,
    NightSparks = 4,
    NightRibbons = 5,
    NightHero = 6,   // `amount` is the hero's kind
    NightThing = 7,  // `amount` is the item's id
    NightHeroSoul = 8,
    NightThings = 9,
};

class Defence {
public:
    uint16_t held = 0;      // the highest night that was won
    uint16_t battle = 0;    // the current night; after a sweep, the last one of its level
    float nextAttempt = 0;  // seconds

    // The highest night that counts as won: at least 1.
    uint16_t cleared() const { return std::max<uint16_t>(held, 1); }

    // Nights after `LastOpen` can't be played, even if the table has them.
    static constexpr uint16_t LastOpen = 146, NightsALevel = 5;
    static uint16_t lastNight();  // the last night in the table
    // The first night of the level that `battle` belongs to.
    static uint16_t firstNightOf(int battle);
    static bool isOpen(int battle);
    // Whether all nights of the level that `battle` belongs to are won, so that the level can be swept.
    static bool isPassed(int battle);
    // The prizes of a level, by its first night. Their types are E_NightReward.
    static const std::vector<Goods>& rewards(uint16_t firstNight);

    void AttackDefensiveBattle(uint16_t battle);
    void Server_RespInstanceInfo(const MSG_RESP_INSTANCE_INFO& message);
    void clear(bool newUser);
    void tick(float seconds);
};
extern PerAccount<Defence> playerDefence;

// Deletes the experience that heroes have gained in the last defence.
void ClearDefensiveHeroAddExpMap();

// Copies the player's own town to the battlefield, with its heroes and soldiers: for a defence, or for a
// battle against a hero who invades it.
void CreateDefensiveBattle(E_Game_State mode);
