// Friends, applications and blocked players, who is online, and the hearts that friends send each other.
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
    std::vector<Visit> pendingAnswers;  // simulated players who answer his request at `when`
    std::vector<Visit> hearts;          // hearts that he is sent at `when`
    // Hearts of today. Those in `waiting` are kept over midnight.
    std::vector<int64_t> sentTo, waiting, collectedFrom;
    int64_t day = 0;     // day of these hearts, and of `rerolls`
    uint8_t points = 0,  // points from hearts, which pay for turns of the Friendship Dial
        rerolls = 0,     // how often the dial's prizes were replaced today
        turns = 0;       // all turns of the dial so far
    // The friends' guilds and banners, as last sent to the client; see `flagOf`.
    std::map<int64_t, int32_t> flags;
    auto fields() {
        return std::tie(friends, blocked, applicants, pendingAnswers, hearts, sentTo, waiting, collectedFrom,
                        day, points, rerolls, turns);
    }
};

// Whether a player is online. Of three simulated players two always are, and one never is.
bool isOnline(const Account& who);
// Whether a player has left for good: a lost connection would have resumed by now, so others needn't wait for
// him.
bool isGone(Account& who);
bool isIn(const std::vector<int64_t>& list, int64_t userId);
// Whether one player may send another an invitation or the like. He may not if he is blocked, or has done it
// too often.
bool mayAsk(Account& me, Account& other);

}  // namespace sample
