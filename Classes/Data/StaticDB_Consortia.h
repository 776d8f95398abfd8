// Tables of the guild's domain: buildings, the growth of the guild's heroes, donations, and rewards of the
// defence.
#pragma once

#include "Classes/Data/Goods.h"
#include "Classes/Data/Table.h"
#include "Classes/Data/TableRegistry.h"

struct T_HeroInfo;

// A gift to a hero of the guild. `ID`: what kind of gift it is for the server.
struct GuildDonateSingleConfig {
    static constexpr int Qualities = 3;

    uint16_t ID = 0;
    // `SkillExp`, `LvExp`: experience for the hero's skill and level. `Integral`: guild points for the
    // member.
    uint16_t SkillExp = 0, LvExp = 0, Integral = 0;
    int32_t quality = 0;  // 0 green, 1 blue, 2 purple
    TypeResInfo Demand;   // what the member pays
};

// What a hero of the guild needs for the next star. `NeedLvl`: the hero's level, by which the row is found.
// `NeedExp`: star points. `Demand`: the price of a donation for them.
struct GuildDonateHeroStarConfig {
    uint16_t NeedLvl = 0;
    int32_t NeedExp = 0;
    TypeResInfo Demand;
};

// A level of the guild's defence. `Reward`: for the first victory. `Everyday1`: once a day, until the guild
// has won the next level.
struct ConsortiaDefend {
    uint16_t Id = 0;
    std::vector<TypeResInfo> Reward;
    TypeResInfo Everyday1;
};

class StaticDB_Consortia : public TableRegistry {
public:
    static StaticDB_Consortia* Instance();
    StaticDB_Consortia();

    // Reads one table with each call. If a file is missing, the next call tries it again.
    bool InitData(int32_t& step) { return TableRegistry::step(step, Stay); }
    void InitBuildInfo() { load(Homes); }
    void Clear();

    // The heroes whom guilds can have. The rows belong to the table of heroes.
    void AddGuideHeroInfo(const T_HeroInfo* hero);
    const T_HeroInfo* GetGuideHeroInfo(uint16_t id) const;
    const std::map<uint16_t, const T_HeroInfo*>& guildHeroes() const { return m_guildHeroes; }

    // Except `GetHeroLevel` and `GetHeroSkillLevel`, these functions don't read the tables: InitData has to
    // be called before.
    const GuildDonateSingleConfig* GetGuildDonateSingleConfig(uint16_t id) const {
        return m_donations.find(id);
    }
    const GuildDonateHeroStarConfig* GetGuildDonateHeroStarConfig(uint16_t star) const {
        return m_stars.find(star);
    }
    const ConsortiaDefend* GetConsortiaDefend(uint16_t id) const { return m_defends.find(id); }
    const Table<ConsortiaDefend>& defends() const { return m_defends; }
    const Table<GuildDonateSingleConfig>& donations() const { return m_donations; }
    int skillLevels() const { return int(m_skillLevels.size()); }

    uint8_t GetHeroLevel(uint16_t hero, uint32_t experience);
    uint8_t GetHeroSkillLevel(uint16_t hero, uint32_t experience);
    uint32_t GetHeroUpgradeExp(uint16_t hero, uint8_t level) const;
    uint32_t GetHeroSkillUpgradeExp(uint16_t hero, uint8_t level) const;
    uint32_t GetHeroMaxSkillExp(uint16_t hero) const;

    // `donationLimit`: donations that a member can make in a row. `donationCooldown`: seconds from the first
    // of them until he can make all of them again. `promotionExp`, `promotionReward`: star points for a hero,
    // and the member's reward, for a donation; every fifth one gives twice the points.
    int32_t donationLimit = 0, donationCooldown = 0, promotionExp = 0;
    TypeResInfo promotionReward;
    int32_t defendBattles = 0;  // battles per day; read from the guild's table

private:
    enum { Homes, Donate, Defends };
    bool loadHomes(const Row& root);
    bool loadDonate(const Row& root);
    bool loadDefends(const Row& root);

    std::map<uint16_t, const T_HeroInfo*> m_guildHeroes;
    std::vector<uint32_t> m_levels, m_skillLevels;  // experience
    Table<GuildDonateSingleConfig> m_donations;
    Table<GuildDonateHeroStarConfig> m_stars;
    Table<ConsortiaDefend> m_defends;
};
