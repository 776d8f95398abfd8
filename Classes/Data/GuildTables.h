// Tables of guilds: levels, buffs, jobs, banners, bosses and welfare, and the territory war.
#pragma once

#include <optional>
#include <string>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

struct T_ConsortiaLevelInfo {
    int32_t LeaguerNum = 0, UpgradeMoney = 0, Level = 0, NameID = 0, TextId = 0;
    std::string ImageIcon;
};

struct T_BuffInfo {
    uint8_t ID = 0, Level = 0;
    uint8_t GroupID = 0;  // shared by all levels of a buff
    uint8_t FrontID = 0;  // the level of the guild's laboratory that is needed
    int32_t MagicID = 0, UpgradeMoney = 0, CostMoney = 0, Num = 0, NameID = 0, TextId = 0;
    int32_t ResourcesAddition = 0, LowerHurt = 0;
    std::string ImageIcon;
};

struct T_ConsortiaJob {
    uint8_t ID = 0;
    int32_t DonateMoney = 0;  // for members who have donated this much
    int32_t NameID = 0;
    std::string JobImage;
};

struct T_CorpsBannerInfo {
    int32_t ID = 0, Cash = 0;
    std::string ImageIcon;
};

struct T_ConsortiaBossInfo {  // one hero of a guild boss
    int32_t hero = 0, PosX = 0, PosY = 0, HP = 0;
    std::string ImageIcon, ImageIcon1;
};

struct T_ConsortiaBoss {
    uint8_t ID = 0, Level = 0, Type = 0, RewardType = 0;
    uint8_t FrontID = 0;  // the boss that has to be beaten before
    uint16_t Pay = 0;
    int32_t CostMoney = 0, Time = 0, Honor = 0, NameID = 0, TextId = 0;
    int32_t HP = 0;  // of all heroes together
    std::vector<int32_t> RankHonor;
    std::vector<T_ConsortiaBossInfo> heroes;
};

struct T_ConsortiaCheckInReward {
    uint8_t kind = 0;  // 1: for the guild's wealth; 2: for the member's pledges
    int32_t amount = 0;
};

struct FlameReward {
    uint16_t percent = 0;
    double honorTimes = 0, chipTimes = 0, creditTimes = 0;
};

struct DomainWelfareGiftsInfo {
    uint16_t GiftsID = 0, GiftsQuota = 0, GiftsLevel = 0;
    uint8_t GiftsTotal = 0;
};

struct DomainWelfareChestsInfo {
    uint16_t ChestsID = 0, ItemID = 0, RequiredActivity = 0;
};

struct GuildCosts {
    int32_t CreateMoney = 0, InviteMoney = 0, AdvConsumption = 0, Shard = 0;
};

// Each table is read when it is first needed.
class GuildTables {
public:
    explicit GuildTables(TableRegistry& registry);

    const GuildCosts& guildCosts() const;
    const T_ConsortiaLevelInfo* GetConsortiaLvlInfo(uint8_t level) const;
    const T_BuffInfo* GetBuffInfo(int32_t id) const;
    const T_BuffInfo* GetBuffInfoNextLvl(int32_t id) const;
    const T_ConsortiaJob* GetConsortiaJob(int32_t donated) const;
    const T_CorpsBannerInfo* GetCorpsBannerInfo(int32_t id) const;
    const T_ConsortiaBoss* GetConsortiaBossInfo(uint8_t id) const;
    int GetConsortiaBossCount(int32_t type) const;
    const std::vector<T_ConsortiaBoss>& guildBosses() const;
    const std::vector<T_CorpsBannerInfo>& guildBanners() const;
    const std::vector<uint8_t>& guildSpells() const;
    const std::vector<T_ConsortiaCheckInReward>& guildCheckInRewards() const;

