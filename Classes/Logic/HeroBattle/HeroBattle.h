// Heroes invade the player's town, one of three whom he chooses, with followers that grow from level to level.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/HeroBattleMessages.h"

class HeroBattle {
public:
    float nextAttempt = 0, nextRefresh = 0;  // seconds
    int32_t cleared = 0;                     // the highest level that was won
    int32_t freeRefreshes = 0;
    uint16_t hero = 0, level = 0;  // who invades now

    static constexpr int LevelsAPage = 12, LastOpen = 21;
    static bool isHard(int level) { return level > LevelsAPage; }
    static int shown(int level) { return (level - 1) % LevelsAPage + 1; }  // both pages count from 1
    static int levels();                                                   // of the table
    bool isOpen(int level) const { return level <= LastOpen && (level == 1 || level <= cleared + 1); }
    // Who can come at all, in the table's order.
    static std::vector<uint16_t> roster(bool hard);

    // First the normal offer, then the hard one. Another pair takes their place.
    void PushHeroInvade(const HeroInvadeData& offer);
    // Null before the server has said who waits.
    const HeroInvadeData* offer(bool hard) const { return m_offers.size() == 2 ? &m_offers[hard] : nullptr; }
    bool waits(uint16_t hero, bool hard) const;  // to be beaten
    bool isBeaten(uint16_t hero, bool hard) const;
    // While a refresh is under way, the time until the next attempt stays as it was.
    void RespHeroBattleInfo(const MSG_RESP_HERO_INVADE_INFO& info, bool refreshing);

    void clear(bool newUser);
    void tick(float seconds);

private:
    int placeOf(uint16_t hero, bool hard) const;  // -1: he isn't there

    std::vector<HeroInvadeData> m_offers;
};
extern PerAccount<HeroBattle> playerHeroBattle;
