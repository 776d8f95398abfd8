// Tables of events and daily features: goals of the first week, recovery, ready-made chat lines, reward
// tasks, world bosses.
//
// Functions that aren't const read their table when it is first needed. Const functions don't: they find
// nothing until the loading screen has read the table. Functions that return a pointer return null for an
// unknown id.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

// One step of a goal of the first week.
struct SevenDayInfo {
    uint8_t Level = 0;            // from 1
    uint16_t Num = 0;             // the progress that the step needs
    uint16_t BuildID = 0;         // isn't used
    uint16_t BuildLevel = 0;      // for `GoalStores`, the level that `Num` stores must reach
    std::vector<ItemInfo> items;  // reward
    int32_t TextId = 0;
};

// A goal of the first week.
struct SevenDayVecInfo {
    uint16_t Days = 0;                // the day on which it opens, from 1
    uint16_t KindID = 0;              // a `SevenDayGoal`
    std::vector<SevenDayInfo> tasks;  // its steps
};

// The price to get back all missed rewards of an activity, and not only half of them.
struct T_ResRecovery {
    int32_t ID = 0;          // the activity's number on the server + 1
    int32_t Type = 0;        // isn't used
    int32_t Text = 0;        // the activity's name
    int32_t SingleCash = 0;  // credits for each missed reward
};

// Categories of ready-made chat lines.
enum BoardCategory : int32_t { BoardTalk = 1, BoardSeeksGuild = 2, BoardSeeksMembers = 3 };

struct T_SocialChatInfo {
    int32_t ID = 0;  // a `BoardCategory`
    std::vector<int32_t> texts;
};

class EventTables {
public:
    explicit EventTables(TableRegistry& registry);

    const std::map<uint16_t, std::vector<SevenDayVecInfo>>& sevenDays();  // goals by day, from 1
    const SevenDayVecInfo* GetSevenDayInfo(int32_t kind);                 // `kind`: a `SevenDayGoal`

    const T_ResRecovery* GetResourceRecovery(int32_t id);
    int32_t GetResourceRecoveryCash(int32_t id);  // credits for each missed reward; 0 for an unknown id

    const T_SocialChatInfo* GetSocialChatInfo(int32_t category) const { return m_chats.find(category); }
    bool IsConsortiaSeekTextId(int32_t text) const { return isIn(BoardSeeksGuild, text); }
    bool IsConsortiaInviteTextId(int32_t text) const { return isIn(BoardSeeksMembers, text); }
    bool IsValidSocialChatTextId(int32_t text) const { return m_chatTexts.contains(text); }
    // Returns a random text of the category, but not `excluded`, unless that is the only one; 0 if the
    // category is unknown or empty.
    int32_t RandomGetSocialChatTextId(int32_t category, int32_t excluded) const;

private:
    bool isIn(BoardCategory category, int32_t text) const;

    TableRegistry& m_registry;
    std::map<uint16_t, std::vector<SevenDayVecInfo>> m_goals;  // by day, from 1
    std::vector<T_ResRecovery> m_recoveries;
    Table<T_SocialChatInfo, int32_t> m_chats;
    std::set<int32_t> m_chatTexts;  // of all categories
};

EventTables& eventTables();

// --- Reward tasks

// A task of the Notice Board.
struct T_RewardTaskInfo {
    uint16_t TaskId = 0;              // `MakeId` * 100 + `QuestLevel`
    uint16_t MakeId = 0;              // the sort of task, on which the code depends
    uint16_t Cash = 0;                // credits as reward
    uint16_t HeroID = 0, ItemID = 0;  // a hero and an item as reward; 0: none
    int32_t NameID = 0, TextId = 0;
    uint8_t QuestLevel = 0;            // 1 to 3 stars
    uint8_t TaskType = 0;              // for tasks that take coins or dew; 20: coins, others: dew
    uint8_t Condition_Num = 0;         // the progress that the task needs, unless there is a `Condition_Rate`
    uint8_t UseCash = 0;               // 1: the player can finish the task with credits
    uint8_t HeroNum = 0, ItemNum = 0;  // how many of `HeroID` and `ItemID`
    // Amounts: plain numbers, or formulas that grow with the player. RewardTasks::amount calculates them.
    std::string Condition_Rate, Gold, Crystal, Honor, HeroChip;
    std::string soilderId;  // the kinds of soldiers that can help, separated by commas
    std::string ImageIcon;
};

