// Tables of guilds: levels, buffs, jobs, banners, bosses and welfare, and the territory war.
#pragma once

#include <optional>
#include <string>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

// A level of a guild.
struct T_ConsortiaLevelInfo {
    // `LeaguerNum`: how many members it can have; `UpgradeMoney` isn't used.
    int32_t LeaguerNum = 0, UpgradeMoney = 0, Level = 0, NameID = 0, TextId = 0;
    std::string ImageIcon;
};

// A level of a buff that guilds research and members buy.
struct T_BuffInfo {
    uint8_t ID = 0, Level = 0;
    uint8_t GroupID = 0;  // shared by all levels of a buff
    uint8_t FrontID = 0;  // the level of the guild's laboratory that is needed
    // `MagicID`: the spell that casts it in battles; 0: none. `UpgradeMoney`: the guild's wealth to research
    // the next level. `CostMoney`: pledges that a member pays to use it. `Num` isn't used.
    int32_t MagicID = 0, UpgradeMoney = 0, CostMoney = 0, Num = 0, NameID = 0, TextId = 0;
    // `ResourcesAddition`: percent more loot. `LowerHurt`: percent less damage to the member's units.
    int32_t ResourcesAddition = 0, LowerHurt = 0;
    std::string ImageIcon;
};

// A title that members get for donations.
struct T_ConsortiaJob {
    uint8_t ID = 0;           // 3: can let new members in (`JobReviewer`)
    int32_t DonateMoney = 0;  // for members with at least this `contribution`
    int32_t NameID = 0;
    std::string JobImage;
};

// A banner. `Cash`: its price in credits; banners with a price glow.
struct T_CorpsBannerInfo {
    int32_t ID = 0, Cash = 0;
    std::string ImageIcon;
};

struct T_ConsortiaBossInfo {                       // one hero of a guild boss
    int32_t hero = 0, PosX = 0, PosY = 0, HP = 0;  // `hero`: its kind; `PosX`, `PosY`: map cells
    std::string ImageIcon, ImageIcon1;
};

struct T_ConsortiaBoss {
    enum Reward : uint8_t { InRibbons = 1, InThanks = 2 };  // values of `RewardType`

    // `Level`: the level that the guild needs. `Type`: 1 or 2, the tab of the boss; the guild can fight one
    // of each type a day.
    uint8_t ID = 0, Level = 0, Type = 0, RewardType = 0;
    uint8_t FrontID = 0;  // the boss before this one in the list; isn't used
    uint16_t Pay = 0;     // pledges for an attack without a pause
    // `CostMoney`: the guild's wealth to call the boss. `Time`: seconds that it stays. `Honor` isn't used.
    int32_t CostMoney = 0, Time = 0, Honor = 0, NameID = 0, TextId = 0;
    int32_t HP = 0;                  // of all heroes together
    std::vector<int32_t> RankHonor;  // rewards by rank, from the first; further ranks get the last
    std::vector<T_ConsortiaBossInfo> heroes;
};

struct T_ConsortiaCheckInReward {
    enum Kind : uint8_t { ForGuild = 1, ForMember = 2 };  // raises the guild's wealth or the member's pledges
    uint8_t kind = 0;
    int32_t amount = 0;
};

// Factors for the rewards of a flame that has kept at least `percent` of its fire.
struct FlameReward {
    uint16_t percent = 0;
    double honorTimes = 0, chipTimes = 0, creditTimes = 0;  // ribbons, keepsakes and credits
};

// A gift that a member leaves for his guild. `GiftsTotal`: its number of shares. `GiftsLevel`: 1 or 2, its
// name and look. `GiftsQuota` isn't used.
struct DomainWelfareGiftsInfo {
    uint16_t GiftsID = 0, GiftsQuota = 0, GiftsLevel = 0;
    uint8_t GiftsTotal = 0;
};

// The chest for all members when they have been active enough. `RequiredActivity`: points in all.
struct DomainWelfareChestsInfo {
    uint16_t ChestsID = 0, ItemID = 0, RequiredActivity = 0;
};

