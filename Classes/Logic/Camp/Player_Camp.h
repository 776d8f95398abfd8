// The camp dungeon under the Folk Moot (Folk paths on the screen): which of its floors the player has
// cleared, and his daily gifts for them. Also the boss of the season.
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
    // Starts the guide that is due: building the Folk Moot, passing the entrance, or waking a guardian.
    static void CheckCampGuide();

    // --- The floors. They count from 1, after the entrance
    static constexpr int Entrance = 0;
    int progress() const { return m_progress; }  // the first floor that isn't cleared yet; -1: unknown
    int GetAttackCampDungeonId() const;          // as `progress`; the last floor if all are cleared
    bool IsCampDungeonFirstAttack(int floor) const { return m_progress == floor; }
    // Only the floor that was cleared last can be attacked again, but not the entrance.
    bool IsCampDungeonCanChallenge(int floor) const { return floor != Entrance && m_progress == floor + 1; }
    // Sets out to the floor. If the line-up is empty or a reward doesn't fit, tells the player so instead.
    void AttackCampDungeon(int floor) const;
    static int floorInBattle();  // the floor that the player attacks
    // Returns the rewards of a `T_CampDungeonInfo`, with an `E_RewardType` as their type.
    static std::vector<Goods> floorRewards(std::vector<RewardResInfo> listed);

    // --- The guardians' daily gifts. `card`: id of an item that multiplies them, or `NoCard`
    static constexpr int NoCard = -1;
    const std::vector<Goods>& dailyRewards() const { return m_daily; }  // their types are `E_RewardType`
    void SetDailyReward(int count, const CampGift* gifts);
    // Whether the gifts can be taken. If there is no room for them, tells the player so.
    bool CheckGainDailyRewardValid(int card) const;
    void GainDailyReward(int card);         // takes the daily gifts
    std::string GetDailyRewardRes() const;  // path of the picture of the first daily gift

    // --- The boss
    using Season = MSG_RESP_CAMP_BOSS_SEASON_INFO::State;
    using enum MSG_RESP_CAMP_BOSS_SEASON_INFO::State;
    Season season() const { return m_season; }
    float secondsLeft() const { return m_seconds; }  // until `season` changes
    const MSG_RESP_CAMP_BOSS_SEASON_INFO& seasonInfo() const { return m_info; }
    int bossRace() const { return m_bossRace; }  // from 1, as in tables; 0: unknown
    bool IsBossOpen() const { return m_season == Open && m_seconds > 0; }
    // Whether the reward for the player's rank in the last season waits.
    bool hasRankReward() const { return m_info.giftCount > 0; }
    // Takes the reward for that rank. If there is no room for it, tells the player so instead.
    void RequestGetCampBossReward() const;
    // Opens the boss's page, or tells the player why it is closed to him.
    void ShowCampBoss() const;
    // In percent, how much of a hero's race bonus or race resistance counts against the boss.
    enum RaceValue { RaceBonus = 0, RaceResist = 1 };
    int GetCampBossRepress(RaceValue value) const {
        return value == RaceBonus ? m_battle.repress : m_battle.repressed;
    }
    // HP and attack of this hero against the boss, in percent of the usual ones; 0: unchanged.
    int GetCampBossHeroUp(const Hero& hero) const;
    const T_HeroCamp* GetBossReCamp() const;  // the race that is strong against the boss; null: unknown
    // Not used. `index`: the boss's level as in messages, from 0.
    int GetCampBossLv(uint8_t index) const;
    std::string GetStatusIcon() const;  // path of the picture for the boss's entrance

    // --- Events, to which the install functions connect these
    void fill(const MSG_RESP_ROLEINFO& role);  // at a login
    void Update(float seconds);                // once a second
    void RefreshDailyData();                   // on each new day
    void Server_RespUpdateCampDungeon(const MSG_RESP_UPDATE_CAMPDUNGEON& message);
    void Server_RespCampDungeonDayReward(const MSG_RESP_CAMP_DUNGEON_DAY_REWARD& message);
    void Server_RespCampBossSeasonInfo(const MSG_RESP_CAMP_BOSS_SEASON_INFO& message);
    void Server_RespCampBossRankReward(const MSG_RESP_CAMP_BOSS_BUY_INFO& message);
    void Server_RespCampBossSynInfo(const MSG_RESP_CAMP_BOSS_SYN_INFO& message);
    void Server_RespCampBossBattle(const MSG_RESP_CAMP_BOSS_BATTLE& m);
    void setRank(uint32_t rank) { m_info.rank = rank; }  // the player's rank, from a page of the ranking

private:
    // Whether there is room for `factor` times these rewards. If not, tells the player so: with the text
    // `storesFull` if it is a resource that doesn't fit.
    static bool _checkGetRewardValid(const std::vector<Goods>& rewards, uint32_t storesFull, int factor = 1);

    int m_progress = -1;
    std::vector<Goods> m_daily;
    float m_askIn = 0;     // seconds until a new day's gifts are requested; 0: no request is due
    bool m_asked = false;  // requested, but not answered yet: the request is repeated
    Season m_season = Unknown;
    float m_seconds = 0;
    MSG_RESP_CAMP_BOSS_SEASON_INFO m_info{};  // with the changes that later messages have brought
    int m_bossRace = 0;
    MSG_RESP_CAMP_BOSS_BATTLE m_battle{};  // the latest message
};

extern PerAccount<Player_Camp> playerCamp;
