// Small things outside the game that bring sparks once: rating it, following its pages, linking the account.
// The server keeps what was done.
#pragma once

#include <cstdint>

#include "Classes/Logic/Player/PerAccount.h"

class CashRewards {
public:
    enum Task { InviteFriend = 11, FollowPictures = 12 };
    enum Status { Open = 0, Done = 1, Taken = 2 };

    // Bit k: task k is done; bit k + 16: its reward was taken.
    void SetCashReward(uint32_t mask);
    Status GetRewardStatus(int task) const;

    // Tell the server; its answer changes the status.
    void CompletedCashReward(int task) const;
    void GainCashReward(int task) const;

private:
    uint32_t m_mask = 0;
};

extern PerAccount<CashRewards> cashRewards;

void InstallCashRewards();
