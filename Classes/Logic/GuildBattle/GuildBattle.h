// The battle of the guilds, five in a group: during a season members attack the towns of the others. After it
// the result is shown until the next season begins.
#pragma once

#include <span>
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
    static inline Signal<> periodEnded;  // a season, or the pause after it, has ended; its data were deleted

    // --- Times
    bool IsConsortiaBattleInit() const;  // whether the server has sent the season's times
    // Whether a season runs, or the pause after one. From its end until the next times arrive, both are false.
    bool IsConsortiaBattleStart() const { return IsConsortiaBattleInit() && m_time.runs && m_left > 0; }
    bool IsConsortiaBattleNotStart() const { return IsConsortiaBattleInit() && !m_time.runs && m_left > 0; }
    // Whether the season, or the pause after it, has ended; also true while its times aren't known.
    bool IsCBClientCoolTime() const { return m_left <= 0; }
    int64_t secondsLeft() const { return m_left > 0 ? int64_t(m_left) : 0; }

    // --- Guilds that take part
    bool IsHaveCBQualification() const;  // whether the player's guild takes part; false while `info` is empty
    bool IsConsortiaBattleValid() const { return IsConsortiaBattleStart() && IsHaveCBQualification(); }
    bool isLastSeasonKnown() const { return m_last.userId; }
    bool IsLastSeasonNoRanking() const;  // also true while the last season isn't known
    bool IsLastSeasonHaveCBQualification() const;
    const MSG_RESP_CONSORTIA_BATTLE_INFO& info() const { return m_info; }
    const ConsortiaBattleOpponentConsortia* opponent(uint32_t guildId) const;  // null for other guilds
    bool isBeaten(int64_t userId) const;  // the player has beaten this member, and can't attack him again

    int attacksLeft() const;
    static int attacksMax();     // attacks of a player in a season
    bool mayBuyAttacks() const;  // whether a ticket can restore used attacks
    // The player has used a ticket: he has all his attacks again.
    void RecoverConsortiaBattleTime() { m_info.used = 0; }
    // Why the player can't attack anybody now: id of a text; 0 if a season runs, his guild takes part in it,
    // and he has attacks left.
    uint32_t refusal() const;

    // The guilds of the group, sorted by score; between two seasons, the guilds of the last season. Guilds
    // with equal scores share a place, counted from 0.
    struct Standing {
        ConsortiaBattleOpponentConsortia guild;
        int place;
    };
    std::vector<Standing> group() const;
    int bonus() const;  // the percentage by which the guild's place raises its reward; 0 without points

    // --- Ranks of the last season, for the pages that have arrived
    // Returns the page that lists the player. If it hasn't arrived, returns his guild's first known page, or
    // null.
    const MSG_RESP_CONSORTIA_BATTLE_RANK* GetSelfLastSeasonRankInfo() const;
    // Returns null if the page hasn't arrived.
    const MSG_RESP_CONSORTIA_BATTLE_RANK* GetLastSeasonRankInfo(uint32_t guildId, uint8_t page) const;
    // Returns the valid ranks of a page, of any season; they are a part of `page`.
    static std::span<const GuildBattleRank> ranksOn(const MSG_RESP_CONSORTIA_BATTLE_RANK& page);

    // --- Reports
    int newReports() const { return m_newReports; }  // ten at most
    int townsHeld() const { return m_townsHeld; }    // attacks on the guild's towns that have failed
    int townsLost() const { return m_townsLost; }    // attacks on the guild's towns that have won stars
    // Returns the reports. From now on they don't count as new.
    const std::vector<ConsortiaBattleReport>& WatchConsortiaBattleReport();

    // --- The player's prize
    uint32_t rewardHonor() const { return m_time.honor; }
    uint32_t rewardScore() const { return m_time.score; }

    // --- Requests. While the answer is awaited, those for times, scores and reports aren't sent again
    void MyRequestConsortiaBattleTime();
    void MyRequestConsortiaBattleInfo();
    void MyRequestConsortiaBattleInfoInactive();  // the last season's results, and the player's page of ranks
    void MyRequestConsortiaBattleReward();
    void MyRequestConsortiaBattleReport();

    // --- An attack
    void AttackConsortiaBattle(int64_t userId, bool revives);  // `revives`: pays to revive dead heroes first
    uint32_t storage() const { return m_storage; }             // points that stars can win

    void clear(bool newUser = true);  // deletes all data, whatever `newUser` is
    void tick(float seconds);

    // --- Handlers of the servers' messages
    void Server_RespConsortiaBattleTime(const MSG_RESP_CONSORTIA_BATTLE_TIME& message);
    void Server_RespConsortiaBattleInfo(const MSG_RESP_CONSORTIA_BATTLE_INFO& message);
    void Server_RespConsortiaBattleInfoInactive(const MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE& message);
    void Server_RespConsortiaBattleRankInactive(const MSG_RESP_CONSORTIA_BATTLE_RANK& message);
    void Server_RespConsortiaBattle(const MSG_RESP_CONSORTIA_BATTLE& message);
    void Server_RespConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message,
                                          const Battles::Fought& attack);
    // Returns true if the player has got the prize.
    bool Server_RespConsortiaBattleReward(const MSG_RESP_CONSORTIA_BATTLE_REWARD& message);
    void Server_RespConsortiaBattleReport(const MSG_RESP_CONSORTIA_BATTLE_REPORT& message);
    // `code`: a `GuildBattleRefusal`. Shows its message, if it has one. If the guild is gone or the code is
    // unknown, it closes the season's screens.
    void _handleCBError(int code);

private:
    void forgetLastSeason();

    MSG_RESP_CONSORTIA_BATTLE_TIME m_time{};
    MSG_RESP_CONSORTIA_BATTLE_INFO m_info{};
    MSG_RESP_CONSORTIA_BATTLE_INFO_INACTIVE m_last{};  // the last season
    std::vector<MSG_RESP_CONSORTIA_BATTLE_RANK> m_lastRanks;
    float m_left = 0;      // seconds until the season, or the pause after it, ends; below 0: since its end
    float m_notifyAt = 0;  // value of `m_left`, below 0, at which `periodEnded` is sent
    uint32_t m_storage = 0;
    std::vector<ConsortiaBattleReport> m_reports;
    bool m_reportsBegin = false;  // the next part of the reports replaces the old ones
    int m_newReports = 0, m_townsHeld = 0, m_townsLost = 0;
    RequestLock m_timeAsked, m_infoAsked, m_reportsAsked;
};

extern PerAccount<GuildBattle> playerGuildBattle;