// The reward for finishing several tasks of one board.
struct T_RewardTaskCompleteInfo {
    uint16_t MakeId = 0, TaskId = 0;
    uint16_t RewardNum = 0;                                      // how many steps the reward has
    uint16_t FistReward = 0, SecondReward = 0, ThirdReward = 0;  // how many tasks each step needs
    uint16_t ItemID = 0, ItemID2 = 0;                            // only the low 8 bits are read
    std::string ItemNum, ItemNum2, Honor, HeroChip;              // amounts, as in `T_RewardTaskInfo`
    // 1: a formula in `ItemNum` or `ItemNum2` gives more items for more tasks on the board.
    uint16_t QuestNum = 0, QuestNum2 = 0;
};

class RewardTaskTables {
public:
    explicit RewardTaskTables(TableRegistry& registry);

    const T_RewardTaskInfo* GetRewardTaskInfo(uint16_t id) const { return m_tasks.find(id); }
    // Sent with requests, so that the server knows which tasks the game has.
    int16_t rewardTaskVersion() const { return m_version; }
    // Returns the battle power that opens a place on the board, or -1 for an unknown place. `quality` is the
    // place, from 0.
    int32_t GetRTOpenPower(uint8_t quality) const;

    // What can be bought on the board, and in the item shop.
    enum Use { QuickFinish, ClearCooldown, RefreshShop };
    int32_t rewardTaskUsesMax(Use use) const { return m_prices[use].most; }  // per day
    // These return the price in credits for use number `uses` of a day, from 1; 0 if the table has no price.
    uint16_t GetRTQuickFinishCost(int32_t uses) const { return price(QuickFinish, uses); }
    uint16_t GetRTCleanCDCost(int32_t uses) const { return price(ClearCooldown, uses); }
    uint16_t GetRItemShopCost(int32_t uses) const { return price(RefreshShop, uses); }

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
        int32_t most = 0;                    // uses per day
        std::map<uint8_t, uint16_t> byUses;  // credits, by the number of the use
    };
    Table<T_RewardTaskInfo> m_tasks{Duplicates::FirstStays};
    int16_t m_version = 0;
    Prices m_prices[RefreshShop + 1];  // by `Use`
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
    uint16_t Frame = 0;    // when the wave arrives, in frames since the beginning of the battle (30 a second)
    uint16_t WaveNum = 0;  // the number that is shown
    uint8_t MonsterNum = 0;  // how many monsters come, of the kinds in `monsters`
    std::vector<LegionMonster> monsters;
};

// A question of the quiz.
struct T_WB_Trick_QA {
    int32_t text = 0;
    int32_t Text1Id = 0, Text2Id = 0;  // texts after a right and after a wrong answer
};

struct T_WB_Donate {
    int32_t section[2] = {};  // the smallest amount, and the most that a player can give
    float rate = 0;           // points for each unit
};

struct T_WB_Leader {
    uint8_t BossId = 0;
    int32_t monster = 0;  // id of the hero who fights as the boss
    int32_t HP = 0;
    int32_t BossText[3] = {};    // lines of the short description; 0: none
    int32_t BossText1 = 0;       // story
    int32_t PosX = 0, PosY = 0;  // map cells
    int32_t Times = 0;           // isn't used
    std::string BossIcon;
};

struct T_WorldRewardItem {
    int32_t id = 0, count = 0;
};

struct T_WorldReward {
    // `from` and `to`: the ranks that get these items; for donations, the points. `to` 0: no upper limit.
    int32_t from = 0, to = 0;
    std::vector<T_WorldRewardItem> items;
};

// The rewards of one activity.
struct T_WorldRewardInfo {
    uint8_t Id = 0;         // the number that `rewardTableOf` (WorldActivities.h) returns for the activity
    uint8_t itemCount = 0;  // the most items that a player can get from it
    std::vector<T_WorldReward> bands;
    const T_WorldReward* GetRewardByRankId(int32_t rank) const;  // null if no band includes the rank
};

class WorldTables {
public:
    explicit WorldTables(TableRegistry& registry);

    // Ids of the buildings that a player can place against the boss's legion.
    const std::set<uint16_t>& worldBosses() const { return m_bosses; }
    uint8_t worldBossChallenges() const { return m_challenges; }  // attempts per activity
    const std::vector<LegionInfo>& worldBossLegions() const { return m_legions; }
    const std::vector<T_WB_Trick_QA>& worldBossQuiz() const { return m_quiz; }
    const std::vector<uint8_t>& worldBossSpells() const { return m_spells; }
    // `resource`: 1 coins, 2 dew, 3 keepsakes, 4 ribbons.
    const T_WB_Donate* GetWorldBossDonateRes(uint8_t resource) const { return m_donations.find(resource); }
    const T_WB_Leader* GetWorldBossLeaderRes(uint8_t boss) const { return m_leaders.find(boss); }
    // `event`: a `T_WorldRewardInfo::Id`.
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
