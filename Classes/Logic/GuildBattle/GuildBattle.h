// The season in which guilds fight each other, five in a group: for a while members attack the towns of the
// others, then its result hangs there until the next one begins.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"

namespace Battles {
struct Fought;
}

class GuildBattle {
public:
    static inline Signal<> periodEnded;  // the period: nothing is known until the next one is asked for

    // --- The clock
    bool IsConsortiaBattleInit() const;  // it is known
    bool IsConsortiaBattleStart() const { return IsConsortiaBattleInit() && m_time.runs && m_left > 0; }
    bool IsConsortiaBattleNotStart() const { return IsConsortiaBattleInit() && !m_time.runs && m_left > 0; }
    bool IsCBClientCoolTime() const {
        return m_left <= 0;
    }  // it is up, and the server says soon how it goes on
    int64_t secondsLeft() const { return m_left > 0 ? int64_t(m_left) : 0; }

    // --- Who takes part
    bool IsHaveCBQualification() const;
    bool IsConsortiaBattleValid() const { return IsConsortiaBattleStart() && IsHaveCBQualification(); }
    bool isLastSeasonKnown() const { return m_last.userId; }
    bool IsLastSeasonNoRanking() const;
    bool IsLastSeasonHaveCBQualification() const;
    const MSG_RESP_CONSORTIA_BATTLE_INFO& info() const { return m_info; }
    const ConsortiaBattleOpponentConsortia* opponent(uint32_t guildId) const;
    bool isBeaten(int64_t userId) const;

    int attacksLeft() const;
    static int attacksMax();
    bool mayBuyAttacks() const;  // with a ticket
    void RecoverConsortiaBattleTime() { m_info.used = 0; }
    // Why nobody can be attacked now: a text, 0 when somebody can.
    uint32_t refusal() const;

    // The group by its scores, that of the last period while none runs. Equal scores share a place, from 0.
    struct Standing {
        ConsortiaBattleOpponentConsortia guild;
        int place;
    };
    std::vector<Standing> group() const;
    int bonus() const;  // percent, by the own guild's place

    // --- Ranks of the last period, as far as they have come
    const MSG_RESP_CONSORTIA_BATTLE_RANK* GetSelfLastSeasonRankInfo() const;
    const MSG_RESP_CONSORTIA_BATTLE_RANK* GetLastSeasonRankInfo(uint32_t guildId, uint8_t page) const;
    static int pagesOf(const MSG_RESP_CONSORTIA_BATTLE_RANK& page) { return (page.total + 9) / 10; }
    static int rowsOf(const MSG_RESP_CONSORTIA_BATTLE_RANK& page);

    // --- Reports
    int newReports() const { return m_newReports; }
    int held() const { return m_held; }  // of the guild's towns
    int fallen() const { return m_fallen; }
    const std::vector<ConsortiaBattleReport>& WatchConsortiaBattleReport();

    // --- What waits for the player
    uint32_t rewardHonor() const { return m_time.honor; }
    uint32_t rewardScore() const { return m_time.score; }

    void MyRequestConsortiaBattleTime();
    void MyRequestConsortiaBattleInfo();
    void MyRequestConsortiaBattleInfoInactive();
    void MyRequestConsortiaBattleReward();
    void MyRequestConsortiaBattleReport();

    // --- An attack
    void AttackConsortiaBattle(int64_t userId, bool revives);
    uint32_t storage() const { return m_storage; }  // that the stars take

    void clear(bool newUser = true);
    void tick(float seconds);

    void Server_RespConsortiaBattleTime(const MSG_RESP_CONSORTIA_BATTLE_TIME& message);
    void Server_RespConsortiaBattleInfo(const MSG_RESP_CONSORTIA_BATTLE_INFO& message);
    void Server_RespConsortiaBattleInfoInactive(const MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE& message);
    void Server_RespConsortiaBattleRankInactive(const MSG_RESP_CONSORTIA_BATTLE_RANK& message);
    void Server_RespConsortiaBattle(const MSG_RESP_CONSORTIA_BATTLE& message);
    void Server_RespConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message,
                                          const Battles::Fought& attack);
    bool Server_RespConsortiaBattleReward(
        const MSG_RESP_CONSORTIA_BATTLE_REWARD& message);  // true when it has come
    void Server_RespConsortiaBattleReport(const MSG_RESP_CONSORTIA_BATTLE_REPORT& message);
    // What a refusal says, and whether the screens of the season have anything to show after it.
    void _handleCBError(int code);

private:
    void forgetLastSeason();

    MSG_RESP_CONSORTIA_BATTLE_TIME m_time{};
    MSG_RESP_CONSORTIA_BATTLE_INFO m_info{};
    MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE m_last{};
    std::vector<MSG_RESP_CONSORTIA_BATTLE_RANK> m_lastRanks;
    float m_left = 0, m_floor = 0;  // below 0 all clocks wait a little, each for another while
    uint32_t m_storage = 0;
    std::vector<ConsortiaBattleReport> m_reports;
    bool m_reportsBegin = false;  // the next part replaces the old ones
    int m_newReports = 0, m_held = 0, m_fallen = 0;
    RequestLock m_timeAsked, m_infoAsked, m_reportsAsked;
};

extern PerAccount<GuildBattle> playerGuildBattle;
