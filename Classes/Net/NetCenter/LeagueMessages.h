// Messages about the league: ten towns, none weaker than the one before.
#pragma once

#include <vector>

#include "Classes/Net/Message.h"

constexpr size_t MostLeagueHeroes = 15;  // in a line-up

struct MSG_REQUEST_LEAGUEPLAYER {
    Head<MSG_REQUEST_LEAGUEPLAYER, 1045> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t spare[8];
    uint32_t stage;  // from 1
    uint32_t spare2;
};
static_assert(sizeof(MSG_REQUEST_LEAGUEPLAYER) == 32 && offsetof(MSG_REQUEST_LEAGUEPLAYER, stage) == 24);

struct MSG_RESP_LEAGUEPLAYER {
    static constexpr int64_t Nobody = -1;

    Head<MSG_RESP_LEAGUEPLAYER, 1046> head;
    uint8_t spare[12];
    int64_t opponent;  // a player's id, or `Nobody`
};
static_assert(sizeof(MSG_RESP_LEAGUEPLAYER) == 24);

struct MSG_RESP_LEAGUE_RESET {
    Head<MSG_RESP_LEAGUE_RESET, 1676> head;
    uint8_t refused;  // 1: the player has no League Eraser
};

// Asks for the opponent of a stage. Of `lineup`, the first `MostLeagueHeroes` will fight.
void RequestLeaguePlayer(uint32_t stage, const std::vector<int32_t>& lineup);
// Uses up a League Eraser: the player begins again with the first town.
inline void RequestLeagueReset() { sendOnce(request(1675)); }
