// Tables of events and daily features: goals of the first week, recovery, ready-made chat lines, reward
// tasks, world bosses.
#pragma once

#include <set>
#include <string>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

// One step of a goal of the first week.
struct SevenDayInfo {
    uint8_t Level = 0;  // from 1
    // `Num`: the progress that the step needs. `BuildLevel`: for `GoalStores`, the level that so many stores
    // must reach. `BuildID` isn't used.
    uint16_t Num = 0, BuildID = 0, BuildLevel = 0;
    std::vector<ItemInfo> items;  // reward
    int32_t TextId = 0;
};

// A goal of the first week.
struct SevenDayVecInfo {
    // `Days`: the day on which it opens, from 1. `KindID`: a `SevenDayGoal`.
    uint16_t Days = 0, KindID = 0;
    std::vector<SevenDayInfo> tasks;  // its steps
};

// The price to get back all missed rewards of an activity, and not only half of them.
struct T_ResRecovery {
    // `ID`: the activity's number on the server + 1. `Text`: its name. `SingleCash`: credits for each missed
    // reward. `Type` isn't used.
    int32_t ID = 0, Type = 0, Text = 0, SingleCash = 0;
};

struct T_SocialChatInfo {
    int32_t ID = 0;  // category: 1 anything, 2 looks for a guild, 3 looks for members
    std::vector<int32_t> texts;
};

class EventTables {
public:
    explicit EventTables(TableRegistry& registry);

    const std::map<uint16_t, std::vector<SevenDayVecInfo>>& sevenDays();
    const SevenDayVecInfo* GetSevenDayInfo(int32_t kind);  // `kind`: a `SevenDayGoal`

    const T_ResRecovery* GetResourceRecovery(int32_t id);
    int32_t GetResourceRecoveryCash(int32_t id);

    // These functions don't read the table themselves: it has to be loaded before.
    const T_SocialChatInfo* GetSocialChatInfo(int32_t category) const { return m_chats.find(category); }
    bool IsConsortiaSeekTextId(int32_t text) const { return lists(2, text); }
    bool IsConsortiaInviteTextId(int32_t text) const { return lists(3, text); }
    bool IsValidSocialChatTextId(int32_t text) const { return m_chatTexts.contains(text); }
    // Returns a random text of the category, but not `excluded`, unless that is the only one; 0 if the
    // category is unknown or empty.
    int32_t RandomGetSocialChatTextId(int32_t category, int32_t excluded) const;

private:
    bool lists(int32_t category, int32_t text) const;

    TableRegistry& m_registry;
    std::map<uint16_t, std::vector<SevenDayVecInfo>> m_days;  // by day, from 1
    std::vector<T_ResRecovery> m_recoveries;
    Table<T_SocialChatInfo, int32_t> m_chats;
    std::set<int32_t> m_chatTexts;
};

EventTables& eventTables();

// --- Reward tasks

// A task of the Notice Board.
struct T_RewardTaskInfo {
    // `TaskId`: `MakeId` * 100 + `QuestLevel`. `MakeId`: the sort of task, on which the code depends. `Cash`:
    // credits as reward.
    uint16_t TaskId = 0, MakeId = 0, Cash = 0, HeroID = 0, ItemID = 0;
    int32_t NameID = 0, TextId = 0;
    // `QuestLevel`: 1 to 3 stars. `TaskType`: for tasks that take coins or dew; 20: coins, others: dew.
    // `Condition_Num`: the progress that the task needs, unless there is a `Condition_Rate`. `UseCash`: 1 if
    // credits can finish it.
    uint8_t QuestLevel = 0, TaskType = 0, Condition_Num = 0, UseCash = 0, HeroNum = 0, ItemNum = 0;
    // Amounts: plain numbers, or formulas that grow with the player; RewardTasks::amount calculates them.
    // `soilderId`: the kinds of soldiers that can help, separated by commas.
    std::string Condition_Rate, Gold, Honor, HeroChip, soilderId, Crystal, ImageIcon;
};

// The reward for finishing several tasks of one board.
struct T_RewardTaskCompleteInfo {
    uint16_t MakeId = 0, TaskId = 0;
    uint16_t ItemID = 0, QuestNum = 0, ItemID2 = 0;  // only the low 8 bits are read
    // `QuestNum`, `QuestNum2`: 1 if a formula is multiplied by the number of tasks. `RewardNum`: how many
    // steps the reward has. `FistReward`, `SecondReward`, `ThirdReward`: how many tasks each step needs.
    uint16_t QuestNum2 = 0, RewardNum = 0, FistReward = 0, SecondReward = 0, ThirdReward = 0;
    std::string Honor, ItemNum, ItemNum2, HeroChip;  // amounts, as in `T_RewardTaskInfo`
};

// The loading screen reads these tables: the functions below don't.
class RewardTaskTables {
public:
    explicit RewardTaskTables(TableRegistry& registry);

