// The wishing well: the theme that runs, the wishes that are left, and what they have brought so far.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/WishingWellMessages.h"

class WishingWell {
public:
    using Theme = MSG_RESP_WISHING_WELL_THEME;
    static constexpr uint16_t Prop = 42;       // what a wish costs
    static constexpr uint8_t ChosenTheme = 3;  // the player looks for his wish in a catalogue

    const Theme& theme() const { return m_theme; }
    int status() const { return m_status; }
    bool isOpen() const { return m_status == Theme::Open; }
    // Seconds.
    double themeLeft() const { return m_themeLeft; }
    double boxLeft() const { return m_boxLeft; }

    // What was wished for, and whether it can be taken.
    std::vector<Goods> rewards() const;
    bool IsWishingRewardsCanGet() const { return !m_theme.boxSeconds && m_theme.rewardCount; }
    int GetCanWishingNum() const;
    static int mostWishes();
    int props() const;  // for the next wish
    bool hasNews() const;

    bool IsNeedReqWishingWell() const;
    void request() const;
    bool MyRequestWishing(uint8_t mark);
    bool MyRequestWishingWellRewards();

    void Server_RespWishingWellTheme(const Theme& message);
    void Server_RespWishingWellWishing(const MSG_RESP_WISHING& message);
    void Server_RespWishingWellRewards(const MSG_RESP_WISHING_WELL_REWARDS& message);
    bool update(float seconds);  // true when something has just run out: all is to be asked for again
    void forget();

private:
    Theme m_theme{};
    int m_status = Theme::Unknown;
    int64_t m_closedFor = 0;  // whose well was closed
    double m_themeLeft = 0, m_waitLeft = 0, m_boxLeft = 0;
};

extern PerAccount<WishingWell> wishingWell;

// A reward of the well by the types of all rewards.
Goods goodsOf(const WISHING_WELL_REWARDS_ITEM& reward);
