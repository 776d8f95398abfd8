#include "Classes/Logic/League/League.h"

#include <algorithm>
#include <cmath>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/Items.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"

namespace {

// `worth`: what the player's power adds. The servers use the same formula. Keep the order of its steps, so
// that rounding gives the same result.
int prize(double worth, int wins, int most) {
    constexpr double almostNothing = 0x1p-23;
    const double sum = worth * 0.3 * ((wins + 1) * 0.06 + 0.67) + almostNothing;
    return int(std::min(sum, double(most)));
}

LeaguePrize nextPrize() { return League::prizeFor(player().GetBattlePower(), player().leagueWins); }

bool isLeague() { return GameLogic::Instance()->GetState() == StateLeague; }

// The highest number of heroes who can fight at the same time. In the league, a higher rank allows more.
int mostHeroes() {
    constexpr int anywhere = 6;
    const T_NobilityInfo* rank = isLeague() ? player().GetNobilibyInfo() : nullptr;
    return rank ? std::max<int>(rank->LeagueHeroNum, anywhere) : anywhere;
}

// The heroes whom the player has sent and who are alive. In the league, a hero counts as soon as he was sent.
std::vector<const Hero*> fighting() {
    const SceneBattlePolicy& field = SceneBattleProcessor::Instance()->policy;
    std::vector<const Hero*> found;
    for (uint32_t id : player().battleSet.placed) {
        const Hero* hero = player().GetHeroById(id);
        if (!hero) continue;
        if ((isLeague() && !hero->fallenInLeague) || field.GetBattleHero(CampAttacker, uint16_t(id)))
            found.push_back(hero);
    }
    return found;
}

}  // namespace

LeaguePrize League::prizeFor(uint32_t power, int wins) {
    constexpr int mostHonor = 9000, mostPoints = 240;
    const uint32_t thousands = power / 1000;  // rounded down
    return {.honor = prize((std::pow(double(power), 1.5) / 10'000 + 80) * 3, wins, mostHonor),
            .points = prize(thousands * 3 + 90, wins, mostPoints)};
}
int League::GetLeagueRewardHonor() { return nextPrize().honor; }
int League::GetLeagueRewardIntegral() { return nextPrize().points; }

int League::stage() { return player().leagueWins + 1; }

std::vector<int32_t> League::lineup() { return UserLocalData::Instance()->_checkHeroIds(LocalLeague); }

int League::LeagueCheckSendHero(uint32_t id) {
    const Hero* hero = player().GetHeroById(id);
    if (!hero) return MayGo;
    const std::vector<const Hero*> sent = fighting();
    const auto isRelated = [family = hero->GetHeroInfo()->Mark](const Hero* other) {
        return other->GetHeroInfo()->Mark == family;
    };
    int reasons = MayGo;
    if (int(sent.size()) >= mostHeroes()) reasons |= EnoughHaveGone;
    if (std::ranges::any_of(sent, isRelated)) reasons |= FamilyHasGone;
    return reasons;
}

void League::AttackLeague(Search search) {
    if (player().GetBattleRequest()) return;  // the last search still runs
    if (search == AnotherTown && player().leagueAttempts) --player().leagueAttempts;
    if (Battles::setOut({BattleLeague, ChoosePlayer::Instance(), Battles::SearchSeconds}))
        RequestLeaguePlayer(uint32_t(stage()), lineup());
    if (search == NextTown) Interlude::whenCovered([] { Screens::close("LeagueFrame", false); });
}

// If an opponent was found, other messages with his town follow.
void League::Server_RespLeaguePlayer(const MSG_RESP_LEAGUEPLAYER& m) {
    if (!Battles::answered(BattleLeague)) return;
    if (m.opponent == m.Nobody) return Battles::giveUp();
    player().ClearBattleObj();
    for (int32_t id : lineup())
        if (!player().GetHeroById(uint32_t(id))->fallenInLeague)
            player().battleSet.heroes.push_back(uint32_t(id));
    ChoosePlayer::Instance()->forBattle = true;
}

void League::ResetLeagueHeroDeathState() {
    for (const auto& [id, hero] : player().GetHeroList()) hero->fallenInLeague = false;
}
