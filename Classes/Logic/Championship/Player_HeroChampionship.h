// The heroes' championship: everybody fights with the same heroes, talents and inscriptions, on a ground that
// changes with the season. The player lays out his line-up, and the server finds him somebody to fight.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChampionshipMessages.h"
#include "Classes/Platform/base/Signal.h"

struct ChampionshipMap;
struct ChampionshipSegment;

// What its screens hear.
enum class ChampionshipNews { Season, Time, Bought, Searches, NobodyFound };

class Player_HeroChampionship {
public:
    static inline Signal<ChampionshipNews> news;

    enum Status {
        Unknown = 0,
        Off = 1,     // no season
        Fights = 2,  // and line-ups may change
        Fixed = 3,   // they may not any more
        Over = 4,    // until the next season
    };
    Status status() const { return m_status; }
    bool IsHeroChampionshipInit() const { return m_status != Unknown; }
    bool IsHeroChampionshipOpen() const { return m_status == Fights || m_status == Fixed; }
    float phaseLeft() const { return m_phaseLeft; }
    float seasonLeft() const { return m_seasonLeft; }
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info() const { return m_info; }
    const ChampionshipMap* ground() const;  // null for a season that the tables don't know

    // What the season offers: heroes, talents, inscriptions.
    enum Pool { Heroes = 0, Talents = 1, Inscriptions = 2 };
    std::vector<uint16_t> pool(Pool pool) const;
    // The last ones of a pool cost sparks, each once.
    bool isLocked(Pool pool, int entry) const;
    static int unlockPrice(Pool pool);

    void AttackChampionshipBattle();  // looks for somebody to fight
    void ReturnHome();                // from the line-up to its town
    void GotoEdit();

    void Update(float seconds);
    void RefreshDailyData();
    void Server_RespHeroChampionshipInfo(const MSG_RESP_HERO_CHAMPIONSHIP_INFO& message);
    void Server_RespHeroChampionshipBattle(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE& message);
    void Server_RespHeroChampionshipBuyNum(const MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM& message);

private:
    void countDown(float& left, float seconds);
    static bool wantsNews();
    static bool isEditing();

    Status m_status = Unknown;
    float m_phaseLeft = 0, m_seasonLeft = 0;
    MSG_RESP_HERO_CHAMPIONSHIP_INFO m_info{};
};

extern PerAccount<Player_HeroChampionship> playerChampionship;
