// One-time rewards for small tasks, such as rating the game. The server trusts the client that they are done.
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/CashRewardsMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

struct SmallRewards {
    // Bits from 0 on: tasks that are done. Bits from `MaskTasks` on: rewards that were taken.
    uint32_t mask = 0;
};

// Notes that a task is done, or gives its reward.
void handleTask(Account& me, const MSG_REQUEST_GAINCASHAWARD& request) {
    uint32_t& mask = me.get<SmallRewards>().mask;
    const T_CashRewardInfo* row = tables().GetCashRewardInfo(request.task);
    if (!row || request.task >= CashRewards::MaskTasks) return;
    const uint32_t done = 1u << request.task, taken = done << CashRewards::MaskTasks;
    if (!request.take) {
        mask |= done;
    } else if ((mask & done) && !(mask & taken)) {
        mask |= taken;
        earn(me, Sparks, row->Cash);
        if (request.task == CashRewards::BringBackFriends) put(me, SurpriseParcel);
    }
    me.send(MSG_RESP_GAINCASHAWARD{.mask = mask});
}

void sendInvitation(Account& me) {
    MSG_RESP_SHAREINFOSTATUS m{.isOn = 1};
    setText(m.text, "The soup is warm and your chair is free. Come back to Fogwick!");
    me.send(m);
}

}  // namespace

void InstallCashRewards() {
    on(handleTask);
    atLogin(sendInvitation);
    inRoleInfo(
        [](Account& owner, MSG_RESP_ROLEINFO& m) { m.cashReward = int32_t(owner.get<SmallRewards>().mask); });
}

}  // namespace sample
