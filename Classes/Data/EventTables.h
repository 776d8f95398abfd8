// Tables of events and daily features: goals of the first week, recovery, ready-made chat lines, reward
// tasks, world bosses.
#pragma once

#include <set>
#include <string>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

struct SevenDayInfo {
    uint8_t Level = 0;
    uint16_t Num = 0, BuildID = 0, BuildLevel = 0;
    std::vector<ItemInfo> items;
    int32_t TextId = 0;
};

struct SevenDayVecInfo {
    uint16_t Days = 0, KindID = 0;
    std::vector<SevenDayInfo> tasks;
};

struct T_ResRecovery {
    int32_t ID = 0, Type = 0, Text = 0, SingleCash = 0;
};

struct T_SocialChatInfo {
    int32_t ID = 0;
    std::vector<int32_t> texts;
};

class EventTables {
public:
    explicit EventTables(TableRegistry& registry);

    const std::map<uint16_t, std::vector<SevenDayVecInfo>>& sevenDays();
    const SevenDayVecInfo* GetSevenDayInfo(int32_t kind);

    const T_ResRecovery* GetResourceRecovery(int32_t id);
    int32_t GetResourceRecoveryCash(int32_t id);

    // These functions don't read the table themselves: it has to be loaded before.
    const T_SocialChatInfo* GetSocialChatInfo(int32_t category) const { return m_chats.find(category); }
    bool IsConsortiaSeekTextId(int32_t text) const { return lists(2, text); }
    bool IsConsortiaInviteTextId(int32_t text) const { return lists(3, text); }
    bool IsValidSocialChatTextId(int32_t text) const { return m_chatTexts.contains(text); }
    int32_t RandomGetSocialChatTextId(int32_t category, int32_t excluded) const;

private:
    bool lists(int32_t category, int32_t text) const;

    TableRegistry& m_registry;
    std::map<uint16_t, std::vector<SevenDayVecInfo>> m_days;
    std::vector<T_ResRecovery> m_recoveries;
    Table<T_SocialChatInfo, int32_t> m_chats;
    std::set<int32_t> m_chatTexts;
};

EventTables& eventTables();

// --- Reward tasks

struct T_RewardTaskInfo {
    uint16_t TaskId = 0, MakeId = 0, Cash = 0, HeroID = 0, ItemID = 0;
    int32_t NameID = 0, TextId = 0;
    uint8_t QuestLevel = 0, TaskType = 0, Condition_Num = 0, UseCash = 0, HeroNum = 0, ItemNum = 0;
    std::string Condition_Rate, Gold, Honor, HeroChip, soilderId, Crystal, ImageIcon;
};

struct T_RewardTaskCompleteInfo {
    uint16_t MakeId = 0, TaskId = 0;
    uint16_t ItemID = 0, QuestNum = 0, ItemID2 = 0;  // only the low 8 bits are read
    uint16_t QuestNum2 = 0, RewardNum = 0, FistReward = 0, SecondReward = 0, ThirdReward = 0;
    std::string Honor, ItemNum, ItemNum2, HeroChip;
};

// The loading screen reads these tables: the functions below don't.
class RewardTaskTables {
public:
    explicit RewardTaskTables(TableRegistry& registry);

    const T_RewardTaskInfo* GetRewardTaskInfo(uint16_t id) const { return m_tasks.find(id); }
    int16_t rewardTaskVersion() const { return m_version; }
    // Returns the battle power from which tasks of this quality appear, or -1 if they never do.
    int32_t GetRTOpenPower(uint8_t quality) const;
    // These return the price in credits for use number `uses`; 0 if the table has no price.
    uint16_t GetRTQuickFinishCost(int32_t uses) const { return price(QuickFinish, uses); }
    uint16_t GetRTCleanCDCost(int32_t uses) const { return price(ClearCooldown, uses); }
    uint16_t GetRItemShopCost(int32_t uses) const { return price(RefreshShop, uses); }
    enum Use { QuickFinish, ClearCooldown, RefreshShop };
    int32_t rewardTaskUsesMax(Use use) const { return m_prices[use].most; }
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
    Prices m_prices[3];
    Table<T_RewardTaskCompleteInfo> m_completions{Duplicates::FirstStays};
    std::map<uint8_t, int32_t> m_openPower;
};

RewardTaskTables& rewardTaskTables();

// --- World bosses and events

struct LegionMonster {
    uint16_t id = 0, fourth = 0;
    uint8_t second = 0, third = 0;
};

struct LegionInfo {
    uint16_t Frame = 0, WaveNum = 0;
    uint8_t MonsterNum = 0;
    std::vector<LegionMonster> monsters;
};

struct T_WB_Trick_QA {
    int32_t text = 0, Text1Id = 0, Text2Id = 0;
};

struct T_WB_Donate {
    int32_t section[2] = {};
    float rate = 0;
};

struct T_WB_Leader {
    uint8_t BossId = 0;
    int32_t monster = 0, HP = 0, BossText[3] = {}, BossText1 = 0, PosX = 0, PosY = 0, Times = 0;
    std::string BossIcon;
};

struct T_WorldRewardItem {
    int32_t id = 0, count = 0;
};

struct T_WorldReward {
    int32_t from = 0, to = 0;  // ranks; to 0: no end
    std::vector<T_WorldRewardItem> items;
};

struct T_WorldRewardInfo {
    uint8_t Id = 0, itemCount = 0;
    std::vector<T_WorldReward> bands;
    const T_WorldReward* GetRewardByRankId(int32_t rank) const;
};

// The loading screen reads these tables: the functions below don't.
class WorldTables {
public:
    explicit WorldTables(TableRegistry& registry);

    const std::set<uint16_t>& worldBosses() const { return m_bosses; }
    uint8_t worldBossChallenges() const { return m_challenges; }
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
