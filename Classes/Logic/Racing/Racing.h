// The races on the Contest Green: the opponents that the server offers, the player's rank, and the heroes who
// defend it.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/RacingMessages.h"

struct Player_Racing {
    static constexpr int PerDay = 5;
    static int opensIn();  // seconds until races are open; 0: they are

    MSG_RESP_NEW_RACING_INFO info{};
    int32_t rank = 0;
    // More data of the opponents in `info`. A new list clears them.
    std::vector<MSG_RESP_NEW_RACING_INFO_XDATA> extras;
    MSG_RESP_NEW_RACING_DEFEND_LINEUP defence{.userId = -1};
    MSG_RESP_NEW_RACING_REWARD_INFO reward{};
    bool rewardWaits = false;
    MSG_RESP_NEW_RACING_BATTLE battle{};
    MSG_RESP_FRIEND_NEW_RACING_INFO friendInfo{};
    // The first places of several rankings, also of other modes.
    std::map<E_FrontRankType, MSG_RESP_FRONT_RANK> fronts;

    // Null until the server has sent this ranking.
    const MSG_RESP_FRONT_RANK* GetFrontRank(E_FrontRankType board) const;
    bool isOwn() const;
    int GetFreeRefreshRacing() const { return isOwn() ? info.freeRefreshes : 0; }
    // The entry of this family's hero in the saved defence; null if he isn't in it.
    const MSG_RESP_NEW_RACING_DEFEND_LINEUP::Entry* GetRacingHeroPetInfo(int family) const;
    // The opponent's entry in `extras`; null: none.
    const NewRacingEnemyInfoXData* GetRacingEnemyPetInfo(int64_t enemy) const;
    // The opponent whom the player has challenged last; empty if he isn't in `info`.
    NewRacingEnemyInfo GetRacingEnemyInfo() const;

    // Both store the heroes who defend the player's rank; `UpdateRacingHero` also sends them to the server.
    void UpdateRacingHero(MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup);
    void UpdateRacingDefHeroPos(const MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup);

    void take(const MSG_RESP_NEW_RACING_INFO& m);
    void update(float seconds);
};
extern PerAccount<Player_Racing> playerRacing;

// Makes a hero of an opponent from the server's data.
HeroSpec racerOf(const RacingHero& slot, int id, const NewRacingEnemyInfoXData* more = nullptr);

// How many ribbons a lost raid costs a player with this rank in the races. It costs half as much if the
// opponent isn't weaker, and again half as much if the player has chosen him himself.
int32_t honorAtStake(int32_t rank, int64_t ownPower, int64_t enemyPower, bool chosen);
