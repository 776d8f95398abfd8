// Tables of heroes, and of the experience that their levels and skills need.
#pragma once

#include <string>

#include "Classes/Data/Heroes.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

// `hero` is always the id of a kind. Experience is a total, not that of the current level. For an unknown
// hero, the functions return null or 0.
class HeroTables {
public:
    explicit HeroTables(TableRegistry& registry);

    const T_HeroInfo* GetHeroInfo(uint16_t hero);
    // Doesn't read the table: it has to be loaded before.
    const Table<T_HeroInfo>& heroes() const { return m_heroes; }

    // Returns the level for this experience, from 1 to the hero's `MaxLvl`.
    uint8_t GetHeroLevel(uint16_t hero, uint32_t experience);
    // Returns the experience at which a hero leaves this level; 0 for the last level of the table, which can
    // be above his `MaxLvl`.
    uint32_t GetHeroUpgradeExp(uint16_t hero, uint8_t level);

    // The same for his skill, except that the last level has an end, too: the last step of the table.
    uint8_t GetHeroSkillLevel(uint16_t hero, uint32_t experience);
    uint32_t GetHeroSkillUpgradeExp(uint16_t hero, uint8_t level);
    uint32_t GetHeroMaxSkillExp(uint16_t hero);  // the experience at which the highest level begins

    struct Header {
        int32_t NeedCash = 0, NeedHonor = 0;  // credits to draw one hero; `NeedHonor` isn't used
        int32_t TakeHeroCash = 0;             // credits to have room for one more hero
        int32_t MaxChargeHeroNum = 0;         // limit for buying places: see HeroPlaces::canBuy
    };
    const Header& heroHeader() const { return m_header; }

private:
    bool load(const Row& root);
    void add(const T_HeroInfo& hero);
    // Write and read a copy of the table, which is used if the table can't be read later.
    void _saveHeroData() const;
    bool _readHeroData();

    TableRegistry& m_registry;
    Header m_header;
    Table<T_HeroInfo> m_heroes;
    std::vector<uint32_t> m_levels;  // the experience at which each level ends, from level 1
    SkillCurve m_skills;
};

HeroTables& heroTables();
