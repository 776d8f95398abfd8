// Tables of guilds: levels, buffs, jobs, banners, bosses and welfare, and the territory war.
#pragma once

#include <optional>
#include <string>

#include "Classes/Data/Modes.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

struct T_ConsortiaLevelInfo {  // a level of a guild
    int32_t LeaguerNum = 0;    // how many members the guild can have
    int32_t UpgradeMoney = 0;  // isn't used
    int32_t Level = 0, NameID = 0, TextId = 0;
    std::string ImageIcon;
};

// A level of a buff that guilds research and members buy.
struct T_BuffInfo {
    uint8_t ID = 0, Level = 0;
    uint8_t GroupID = 0;       // shared by all levels of a buff
    uint8_t FrontID = 0;       // the level of the guild's laboratory that is needed
    int32_t MagicID = 0;       // the spell that gives the buff in battles; 0: none
    int32_t UpgradeMoney = 0;  // wealth that the guild pays to research the next level
    int32_t CostMoney = 0;     // pledges that a member pays to use the buff
    int32_t Num = 0;           // isn't used
    int32_t NameID = 0, TextId = 0;
    int32_t ResourcesAddition = 0;  // percent more loot
    int32_t LowerHurt = 0;          // percent less damage to the member's units
    std::string ImageIcon;
};

// A title that members get for donations.
struct T_ConsortiaJob {
    uint8_t ID = 0;           // 3: can let new members in (`JobReviewer`)
    int32_t DonateMoney = 0;  // for members with at least this `contribution`
    int32_t NameID = 0;
    std::string JobImage;
};

struct T_CorpsBannerInfo {
    int32_t ID = 0;
    int32_t Cash = 0;  // its price in credits; banners with a price glow
    std::string ImageIcon;
};

// One hero of a guild boss.
struct T_ConsortiaBossInfo {
    int32_t hero = 0;            // id of a `T_HeroInfo`
    int32_t PosX = 0, PosY = 0;  // map cells
    int32_t HP = 0;
    std::string ImageIcon, ImageIcon1;  // `ImageIcon1` isn't used
};

struct T_ConsortiaBoss {
    enum Reward : uint8_t { InRibbons = 1, InThanks = 2 };  // values of `RewardType`

    uint8_t ID = 0;
    uint8_t Level = 0;  // the level that the guild needs
    uint8_t Type = 0;   // `GuildBoss::Single` or `Pair`; the guild can fight one of each a day
    uint8_t RewardType = 0;
    uint8_t FrontID = 0;    // the boss before this one in the list; isn't used
    uint16_t Pay = 0;       // pledges for an attack without a pause
    int32_t CostMoney = 0;  // wealth that the guild pays to call the boss
    int32_t Time = 0;       // seconds that the boss stays
    int32_t Honor = 0;      // isn't used
    int32_t NameID = 0, TextId = 0;
    int32_t HP = 0;                  // of all heroes together
    std::vector<int32_t> RankHonor;  // rewards by rank, from the first; further ranks get the last
    std::vector<T_ConsortiaBossInfo> heroes;

    // Whether a guild of this level can call the boss. The level of a guild counts from 0.
    bool comesTo(int guildLevel) const { return guildLevel + 1 >= Level; }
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

// A gift that a member leaves for his guild.
struct DomainWelfareGiftsInfo {
    uint16_t GiftsID = 0;
    uint16_t GiftsQuota = 0;  // isn't used
    uint16_t GiftsLevel = 0;  // 1 or 2: decides the gift's name and look
    uint8_t GiftsTotal = 0;   // number of its shares
};

// The chest for all members when they have been active enough.
struct DomainWelfareChestsInfo {
    uint16_t ChestsID = 0, ItemID = 0;
    uint16_t RequiredActivity = 0;  // points of all members together
};

struct GuildCosts {
    int32_t CreateMoney = 0;     // coins to found a guild
    int32_t InviteMoney = 0;     // wealth that the guild pays for an invitation in the chat
    int32_t AdvConsumption = 0;  // the least wealth that a guild can pay for a notice to recruit members
    int32_t Shard = 0;           // keepsakes that a member can donate in a day
};

// Tables are read while the game loads, or before, if one is needed. Functions that return a pointer return
// null if there is no such row.
class GuildTables {
public:
    explicit GuildTables(TableRegistry& registry);

    const GuildCosts& guildCosts() const;
    // `level` counts from 1, unlike the `level` in a guild's record.
    const T_ConsortiaLevelInfo* GetConsortiaLvlInfo(uint8_t level) const;
    const T_BuffInfo* GetBuffInfo(int32_t id) const;
    const T_BuffInfo* GetBuffInfoNextLvl(int32_t id) const;        // null after the last level
    const T_ConsortiaJob* GetConsortiaJob(int32_t donated) const;  // the highest title for this sum
    const T_CorpsBannerInfo* GetCorpsBannerInfo(int32_t id) const;
    // Returns what a guild pays for a banner, in credits. Once it has paid for one, all others are free.
    // `before`: its banner until now; 0 for a new guild.
    int32_t bannerPrice(int32_t banner, int32_t before = 0) const;
    const T_ConsortiaBoss* GetConsortiaBossInfo(uint8_t id) const;
    int GetConsortiaBossCount(int32_t type) const;  // `type`: as `T_ConsortiaBoss::Type`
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
    int32_t welfareChestsMax() const;  // the most chests a day, for a guild and for each member

private:
    // Reads the table if necessary, and returns this object.
    const GuildTables& with(int table) const;
    bool loadGuild(const Row& root);
    void addGuildRow(int32_t kind, const Row& row);  // `kind`: that of the row's group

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
    int32_t m_chestsMax = 0;
};

GuildTables& guildTables();

// --- Territory

struct TerritoryConfig {
    int32_t ConsortiaNpcLineup = 0;  // isn't used
    int32_t MaxBattleTime = 0;       // seconds
};

// When guilds can enrol. Not used: the server decides.
struct TerritoryEnroll {
    int32_t WeekDay = 0, StartTime = 0, NumberSum = 0;
};

// One of the daily wars.
struct ConsortiaTerritorySchedule {
    int32_t Id = 0;
    int32_t StartTime = 0, EndTime = 0;  // full hours
    int32_t EnrollNumber = 0;            // isn't used
};

struct TerritoryMonster {
    uint16_t hero = 0;
    uint8_t level = 0, skillLevel = 0;
    uint8_t talent = 0;    // 0: none
    uint8_t position = 0;  // 11 to 19, as in `GetTerritoryBattlePos`
};

// Monsters who defend a fort if no player's line-up does.
struct TerritoryNpcLineup {
    uint16_t Id = 0;
    int32_t BattlePower = 0;
    std::vector<TerritoryMonster> heroes;
};

// A road to another fort.
struct TerritoryFortLinkInfo {
    int32_t FortId = 0;
    int32_t MoveTime = 0;  // isn't used
};

struct TerritoryFortInfo {
    int32_t Id = 0;
    int32_t Type = 0;       // isn't used
    int32_t Capacity = 0;   // a third of it is the number of monster teams that scouting shows
    int32_t Point = 0;      // score for holding the fort; 0 for the guilds' camps
    int32_t NpcLineup = 0;  // id of the `TerritoryNpcLineup` of its monsters
    std::vector<TerritoryFortLinkInfo> links;
};

// Functions that return a pointer return null if there is no such row.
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
