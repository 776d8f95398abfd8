// Rewards for the time that a player stays in the game. At each login the time begins anew, but he goes on
// with the next reward.
#include "Classes/Data/OnlineAwardTable.h"
#include "Classes/Net/NetCenter/OnlineAwardMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

struct Stay {
    double since = 0;  // when he logged in
    uint8_t step = 0;  // the next reward, from 0
};

// Gives the next reward if its time has come.
void reward(Account& me) {
    using Answer = MSG_RESP_GAINONLINEAWARD;
    Stay& stay = me.get<Stay>();
    Answer m{.result = Answer::NotYet, .seconds = uint32_t((now() - stay.since) / ms(1))};
    if (const T_OnlineAwardInfo* award = GetOnlineAwardInfo(stay.step); !award) {
        // No reward is left. After this answer, the game hides the icon; `Refused` would mean that the player
        // has no place for another hero.
        m.result = Answer::Taken;
        m.isTaken = 1;
    } else if (m.seconds >= uint32_t(award->Time)) {
        earn(me, Coins, award->Gold);
        ++stay.step;
        m.result = Answer::Taken;
    }
    m.step = stay.step;
    me.send(m);
}

}  // namespace

void InstallOnlineAward() {
    on(1918, reward);
    atLogin([](Account& me) { me.get<Stay>().since = now(); });
}

}  // namespace sample
