// The guardians under the Folk Moot: how many of their steps the player has passed, their daily gifts, and
// the boss of the season.
#pragma once

#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/CampMessages.h"

class Building;
class Hero;
struct MSG_RESP_ROLEINFO;
struct T_HeroCamp;

class Player_Camp {
public:
    // Whether at least one guardian is awake.
    static bool IsCampProtectorActive();
    static Building* camp();  // the Folk Moot, perhaps still without a level; null: there is none
    // Starts the guide that is due: building the Folk Moot, passing the first step, or waking a guardian.
    static void CheckCampGuide();

    // --- The steps. -1 while the server hasn't sent them
    int progress() const { return m_progress; }
    int GetAttackCampDungeonId() const;  // the next step to attack, or the last one
    bool IsCampDungeonFirstAttack(int floor) const { return m_progress == floor; }
    // Only the step that was passed last can be repeated, but not step 0.
    bool IsCampDungeonCanChallenge(int floor) const { return floor && m_progress == floor + 1; }
    void AttackCampDungeon(int floor) const;

    // --- The guardians' daily gifts. A card is an item that multiplies them
    static constexpr int NoCard = -1;
    const std::vector<CampGift>& dailyRewards() const { return m_daily; }
    void SetDailyReward(int count, const CampGift* gifts);
    bool CheckGainDailyRewardValid(int card) const;
    void GainDailyReward(int card);
    std::string GetDailyRewardRes() const;  // path of the picture of the first daily gift

    // --- The boss
    using Season = MSG_RESP_CAMP_BOSS_SEASON_INFO::State;
    using enum MSG_RESP_CAMP_BOSS_SEASON_INFO::State;
    Season season() const { return m_season; }
    float secondsLeft() const { return m_seconds; }
    // `race` counts from 1 here, not from 0 as in the message.
    const MSG_RESP_CAMP_BOSS_SEASON_INFO& seasonInfo() const { return m_info; }
    bool IsBossOpen() const { return m_season == Open && m_seconds > 0; }
    bool hasRankReward() const { return m_info.giftCount > 0; }
    void RequestGetCampBossReward() const;
    void ShowCampBoss() const;
    // In percent, how race bonuses count against the boss: for damage dealt (0), and for damage taken (1).
    int GetCampBossRepress(int side) const { return side == 0 ? m_battle.repress : m_battle.repressed; }
    // HP and attack of this hero against the boss, in percent of the usual ones; 0: unchanged.
    int GetCampBossHeroUp(const Hero& hero) const;
    const T_HeroCamp* GetBossReCamp() const;  // the race that is strong against the boss
    int GetCampBossLv(uint8_t index) const;   // `index`: the boss's level as in messages, from 0
    std::string GetStatusIcon() const;        // path of the picture for the boss's entrance

    void fill(const MSG_RESP_ROLEINFO& role);
    void Update(float seconds);
    void RefreshDailyData();
    void Server_RespUpdateCampDungeon(const MSG_RESP_UPDATE_CAMPDUNGEON& message);
    void Server_RespCampDungeonDayReward(const MSG_RESP_CAMP_DUNGEON_DAY_REWARD& message);
    void Server_RespCampBossSeasonInfo(const MSG_RESP_CAMP_BOSS_SEASON_INFO& message);
    void Server_RespCampBossRankReward(const MSG_RESP_CAMP_BOSS_BUY_INFO& message);
    void Server_RespCampBossSynInfo(const MSG_RESP_CAMP_BOSS_SYN_INFO& message);
    void Server_RespCampBossBattle(const MSG_RESP_CAMP_BOSS_BATTLE& m);
    void setRank(uint32_t rank) { m_info.rank = rank; }

private:
    enum Room { Fits, ResourceFull, BagFull };  // for a full bag, a message has been shown
    static Room _checkGetRewardValid(const std::vector<CampGift>& gifts, int factor);

    int m_progress = -1;
    std::vector<CampGift> m_daily;
    float m_askIn = 0;     // seconds until the day's new gifts are requested
    bool m_asked = false;  // requested, but not answered yet: the request is repeated
    Season m_season = Unknown;
    float m_seconds = 0;
    MSG_RESP_CAMP_BOSS_SEASON_INFO m_info{};
    MSG_RESP_CAMP_BOSS_BATTLE m_battle{};
};

extern PerAccount<Player_Camp> playerCamp;
