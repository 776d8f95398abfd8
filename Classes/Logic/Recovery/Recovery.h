// The rewards that the player has missed on days without playing. He gets half of them for free, or all of
// them for sparks.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/RecoveryMessages.h"
#include "Classes/Platform/base/Signal.h"

class Recovery {
public:
    static inline Signal<> changed;

    enum Room { Fits, ResourceFull, NoCell, StackFull };

    const std::vector<ResourcesBackReward>& offers() const { return m_offers; }
    // `activity` is a `MissedActivity`. `half`: only half of its rewards, which is free.
    const ResourcesBackReward* offer(int activity) const;  // the first one for this activity; null: none
    // Returns the first thing for which the player has no room: a resource, or the item in his bag.
    Room CheckResFullState(int activity, bool half) const;
    // Whether the stores can't hold all coins or dew. The player may collect them all the same, although
    // `CheckResFullState` returns `ResourceFull`.
    bool exceedsStores(int activity, bool half) const;

    void Server_RespInfo(const MSG_RESP_RESOURCEBACK_INFO& message);
    void Server_RespGet(const MSG_RESP_RESOURCEBACK_GET& message);

private:
    std::vector<ResourcesBackReward> m_offers;
};

extern PerAccount<Recovery> recovery;

void RequestResourceRecoveryInfos();
// Takes half of the rewards, for free, or all of them, for sparks.
void RequestGetResourceRecovery(int activity, bool half);