    const T_RewardTaskInfo* GetRewardTaskInfo(uint16_t id) const { return m_tasks.find(id); }
    // Sent with requests, so that the server knows which tasks the game has.
    int16_t rewardTaskVersion() const { return m_version; }
    // Returns the battle power that opens a place on the board, or -1 for an unknown place. `quality` is the
    // place, from 0.
    int32_t GetRTOpenPower(uint8_t quality) const;
    // These return the price in credits for use number `uses`; 0 if the table has no price.
    uint16_t GetRTQuickFinishCost(int32_t uses) const { return price(QuickFinish, uses); }
    uint16_t GetRTCleanCDCost(int32_t uses) const { return price(ClearCooldown, uses); }
    uint16_t GetRItemShopCost(int32_t uses) const { return price(RefreshShop, uses); }
    enum Use { QuickFinish, ClearCooldown, RefreshShop };
    int32_t rewardTaskUsesMax(Use use) const { return m_prices[use].most; }  // per day
    // Whether the task is to finish a number of the board's other tasks.
    bool IsExtPowerCompleteTask(uint16_t id) const { return m_completions.find(id); }
    const T_RewardTaskCompleteInfo* GetRewardTaskCompleteInfo(uint16_t id) const {
        return m_completions.find(id);
    }

private:
    bool loadTasks(const Row& root);
    bool loadCompletions(const Row& root);
    uint16_t price(Use use, int32_t uses) const;

    struct Prices {
        int32_t most = 0;
        std::map<uint8_t, uint16_t> byUses;
    };
    Table<T_RewardTaskInfo> m_tasks{Duplicates::FirstStays};
    int16_t m_version = 0;
    Prices m_prices[RefreshShop + 1];
    Table<T_RewardTaskCompleteInfo> m_completions{Duplicates::FirstStays};
    std::map<uint8_t, int32_t> m_openPower;  // by place on the board
};

RewardTaskTables& rewardTaskTables();

// --- World bosses and events

struct LegionMonster {
    uint16_t hero = 0;    // its kind
    uint16_t talent = 0;  // 0: none
    uint8_t level = 0, skillLevel = 0;
};

// A wave of attackers.
struct LegionInfo {
    // `Frame`: when it comes, in frames since the beginning of the battle (30 a second). `WaveNum`: the
    // number that is shown. `MonsterNum`: how many monsters come, of the kinds in `monsters`.
    uint16_t Frame = 0, WaveNum = 0;
    uint8_t MonsterNum = 0;
    std::vector<LegionMonster> monsters;
};

// A question of the quiz, and the texts after a right and after a wrong answer.
struct T_WB_Trick_QA {
    int32_t text = 0, Text1Id = 0, Text2Id = 0;
};

struct T_WB_Donate {
    int32_t section[2] = {};  // the smallest amount, and the most that a player can give
    float rate = 0;           // points for each unit
};

struct T_WB_Leader {
    uint8_t BossId = 0;
    // `monster`: the hero that the boss is. `BossText`, `BossText1`: short description and story. `PosX`,
    // `PosY`: map cells. `Times` isn't used.
    int32_t monster = 0, HP = 0, BossText[3] = {}, BossText1 = 0, PosX = 0, PosY = 0, Times = 0;
    std::string BossIcon;
};

struct T_WorldRewardItem {
    int32_t id = 0, count = 0;
};

struct T_WorldReward {
    int32_t from = 0, to = 0;  // the ranks that get these items, or for donations the points; `to` 0: no end
    std::vector<T_WorldRewardItem> items;
};

// The rewards of one activity.
struct T_WorldRewardInfo {
    // `itemCount`: the most items that a player can get from it.
    uint8_t Id = 0, itemCount = 0;
    std::vector<T_WorldReward> bands;
    const T_WorldReward* GetRewardByRankId(int32_t rank) const;
};

// The loading screen reads these tables: the functions below don't.
class WorldTables {
public:
    explicit WorldTables(TableRegistry& registry);

    // Ids of buildings that can stand against the boss.
    const std::set<uint16_t>& worldBosses() const { return m_bosses; }
    uint8_t worldBossChallenges() const { return m_challenges; }  // attempts per activity
    const std::vector<LegionInfo>& worldBossLegions() const { return m_legions; }
    const std::vector<T_WB_Trick_QA>& worldBossQuiz() const { return m_quiz; }
    const std::vector<uint8_t>& worldBossSpells() const { return m_spells; }
    const T_WB_Donate* GetWorldBossDonateRes(uint8_t step) const { return m_donations.find(step); }
    const T_WB_Leader* GetWorldBossLeaderRes(uint8_t boss) const { return m_leaders.find(boss); }
    const T_WorldRewardInfo* GetWorldRewardInfo(uint8_t event) const { return m_rewards.find(event); }
    const T_WorldReward* GetWorldRewardByRankId(uint8_t event, int32_t rank) const;

private:
    bool loadEvent(const Row& root);
    bool loadRewards(const Row& root);

    std::set<uint16_t> m_bosses;
    uint8_t m_challenges = 0;
    std::vector<LegionInfo> m_legions;
    std::vector<T_WB_Trick_QA> m_quiz;
    Table<T_WB_Donate, uint8_t> m_donations;
    std::vector<uint8_t> m_spells;
    Table<T_WB_Leader, uint8_t> m_leaders;
    Table<T_WorldRewardInfo, uint8_t> m_rewards{Duplicates::FirstStays};
};

WorldTables& worldTables();
