// Who is whose friend in the valley, who is at home, and the hearts that they send each other.
#pragma once

#include <map>

#include "server/Account.h"

namespace sample {

struct Friends {
    explicit Friends(Account& owner);
    std::vector<int64_t> friends, blocked, applicants;
    struct Visit {
        int64_t userId = 0;
        double when = 0;
    };
    std::vector<Visit> pendingAnswers;  // whom the player has asked, and who will answer then
    std::vector<Visit> hearts;          // that are on their way to him
    // Today; a heart that waits stays.
    std::vector<int64_t> sentTo, waiting, collectedFrom;
    int64_t day = 0;
    uint8_t points = 0, rerolls = 0, turns = 0;
    std::map<int64_t, int32_t> flags;  // of their clubs, as his game was told
    auto fields() {
        return std::tie(friends, blocked, applicants, pendingAnswers, hearts, sentTo, waiting, collectedFrom,
                        day, points, rerolls, turns);
    }
};

// Neighbours come and go; some are always out when one looks for them.
bool isOnline(const Account& who);
// Another player's game has ended, and nobody need wait for him: a lost link would be back by now.
bool isGone(Account& who);
bool isIn(const std::vector<int64_t>& list, int64_t userId);
// To a team, a club or a friendship: nobody is asked by whom he has blocked, nor all the time.
bool mayAsk(Account& me, Account& other);

}  // namespace sample
