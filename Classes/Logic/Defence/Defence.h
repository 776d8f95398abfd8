// The player watches how his town holds: night after night against the Grumbles, five nights to a level.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_INSTANCE_INFO;

class Defence {
public:
    uint16_t held = 0;      // the highest night that was won
    uint16_t battle = 0;    // that is fought, or was swept last
    float nextAttempt = 0;  // seconds

    // What opens by it: whoever has won none begins as if the first one were behind him.
    uint16_t cleared() const { return std::max<uint16_t>(held, 1); }

    // Those beyond are drawn, but not open yet.
    static constexpr uint16_t LastOpen = 146, NightsALevel = 5;
    static uint16_t lastNight();  // of the table
    // The first night of the level that it belongs to, or that follows it.
    static uint16_t firstNightOf(int battle);
    static bool isOpen(int battle);
    // Its level lies behind the player: it can be swept.
    static bool isPassed(int battle);
    // What a level brings, by its first night.
    static const std::vector<Goods>& rewards(uint16_t firstNight);

    void AttackDefensiveBattle(uint16_t battle);
    void Server_RespInstanceInfo(const MSG_RESP_INSTANCE_INFO& message);
    void clear(bool newUser);
    void tick(float seconds);
};
extern PerAccount<Defence> playerDefence;

// What heroes have learned in the last defence is forgotten.
void ClearDefensiveHeroAddExpMap();

// The player's own town becomes the battlefield, with all who live there: for a defence, or for a hero who
// invades it.
void CreateDefensiveBattle(E_Game_State mode);
