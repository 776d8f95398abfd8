// The league: ten towns a day, one after the other. Heroes who have died can't fight again until the next
// day, or until the player starts again from the first town.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Battle/BattleHub.h"

struct MSG_RESP_LEAGUEPLAYER;

namespace League {

constexpr int Stages = 10, MostHeroes = 15;

// The prize for a victory of a player with this power after `wins` other victories.
LeaguePrize prizeFor(uint32_t power, int wins);
// The prize for the player's next victory.
int GetLeagueRewardHonor();
int GetLeagueRewardIntegral();  // in league points

int stage();                    // number of the next town, from 1; above `Stages`: none is left
std::vector<int32_t> lineup();  // the chosen heroes whom the player still has

// Why a hero can't join this battle: bits of `HeroRefusal` (BattleHub.h).
int LeagueCheckSendHero(uint32_t hero);

// Attacks the next town. `refresh`: searches for another town of the same stage.
void AttackLeague(bool refresh);
void Server_RespLeaguePlayer(const MSG_RESP_LEAGUEPLAYER& message);
void ResetLeagueHeroDeathState();

}  // namespace League
