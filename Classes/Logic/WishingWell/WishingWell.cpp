#include "Classes/Logic/WishingWell/WishingWell.h"

#include <algorithm>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/WishingWellTable.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

PerAccount<WishingWell> wishingWell;

// The servers expect the low byte of the table's version.
static uint8_t tableVersion() { return uint8_t(wishingWellTable().version); }

Goods goodsOf(const WISHING_WELL_REWARDS_ITEM& reward) {
    return {.type = reward.typeOf(reward.kind), .id = reward.id, .amount = reward.amount};
}

std::vector<Goods> WishingWell::rewards() const {
    std::vector<Goods> goods;
    for (const auto& reward : Message::entries(m_theme.rewards, m_theme.rewardCount))
        goods.push_back(goodsOf(reward));
    return goods;
}

int WishingWell::mostWishes() { return wishingWellTable().wishesPerTheme; }
int WishingWell::GetCanWishingNum() const {
    return isOpen() ? std::max(0, mostWishes() - m_theme.wishes) : 0;
}
int WishingWell::price() const { return wishingWellTable().GetWishingPropNum(m_theme.wishes); }

bool WishingWell::hasNews() const {
    return IsWishingRewardsCanGet() ||
           (GetCanWishingNum() > 0 && CItemMgr::Instance()->GetItemNumByID(Prop) >= price());
}

// --- Requests

// Nearly always true, so that the window requests the theme when it opens. False only if the well is open
// again after the server had closed it.
bool WishingWell::IsNeedReqWishingWell() const {
    const bool isOpenAgain = m_wasClosed && isOpen() && m_themeLeft > 0;
    return !isOpenAgain;
}

void WishingWell::request() const { RequestWishingWellTheme(ownId(), tableVersion()); }

bool WishingWell::MyRequestWishing(uint8_t mark) {
    if (!isOpen() || IsWishingRewardsCanGet()) return false;
    if (!RequestWishingWellWishing(ownId(), tableVersion(), mark, m_theme.theme)) return false;
    if (m_theme.wishes < mostWishes()) ++m_theme.wishes;
    return true;
}

bool WishingWell::MyRequestWishingWellRewards() {
    if (!IsWishingRewardsCanGet()) return false;
    m_theme.rewardCount = 0;
    m_theme.boxSeconds = 0;
    m_boxLeft = 0;
    RequestWishingWellRewards();
    return true;
}

// --- Messages of the server

void WishingWell::Server_RespWishingWellTheme(const Theme& message) {
    m_theme = message;
    m_themeLeft = m_waitLeft = m_boxLeft = 0;
    if (isOpen()) {
        m_themeLeft = m_theme.themeSeconds;
        // The player chooses from the catalogue, not from the wishes in the message.
        if (m_theme.theme == ChosenTheme) m_theme.extraCount = m_theme.normalCount = 0;
    }
    if (status() == Theme::Waiting) m_waitLeft = m_theme.waitSeconds;
    if (status() == Theme::Closed) {
        m_theme = {};
        m_theme.status = Theme::Closed;
        m_wasClosed = true;
    }
    if (m_theme.rewardCount) m_boxLeft = m_theme.boxSeconds;
}

void WishingWell::Server_RespWishingWellWishing(const MSG_RESP_WISHING& m) {
    if (m.result != MSG_RESP_WISHING::Granted) return request();
    m_theme.boxSeconds = m.boxSeconds;
    m_boxLeft = m.boxSeconds;
    putIntoBox(m_theme.rewards, m_theme.rewardCount, m.reward);
}

void WishingWell::Server_RespWishingWellRewards(const MSG_RESP_WISHING_WELL_REWARDS& m) {
    using Answer = MSG_RESP_WISHING_WELL_REWARDS;
    switch (Answer::Result(m.result)) {
        case Answer::Taken: return say(Texts::ThisOneIsYours);
        case Answer::Failed: return request();
    }
}

// --- Time

void WishingWell::forget() {
    m_theme = {};
    m_theme.status = Theme::Unknown;
    m_themeLeft = m_waitLeft = m_boxLeft = 0;
}

bool WishingWell::update(float seconds) {
    bool isOver = false;
    for (double* left : {&m_themeLeft, &m_waitLeft, &m_boxLeft}) {
        if (*left <= 0) continue;
        *left -= seconds;
        isOver |= *left <= 0;
    }
    if (isOver) forget();
    return isOver;
}
