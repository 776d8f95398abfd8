// The league: a ladder of ten towns a day, attacked with heroes who stay down once they have fallen, until
// the next day or until the player begins anew.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Battle/BattleHub.h"

struct MSG_RESP_LEAGUEPLAYER;

namespace League {

constexpr int Stages = 10, MostHeroes = 15;

// What a victory brings to somebody of this power, after so many others.
LeaguePrize prizeFor(uint32_t power, int wins);
// The same of the player's next battle.
int GetLeagueRewardHonor();
int GetLeagueRewardIntegral();

int stage();                    // that comes next, from 1
std::vector<int32_t> lineup();  // whom the player has chosen, and still has

// Why a hero can't go into this battle: bit 0: enough have gone; bit 1: one of his family has.
int LeagueCheckSendHero(uint32_t hero);

// Against another town of the same stage, or for the first time.
void AttackLeague(bool refresh);
void Server_RespLeaguePlayer(const MSG_RESP_LEAGUEPLAYER& message);
void ResetLeagueHeroDeathState();

}  // namespace League