struct GuildCosts {
    // `CreateMoney`: coins to found a guild. `InviteMoney`: the guild's wealth for an invitation in the chat.
    // `AdvConsumption`: the least that a guild can pay for a notice to recruit members. `Shard`: keepsakes
    // that a member can donate in a day.
    int32_t CreateMoney = 0, InviteMoney = 0, AdvConsumption = 0, Shard = 0;
};

// Tables are read while the game loads, or before, if one is needed.
class GuildTables {
public:
    explicit GuildTables(TableRegistry& registry);

    const GuildCosts& guildCosts() const;
    const T_ConsortiaLevelInfo* GetConsortiaLvlInfo(uint8_t level) const;
    const T_BuffInfo* GetBuffInfo(int32_t id) const;
    const T_BuffInfo* GetBuffInfoNextLvl(int32_t id) const;        // null after the last level
    const T_ConsortiaJob* GetConsortiaJob(int32_t donated) const;  // the highest title for this sum
    const T_CorpsBannerInfo* GetCorpsBannerInfo(int32_t id) const;
    const T_ConsortiaBoss* GetConsortiaBossInfo(uint8_t id) const;
    int GetConsortiaBossCount(int32_t type) const;
    const std::vector<T_ConsortiaBoss>& guildBosses() const;
    const std::vector<T_CorpsBannerInfo>& guildBanners() const;
    const std::vector<uint8_t>& guildSpells() const;  // spells for battles against guild bosses
    const std::vector<T_ConsortiaCheckInReward>& guildCheckInRewards() const;

    uint16_t guildBattlesMax() const;  // attacks with stars by a player in a season; a ticket restores them
    const FlameReward* GetFlameReward(uint8_t id) const;
    // Returns the id of the `FlameReward` for this percentage; 0: no reward.
    uint8_t GetFlameRewardIndex(uint16_t percent) const;
    const DomainWelfareGiftsInfo* GetDomainWelfareInfo(uint16_t id) const;
    const DomainWelfareChestsInfo* GetDomainWelfareChestsInfo(uint16_t id) const;
    int32_t welfareChestsMax() const;  // per day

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
    // `MaxBattleTime`: seconds. `ConsortiaNpcLineup` isn't used.
    int32_t ConsortiaNpcLineup = 0, MaxBattleTime = 0;
};

// When guilds can enrol. Not used: the server decides.
struct TerritoryEnroll {
    int32_t WeekDay = 0, StartTime = 0, NumberSum = 0;
};

// One of the daily wars. Times are full hours; `EnrollNumber` isn't used.
struct ConsortiaTerritorySchedule {
    int32_t Id = 0, StartTime = 0, EndTime = 0, EnrollNumber = 0;
};

struct TerritoryMonster {
    uint16_t hero = 0;
    // `talent`: 0 for none; `position`: 11 to 19, as in `GetTerritoryBattlePos`.
    uint8_t level = 0, skillLevel = 0, talent = 0, position = 0;
};

// Monsters who defend a fort if no player's line-up does.
struct TerritoryNpcLineup {
    uint16_t Id = 0;
    int32_t BattlePower = 0;
    std::vector<TerritoryMonster> heroes;
};

// A road to another fort. `MoveTime` isn't used.
struct TerritoryFortLinkInfo {
    int32_t FortId = 0, MoveTime = 0;
};

struct TerritoryFortInfo {
    // `Capacity`: a third of it is the number of monster teams that scouting shows. `Point`: score for
    // holding it; 0 for the guilds' camps. `NpcLineup`: the `TerritoryNpcLineup` of its monsters. `Type`
    // isn't used.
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
    // Returns the position of a hero in a battle. `id`: 1 to 9 for attackers, 11 to 19 for defenders.
    const T_Positon* GetTerritoryBattlePos(uint8_t id) const { return read().m_positions.find(id); }
    // The item that the ranking gives as reward.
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
