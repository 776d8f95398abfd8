// The races on the Contest Green: the rivals whom the server offers, the player's place, and the heroes whom
// he has left there against others.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/RacingMessages.h"

struct Player_Racing {
    static constexpr int PerDay = 5;
    static int opensIn();  // seconds; 0: they run

    MSG_RESP_NEW_RACING_INFO info{};
    int32_t rank = 0;
    // Of them all; those of the last list go with it.
    std::vector<MSG_RESP_NEW_RACING_INFO_XDATA> extras;
    MSG_RESP_NEW_RACING_DEFEND_LINEUP defence{.userId = -1};
    MSG_RESP_NEW_RACING_REWARD_INFO reward{};
    bool rewardWaits = false;
    MSG_RESP_NEW_RACING_BATTLE battle{};
    MSG_RESP_FRIEND_NEW_RACING_INFO friendInfo{};
    std::map<E_FrontRankType, MSG_RESP_FRONT_RANK> fronts;  // the best of some boards, not only of the races'

    // Null before the server has named them.
    const MSG_RESP_FRONT_RANK* GetFrontRank(E_FrontRankType board) const;
    bool isOwn() const;
    int GetFreeRefreshRacing() const { return isOwn() ? info.freeRefreshes : 0; }
    // A hero of that family as he stands in the saved defence; null for one who doesn't.
    const MSG_RESP_NEW_RACING_DEFEND_LINEUP::Entry* GetRacingHeroPetInfo(int family) const;
    const NewRacingEnemyInfoXData* GetRacingEnemyPetInfo(int64_t enemy) const;
    // The rival against whom the last race was granted; nobody when the list doesn't hold him.
    NewRacingEnemyInfo GetRacingEnemyInfo() const;

    // Saves whoever stands there, here and at the server.
    void UpdateRacingHero(MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup);
    void UpdateRacingDefHeroPos(const MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup);

    void take(const MSG_RESP_NEW_RACING_INFO& m);
    void update(float seconds);
};
extern PerAccount<Player_Racing> playerRacing;

// One of a rival's heroes, with all that the server says about him.
HeroSpec racerOf(const RacingHero& slot, int id, const NewRacingEnemyInfoXData* more = nullptr);

// What a lost raid costs whoever has that place: more against those whom the server has picked, less against
// stronger ones.
int32_t honorAtStake(int32_t rank, int64_t ownPower, int64_t enemyPower, bool chosen);
