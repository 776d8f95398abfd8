// Small tasks, most of them outside the game, whose rewards can be taken once: rating the game, following its
// pages, linking the account. The server stores which are done.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Platform/base/Signal.h"

class CashRewards {
public:
    static inline Signal<> changed;  // the status of the tasks, or the invitation

    // `outsideTasks` in CashRewardList.cpp has what the player does for each.
    enum Task {
        Praise = 0,  // in the store, or on a page of the maker
        RateInStore = 1,
        BuySparks = 2,
        OfferWall = 3,  // offers of advertisers, which pay sparks by themselves
        SeeEvents = 4,
        ReadNews = 5,
        LinkAccount = 6,
        InviteFriends = 7,
        Rate = 8,  // is never listed
        VideoOffers = 9,
        OtherGames = 10,
        BringBackFriends = 11,
        FollowPictures = 12,
        TaskCount
    };
    enum Status { Open = 0, Done = 1, Taken = 2 };  // `Taken`: its reward was taken

    // Sets the status of all tasks. Bit k: task k is done; bit k + `MaskTasks`: its reward was taken.
    void SetCashReward(uint32_t mask);
    static constexpr int MaskTasks = 16;
    static_assert(TaskCount <= MaskTasks);
    Status GetRewardStatus(int task) const;

    // These notify the server, whose answer changes the status.
    void CompletedCashReward(int task) const;  // reports a task as done
    void GainCashReward(int task) const;       // takes the task's reward
    // Reports a task as done, unless this function has already reported it.
    void tellDone(int task);

    // The text that invites old friends to return; nothing while there is no such event.
    const std::optional<std::string>& invitation() const { return m_invitation; }
    void setInvitation(std::optional<std::string> text);

private:
    uint32_t m_mask = 0, m_told = 0;  // `m_told`: tasks that `tellDone` has reported, a bit for each
    std::optional<std::string> m_invitation;
};

extern PerAccount<CashRewards> cashRewards;
