// The wishing well: its current theme, the wishes that are left, and the box with the rewards.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/WishingWellTable.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/WishingWellMessages.h"

class WishingWell {
public:
    using Theme = MSG_RESP_WISHING_WELL_THEME;
    static constexpr uint16_t Prop = WishingPenny;  // the item with which wishes are paid
    static constexpr uint8_t ChosenTheme = WishingWellTable::ChosenTheme;

    const Theme& theme() const { return m_theme; }
    int status() const { return m_theme.status; }
    bool isOpen() const { return status() == Theme::Open; }
    // Seconds.
    double themeLeft() const { return m_themeLeft; }
    double boxLeft() const { return m_boxLeft; }

    // The rewards in the box, and whether they can be collected.
    std::vector<Goods> rewards() const;
    bool IsWishingRewardsCanGet() const { return !m_theme.boxSeconds && m_theme.rewardCount; }
    int GetCanWishingNum() const;  // wishes that are left
    static int mostWishes();
    int props() const;  // how many items the next wish costs
    bool hasNews() const;

    bool IsNeedReqWishingWell() const;
    void request() const;
    bool MyRequestWishing(uint8_t mark);  // `mark`: what the player wishes for
    bool MyRequestWishingWellRewards();

    void Server_RespWishingWellTheme(const Theme& message);
    void Server_RespWishingWellWishing(const MSG_RESP_WISHING& message);
    void Server_RespWishingWellRewards(const MSG_RESP_WISHING_WELL_REWARDS& message);
    // True if a time has just run out, so that the well has to be requested again.
    bool update(float seconds);
    void forget();

private:
    Theme m_theme{.status = Theme::Unknown};
    int64_t m_closedFor = 0;  // id of the user for whom the server has closed the well
    double m_themeLeft = 0, m_waitLeft = 0, m_boxLeft = 0;  // seconds
};

extern PerAccount<WishingWell> wishingWell;

// Converts a reward of the well to goods.
Goods goodsOf(const WISHING_WELL_REWARDS_ITEM& reward);
