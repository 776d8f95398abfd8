// Tables of the guild's domain: buildings, the growth of the guild's heroes, donations, and rewards of the
// defence.
#pragma once

#include <map>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Data/Table.h"
#include "Classes/Data/TableRegistry.h"

struct T_HeroInfo;

// A gift that a member can give to a hero of the guild.
struct GuildDonateSingleConfig {
    static constexpr int Qualities = 3;

    uint16_t ID = 0;        // id of the gift in the server's offers
    uint16_t SkillExp = 0;  // experience for the hero's skill
    uint16_t LvExp = 0;     // experience for the hero's level
    uint16_t Integral = 0;  // guild points for the member
    int32_t quality = 0;    // 0 green, 1 blue, 2 purple
    TypeResInfo Demand;     // what the member pays
};

// What a hero of the guild needs for the next star.
struct GuildDonateHeroStarConfig {
    uint16_t NeedLvl = 0;  // the hero's level, by which the row is found
    int32_t NeedExp = 0;   // star points
    TypeResInfo Demand;    // the price of a donation for them
};

// A level of the guild's defence.
struct ConsortiaDefend {
    uint16_t Id = 0;                  // the level, from 1
    std::vector<TypeResInfo> Reward;  // for the first victory
    TypeResInfo Everyday1;            // once a day, until the guild has won the next level
};

class StaticDB_Consortia : public TableRegistry {
public:
    static StaticDB_Consortia* Instance();
    StaticDB_Consortia();

    // Reads one table with each call. If a file is missing, the next call tries it again.
    bool InitData(int32_t& step) { return TableRegistry::step(step, Stay); }
    // Adds the guild's buildings to those of `StaticDB`, if that isn't done yet.
    void InitBuildInfo() { load(Homes); }
    // Removes the heroes and the defence. Nothing calls it at present: the tables stay until the program
    // ends.
    void Clear();

    // The heroes whom guilds can have. `Guide` means "guild" in these names. The rows belong to the table of
    // heroes.
    void AddGuideHeroInfo(const T_HeroInfo* hero);
    const T_HeroInfo* GetGuideHeroInfo(uint16_t id) const;  // null for other heroes
    const std::map<uint16_t, const T_HeroInfo*>& guildHeroes() const { return m_guildHeroes; }

    // Except `GetHeroLevel` and `GetHeroSkillLevel`, these functions don't read the tables: InitData has to
    // be called before. They return null for unknown ids.
    const GuildDonateSingleConfig* GetGuildDonateSingleConfig(uint16_t id) const {
        return m_donations.find(id);
    }
    const GuildDonateHeroStarConfig* GetGuildDonateHeroStarConfig(uint16_t heroLevel) const {
        return m_stars.find(heroLevel);
    }
    const ConsortiaDefend* GetConsortiaDefend(uint16_t id) const { return m_defends.find(id); }
    const Table<ConsortiaDefend>& defends() const { return m_defends; }
    const Table<GuildDonateSingleConfig>& donations() const { return m_donations; }
    int skillLevels() const { return int(m_skillLevels.size()); }

    // Levels and experience of a guild's hero, as in `HeroTables`, which calls these functions.
    uint8_t GetHeroLevel(uint16_t hero, uint32_t experience);
    uint8_t GetHeroSkillLevel(uint16_t hero, uint32_t experience);
    uint32_t GetHeroUpgradeExp(uint16_t hero, uint8_t level) const;
    uint32_t GetHeroSkillUpgradeExp(uint16_t hero, uint8_t level) const;
    uint32_t GetHeroMaxSkillExp(uint16_t hero) const;

    int32_t donationLimit = 0;     // donations that a member can make in a row
    int32_t donationCooldown = 0;  // seconds from the first of them until he can make all of them again
    // For a donation: star points for the hero, and the member's reward. Every fifth donation gives twice the
    // star points.
    int32_t promotionExp = 0;
    TypeResInfo promotionReward;
    int32_t defendBattles = 0;  // defences a day; read from the guild's table

private:
    enum { Homes, Donate, Defends };
    bool loadHomes(const Row& root);
    bool loadDonate(const Row& root);
    bool loadDefends(const Row& root);

    std::map<uint16_t, const T_HeroInfo*> m_guildHeroes;
    // The total experience at which a hero leaves each level, from level 1.
    std::vector<uint32_t> m_levels, m_skillLevels;
    Table<GuildDonateSingleConfig> m_donations;
    Table<GuildDonateHeroStarConfig> m_stars;  // by `NeedLvl`
    Table<ConsortiaDefend> m_defends;
};
