// The heroes' championship: all players choose from the same heroes, talents and inscriptions, on a map that
// changes with the season. The player sets his line-up, and the server finds him an opponent.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChampionshipMessages.h"
#include "Classes/Platform/base/Signal.h"

struct ChampionshipMap;
struct ChampionshipSegment;

// Sent to the mode's screens: what has changed.
enum class ChampionshipNews { Season, Time, Bought, Searches, NobodyFound };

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
    float phaseLeft() const { return m_phaseLeft; }
    float seasonLeft() const { return m_seasonLeft; }
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info() const { return m_info; }
    const ChampionshipMap* ground() const;  // null if the tables don't have the season's map

    // The lists of a season, from which all players choose.
    enum Pool { Heroes = 0, Talents = 1, Inscriptions = 2 };
    std::vector<uint16_t> pool(Pool pool) const;
    // The last entries of a list have to be unlocked with sparks, one by one.
    bool isLocked(Pool pool, int entry) const;
    static int unlockPrice(Pool pool);

    void AttackChampionshipBattle();  // searches for an opponent
    void ReturnHome();                // closes the line-up's screen and returns to the town
    void GotoEdit();

    void Update(float seconds);
    void RefreshDailyData();
    void Server_RespHeroChampionshipInfo(const MSG_RESP_HERO_CHAMPIONSHIP_INFO& message);
    void Server_RespHeroChampionshipBattle(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE& message);
    void Server_RespHeroChampionshipBuyNum(const MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM& message);

private:
    void bought(const MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM& message);
    int unlocked(Pool pool) const;  // how many entries of `pool` the player has unlocked
    void countDown(float& left, float seconds);
    static bool wantsNews();
    static bool isEditing();

    Status m_status = Unknown;
    float m_phaseLeft = 0, m_seasonLeft = 0;
    MSG_RESP_HERO_CHAMPIONSHIP_INFO m_info{};
};

extern PerAccount<Player_HeroChampionship> playerChampionship;