    uint16_t guildBattlesMax() const;
    const FlameReward* GetFlameReward(uint8_t id) const;
    uint8_t GetFlameRewardIndex(uint16_t percent) const;
    const DomainWelfareGiftsInfo* GetDomainWelfareInfo(uint16_t id) const;
    const DomainWelfareChestsInfo* GetDomainWelfareChestsInfo(uint16_t id) const;
    int32_t welfareChestsMax() const;

private:
    // Reads the table if necessary, and returns this object.
    const GuildTables& with(int table) const;
    bool loadGuild(const Row& root);
    T_ConsortiaBoss readBoss(const Row& row) const;

    TableRegistry& m_registry;
    GuildCosts m_costs;
    std::vector<T_ConsortiaLevelInfo> m_levels;
    std::vector<T_BuffInfo> m_buffs;
    std::vector<T_ConsortiaJob> m_jobs;
    std::vector<T_CorpsBannerInfo> m_banners;
    std::vector<T_ConsortiaBoss> m_bosses;
    std::vector<uint8_t> m_spells;
    std::vector<T_ConsortiaCheckInReward> m_checkIn;
    uint16_t m_battlesMax = 0;
    Table<FlameReward, uint8_t> m_flames;
    Table<DomainWelfareGiftsInfo> m_gifts;
    Table<DomainWelfareChestsInfo> m_chests;
    int32_t m_unlimited = 0;
};

GuildTables& guildTables();

// --- Territory

struct TerritoryConfig {
    int32_t ConsortiaNpcLineup = 0, MaxBattleTime = 0;
};

struct TerritoryEnroll {
    int32_t WeekDay = 0, StartTime = 0, NumberSum = 0;
};

struct ConsortiaTerritorySchedule {
    int32_t Id = 0, StartTime = 0, EndTime = 0, EnrollNumber = 0;
};

struct TerritoryMonster {
    uint16_t hero = 0;
    uint8_t level = 0, skillLevel = 0, talent = 0, position = 0;
};

struct TerritoryNpcLineup {
    uint16_t Id = 0;
    int32_t BattlePower = 0;
    std::vector<TerritoryMonster> heroes;
};

struct TerritoryFortLinkInfo {
    int32_t FortId = 0, MoveTime = 0;
};

struct TerritoryFortInfo {
    int32_t Id = 0, Type = 0, Capacity = 0, Point = 0, NpcLineup = 0;
    std::vector<TerritoryFortLinkInfo> links;
};

class TerritoryTables {
public:
    explicit TerritoryTables(TableRegistry& registry);

    const TerritoryConfig* GetTerritoryConfig() const { return read().m_config ? &*m_config : nullptr; }
    const TerritoryEnroll* GetTerritoryEnroll() const { return read().m_enroll ? &*m_enroll : nullptr; }
    const ConsortiaTerritorySchedule* GetTerritorySchedule(uint16_t id) const {
        return read().m_schedule.find(id);
    }
    const TerritoryNpcLineup* GetTerritoryNpcLineup(uint16_t id) const { return read().m_lineups.find(id); }
    const TerritoryFortInfo* GetTerritoryFortInfo(uint16_t id) const { return read().m_forts.find(id); }
    const Table<TerritoryFortInfo>& territoryForts() const { return read().m_forts; }
    const T_Positon* GetTerritoryBattlePos(uint8_t id) const { return read().m_positions.find(id); }
    uint16_t territoryRankingItem() const { return read().m_rankingItem; }

private:
    // Reads the table if necessary, and returns this object.
    const TerritoryTables& read() const;
    bool load(const Row& root);

    TableRegistry& m_registry;
    std::optional<TerritoryConfig> m_config;
    std::optional<TerritoryEnroll> m_enroll;
    Table<ConsortiaTerritorySchedule> m_schedule;
    Table<TerritoryNpcLineup> m_lineups;
    Table<TerritoryFortInfo> m_forts;
    Table<T_Positon, uint8_t> m_positions;
    uint16_t m_rankingItem = 0;
};

TerritoryTables& territoryTables();
