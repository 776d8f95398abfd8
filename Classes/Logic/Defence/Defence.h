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
    NightThing = 7,  // a single item: `amount` is its id
    NightHeroSoul = 8,
    NightThings = 9,  // any number of an item
};

class Defence {
public:
    uint16_t highestWon = 0;    // the highest night that the player has won; 0: none
    uint16_t currentNight = 0;  // the night that is fought; after a sweep, the last one of the level
    float nextAttempt = 0;      // seconds until the player gets another attempt

    // As `highestWon`, but at least 1, since the first night always counts as won.
    uint16_t cleared() const { return std::max<uint16_t>(highestWon, 1); }
    bool isOpen(int night) const;  // whether the player can fight this night
    // Whether all nights of the level that `night` belongs to are won, so that the level can be swept.
    bool isPassed(int night) const;

    // Nights after `LastOpen` can't be played, even if the table has them.
    static constexpr uint16_t LastOpen = 146, NightsALevel = 5;
    static uint16_t lastNight();  // the last night in the table
    // The first night of the level that `night` belongs to.
    static uint16_t firstNightOf(int night);
    // The prizes of a level, by its first night. Their types are `E_NightReward`.
    static const std::vector<Goods>& rewards(uint16_t firstNight);

    bool AttackDefensiveBattle(uint16_t night);  // false if the start of the battle can't be requested now
    void Server_RespInstanceInfo(const MSG_RESP_INSTANCE_INFO& message);
    void clear(bool newUser);
    void tick(float seconds);
};
extern PerAccount<Defence> playerDefence;

// Clears the list of experience that heroes have gained in the last defence. The heroes keep the experience.
void ClearDefensiveHeroAddExpMap();

// Copies the player's own town to the battlefield, with its heroes and soldiers: for a defence, or for a
// battle against a hero who invades it. Defined in OwnTown.cpp.
void CreateDefensiveBattle(E_Game_State mode);
