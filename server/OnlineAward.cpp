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
    // If no reward is left, the answer names one that doesn't exist, and the game hides the icon. It would say
    // of a refusal that there is no room for another hero.
    const bool hasAll = !award;
    const auto result = hasAll || seconds >= uint32_t(award->Time) ? Answer::Taken : Answer::NotYet;
    if (result == Answer::Taken && !hasAll) {
        earn(me, Coins, award->Gold);
        ++stay.step;
    }
    me.send(Answer{
        .head = {}, .result = result, .step = stay.step, .isTaken = hasAll, .spare = {}, .seconds = seconds});
}

}  // namespace

void InstallOnlineAward() {
    on(1918, give);
    atLogin([](Account& me) { me.get<Stay>().since = now(); });
}

}  // namespace sample
