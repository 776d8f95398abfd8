#include "Classes/Net/NetCenter/LeagueMessages.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/NetHooks.h"

void RequestLeaguePlayer(uint32_t stage, const std::vector<int32_t>& lineup) {
    // Sends the heroes first, since the answer to the second request begins the battle.
    auto heroes = request<MSG_REQUEST_PROTECTOR_LINEUP>();
    heroes.state = StateLeague;
    std::copy_n(lineup.begin(), std::min(lineup.size(), MostLeagueHeroes), heroes.heroes);
    send(heroes);
    auto m = request<MSG_REQUEST_LEAGUEPLAYER>();
    m.userId = me();
    m.stage = stage;
    send(m);
}
