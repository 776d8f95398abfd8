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
    int status() const { return m_theme.status; }  // a `Theme::Status`
    bool isOpen() const { return status() == Theme::Open; }
    // Seconds until the theme ends, and until the box can be opened.
    double themeLeft() const { return m_themeLeft; }
    double boxLeft() const { return m_boxLeft; }

    // The rewards in the box, and whether they can be collected.
    std::vector<Goods> rewards() const;
    bool IsWishingRewardsCanGet() const { return !m_theme.boxSeconds && m_theme.rewardCount; }
    int GetCanWishingNum() const;  // wishes that are left
    static int mostWishes();       // how many wishes the player has in a theme
    int price() const;             // how many `Prop` items the next wish costs
    bool hasNews() const;          // whether the player can open the box, or make a wish

    bool IsNeedReqWishingWell() const;  // whether the window requests the theme when it opens
    void request() const;               // requests the theme
    // These functions return false if they haven't sent the request. `mark`: the number of the wish in its
    // theme.
    bool MyRequestWishing(uint8_t mark);
    bool MyRequestWishingWellRewards();

    void Server_RespWishingWellTheme(const Theme& message);
    void Server_RespWishingWellWishing(const MSG_RESP_WISHING& message);
    void Server_RespWishingWellRewards(const MSG_RESP_WISHING_WELL_REWARDS& message);
    // True if a time has just run out, so that the well has to be requested again.
    bool update(float seconds);
    void forget();  // forgets the theme, until the server sends it again

private:
    Theme m_theme{.status = Theme::Unknown};
    bool m_wasClosed = false;  // the server has closed the well since the login
    // Seconds until the theme ends, until the well opens, and until the box can be opened; 0: this time isn't
    // running.
    double m_themeLeft = 0, m_waitLeft = 0, m_boxLeft = 0;
};

extern PerAccount<WishingWell> wishingWell;

// Converts a reward of the well to goods.
Goods goodsOf(const WISHING_WELL_REWARDS_ITEM& reward);
