// The rewards that the player has missed on days without playing. He gets half of them for free, or all of
// them for sparks.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/RecoveryMessages.h"
#include "Classes/Platform/base/Signal.h"

class Recovery {
public:
    static inline Signal<> changed;  // sent when `offers` has changed

    // Whether the player has room for rewards. `NoCell` and `StackFull`: his bag has no room for the item.
    enum Room { Fits, ResourceFull, NoCell, StackFull };

    const std::vector<ResourcesBackReward>& offers() const { return m_offers; }
    // In all functions, `activity` is a `MissedActivity`.
    const ResourcesBackReward* offer(int activity) const;  // the first one for this activity; null: none
    Room CheckResFullState(int activity, MissedShare share) const;
    // Whether the stores can't hold all coins or dew. The player may collect them all the same, although
    // `CheckResFullState` returns `ResourceFull`.
    bool exceedsStores(int activity, MissedShare share) const;

    void Server_RespInfo(const MSG_RESP_RESOURCEBACK_INFO& message);
    void Server_RespGet(const MSG_RESP_RESOURCEBACK_GET& message);

private:
    std::vector<ResourcesBackReward> m_offers;
};

extern PerAccount<Recovery> recovery;

void RequestResourceRecoveryInfos();
void RequestGetResourceRecovery(int activity, MissedShare share);
