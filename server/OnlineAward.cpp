// Rewards for the time that a player stays in the game. At each login the time begins anew, but he goes on
// with the next reward.
#include "Classes/Data/OnlineAwardTable.h"
#include "Classes/Net/NetCenter/OnlineAwardMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

struct Stay {
    double since = 0;  // when he logged in
    uint8_t step = 0;  // the next award
};

void give(Account& me) {  // message 1918
    using Answer = MSG_RESP_GAINONLINEAWARD;
    Stay& stay = me.get<Stay>();
    const auto seconds = uint32_t((now() - stay.since) / 1'000);
    const T_OnlineAwardInfo* award = GetOnlineAwardInfo(stay.step);
    const auto result = !award                            ? Answer::Refused
                        : seconds < uint32_t(award->Time) ? Answer::NotYet
                                                          : Answer::Taken;
    if (result == Answer::Taken) {
        earn(me, Coins, award->Gold);
        ++stay.step;
    }
    me.send(Answer{
        .head = {}, .result = result, .step = stay.step, .isTaken = 0, .spare = {}, .seconds = seconds});
}

}  // namespace

void InstallOnlineAward() {
    on(1918, give);
    atLogin([](Account& me) { me.get<Stay>().since = now(); });
}

}  // namespace sample
