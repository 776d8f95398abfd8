// Friends, applications and blocked players, who is online, and the hearts that friends send each other.
#pragma once

#include <cstdint>
#include <map>
#include <tuple>
#include <vector>

#include "server/Account.h"

namespace sample {

struct Friends {
    explicit Friends(Account& owner);
    std::vector<int64_t> friends, blocked, applicants;
    struct Due {  // what a simulated player does at `when`
        int64_t userId = 0;
        double when = 0;
    };
    std::vector<Due> pendingAnswers;     // accepts the player's request to be friends
    std::vector<Due> hearts;             // sends the player a heart
    std::vector<int64_t> sentTo;         // friends to whom he has sent a heart today
    std::vector<int64_t> waiting;        // friends whose heart he can collect, also after today
    std::vector<int64_t> collectedFrom;  // friends whose heart he has collected today
    int64_t day = 0;                     // day of `sentTo`, `collectedFrom` and `rerolls`
    uint8_t points = 0,                  // points from hearts, which pay for turns of the Friendship Dial
        rerolls = 0,                     // how often the dial's prizes were replaced today
        turns = 0;                       // all turns of the dial so far
    // The friends' guilds and banners, as last sent to the client; see `flagOf`. Isn't saved.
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
