// The heroes' championship: all players choose from the same heroes, talents and inscriptions, on a map that
// changes with the season. The player sets his line-up, and the server finds him an opponent.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChampionshipMessages.h"
#include "Classes/Platform/base/Signal.h"

struct ChampionshipMap;

// Sent to the mode's screens: what has changed.
enum class ChampionshipNews {
    Season,       // the server has sent `info`
    Time,         // a second has passed
    Bought,       // the player has bought an attempt, or a further choice for his line-up
    Searches,     // the search for an opponent begins
    NobodyFound,  // the search has ended without a match
};

class Player_HeroChampionship {
public:
    static inline Signal<ChampionshipNews> news;

    enum Status {
        Unknown = 0,
        Off = 1,     // no season
        Fights = 2,  // battles, and line-ups may be changed
        Fixed = 3,   // line-ups can't be changed any more
        Over = 4,    // the season has ended, the next one hasn't begun
    };
    Status status() const { return m_status; }
    bool IsHeroChampionshipInit() const { return m_status != Unknown; }
    bool IsHeroChampionshipOpen() const { return m_status == Fights || m_status == Fixed; }
    float phaseLeft() const { return m_phaseLeft; }  // seconds; 0 unless the championship is open
    // Seconds until the season ends; if it is over, until the next one begins.
    float seasonLeft() const { return m_seasonLeft; }
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info() const { return m_info; }
    const ChampionshipMap* ground() const;  // null if the tables don't have the season's map

    // The lists of a season, from which all players choose.
    enum Pool { Heroes = 0, Talents = 1, Inscriptions = 2 };
    std::vector<uint16_t> pool(Pool pool) const;  // ids; see `MSG_RESP_HERO_CHAMPIONSHIP_INFO`
    // The last entries of a list have to be unlocked with sparks, one by one. `entry` counts from 0.
    bool isLocked(Pool pool, int entry) const;
    static int unlockPrice(Pool pool);  // price in sparks for one entry

    void AttackChampionshipBattle();  // searches for an opponent
    void GotoEdit();                  // opens the line-up's screen on the season's map
    void ReturnHome();                // closes that screen and returns to the town

    void Update(float seconds);  // called once a second
    void RefreshDailyData();     // called when a new day begins: the player has all attempts again
    void Server_RespHeroChampionshipInfo(const MSG_RESP_HERO_CHAMPIONSHIP_INFO& message);
    void Server_RespHeroChampionshipBattle(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE& message);
    void Server_RespHeroChampionshipBuyNum(const MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM& message);

private:
    void bought(const MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM& message);  // stores what the player has bought
    int unlocked(Pool pool) const;  // how many entries of `pool` the player has unlocked
    // Counts down to 0, and then requests the season if a screen or the guide needs it.
    static void countDown(float& left, float seconds);
    static bool awaitsGuide();  // whether the guide to this mode is still to be shown
    static bool isEditing();    // whether the line-up's screen is open

    Status m_status = Unknown;
    float m_phaseLeft = 0, m_seasonLeft = 0;
    MSG_RESP_HERO_CHAMPIONSHIP_INFO m_info{};
};

extern PerAccount<Player_HeroChampionship> playerChampionship;
