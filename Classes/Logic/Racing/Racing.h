// The races on the Contest Green: the opponents that the server offers, the player's place in the ranking,
// and the heroes who defend it.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/RacingMessages.h"

struct Player_Racing {
    static int opensIn();              // seconds until races are open; 0: they are
    static std::string openingText();  // a text that says when races open again

    MSG_RESP_NEW_RACING_INFO info{};  // the latest opponents and reports
    int32_t rank = 0;  // the player's place, which can be newer than the one in `info`; 0: unknown
    // Further values of the opponents in `info`. A new list of opponents clears them.
    std::vector<MSG_RESP_NEW_RACING_INFO_XDATA> extras;
    MSG_RESP_NEW_RACING_DEFEND_LINEUP defence{.userId = -1};  // the saved line-up; `userId` -1: unknown
    MSG_RESP_NEW_RACING_REWARD_INFO reward{};
    bool rewardWaits = false;                      // `reward` hasn't been shown yet
    MSG_RESP_NEW_RACING_BATTLE battle{};           // the answer to the last challenge
    MSG_RESP_FRIEND_NEW_RACING_INFO friendInfo{};  // the friend against whom the player races
    // The first places of several rankings, also of other modes.
    std::map<E_FrontRankType, MSG_RESP_FRONT_RANK> fronts;

    // Null until the server has sent this ranking.
    const MSG_RESP_FRONT_RANK* GetFrontRank(E_FrontRankType board) const;
    bool hasInfo() const;  // whether `info` has arrived, and is about this player
    // How often the player can still get other opponents for free.
    int GetFreeRefreshRacing() const { return hasInfo() ? info.freeRefreshes : 0; }
    // The entry of this family's hero in the saved defence; null if he isn't in it.
    const MSG_RESP_NEW_RACING_DEFEND_LINEUP::Entry* GetRacingHeroPetInfo(int family) const;
    // The opponent's entry in `extras`; null: none.
    const NewRacingEnemyInfoXData* GetRacingEnemyPetInfo(int64_t enemy) const;
    // The opponent whom the player has challenged last; empty if he isn't in `info`.
    NewRacingEnemyInfo GetRacingEnemyInfo() const;

    // Both store the heroes who defend the player's place; `UpdateRacingHero` also sends them to the server.
    void UpdateRacingHero(MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup);
    void UpdateRacingDefHeroPos(const MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup);

    void take(const MSG_RESP_NEW_RACING_INFO& m);  // stores new opponents and reports
    void update(float seconds);                    // once a second
};
extern PerAccount<Player_Racing> playerRacing;

// For `Player::CheckRacingTime`: whether it tells the player when races open again.
constexpr bool WithoutTelling = false, TellingWhen = true;

// Returns the values of an opponent's hero. `id`: his number among the opponent's heroes. `extras`: further
// values of these heroes; null: none.
HeroSpec racerOf(const RacingHero& slot, int id, const NewRacingEnemyInfoXData* extras);

// Returns how many ribbons a lost raid costs a player with this place in the races. Half as many if the
// opponent isn't weaker, and again half as many if the player himself has chosen this opponent.
int32_t honorAtStake(int32_t rank, int64_t ownPower, int64_t enemyPower, bool hasChosenHim);
