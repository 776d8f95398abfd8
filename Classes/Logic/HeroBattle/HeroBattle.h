// Heroes invade the player's town. He chooses an invader, whose army gets stronger from level to level.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/HeroBattleMessages.h"

class HeroBattle {
public:
    float nextAttempt = 0;         // seconds until the next attempt
    float nextRefresh = 0;         // seconds until the player gets free refreshes again
    int32_t cleared = 0;           // the highest level that was won
    int32_t freeRefreshes = 0;     // how often the offered heroes can still be replaced for free
    uint16_t hero = 0, level = 0;  // the invader in the current battle, and its level; 0: no battle

    // The first page has the levels of the normal heroes, the second those of the hard ones. Levels after
    // `LastOpen` can't be played yet.
    static constexpr int LevelsAPage = 12, LastOpen = 21;
    static bool isHard(int level) { return level > LevelsAPage; }
    bool isHardOpen() const { return cleared >= LevelsAPage; }  // the player may fight the hard heroes
    static int shown(int level) { return (level - 1) % LevelsAPage + 1; }  // the level's number on its page
    static int levels();  // the number of levels in the table, of both pages
    bool isOpen(int level) const { return level <= LastOpen && (level == 1 || level <= cleared + 1); }
    // The normal or the hard heroes who can invade, in the order of the table.
    static std::vector<uint16_t> roster(bool hard);

    // Adds an offer of three heroes. The offer of normal heroes arrives first, then that of hard heroes. The
    // next two offers replace both.
    void PushHeroInvade(const HeroInvadeData& offer);
    // Returns the normal or the hard offer; null until both have arrived.
    const HeroInvadeData* offer(bool hard) const {
        return m_offers.size() == Offers ? &m_offers[hard] : nullptr;
    }
    bool waits(uint16_t hero, bool hard) const;  // the hero is offered and not beaten yet
    bool isBeaten(uint16_t hero, bool hard) const;
    // `refreshing`: the message answers a refresh, which doesn't change the time until the next attempt.
    void RespHeroBattleInfo(const MSG_RESP_HERO_INVADE_INFO& info, bool refreshing);

    void clear(bool newUser);
    void tick(float seconds);

private:
    static constexpr size_t Offers = 2;

    int placeOf(uint16_t hero, bool hard) const;  // index among the three heroes; -1: not offered

    std::vector<HeroInvadeData> m_offers;  // of the normal heroes, then of the hard ones
};
extern PerAccount<HeroBattle> playerHeroBattle;
