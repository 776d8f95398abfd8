// The league: ten towns a day, one after the other. Heroes who have died can't fight again until the next
// day, or until the player starts again from the first town.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"

namespace League {

constexpr int Stages = 10;                         // the number of towns
constexpr int MostHeroes = int(MostLeagueHeroes);  // in the line-up

// The prize for a victory, with 0 as its `searches`. It grows with the player's battle power, and with his
// `wins` since the first town.
LeaguePrize prizeFor(uint32_t power, int wins);
// The prize for the player's next victory.
int GetLeagueRewardHonor();     // ribbons
int GetLeagueRewardIntegral();  // league points

int stage();                    // number of the next town, from 1; above `Stages`: none is left
std::vector<int32_t> lineup();  // the chosen heroes whom the player still has

// Why a hero can't join the battle that is shown, in the league or against the world boss: bits of
// `HeroRefusal` (BattleHub.h).
int LeagueCheckSendHero(uint32_t hero);

// Searches for the town of the next stage, and attacks it. `AnotherTown`: in place of the one that was found,
// which uses up one of the day's searches.
enum Search { NextTown, AnotherTown };
void AttackLeague(Search search);
void Server_RespLeaguePlayer(const MSG_RESP_LEAGUEPLAYER& message);
void ResetLeagueHeroDeathState();  // revives all heroes who have died in the league

}  // namespace League
