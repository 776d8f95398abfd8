// Tables of how heroes grow, and of what they add to buildings. HeroGrowth.h has their records. Each class is
// defined in a file of its own, such as HeroSkinTables.cpp.
//
// Functions that return a pointer return null if there is no such row.
#pragma once

#include <algorithm>
#include <set>

#include "Classes/Data/HeroGrowth.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

// Awakening, skins and totem skills.
class HeroSkinTables {
public:
    explicit HeroSkinTables(TableRegistry& registry);

    // Doesn't read the table: it has to be loaded before.
    const T_HeroAwakeInfo* GetHeroAwarkInfo(uint16_t hero) const { return m_awakenings.find(hero); }
    // When a hero awakens, the experience above the needed level (`beyond`) is paid back in these items.
    uint16_t expBackItem() const { return m_expBackItem; }
    int64_t expBackCount(int64_t beyond) const;

    const Table<T_HeroSkinInfo, int32_t>& GetHeroSkins();
    const T_HeroSkinInfo* GetHeroSkinInfo(int32_t skin);
    int HasHeroSkin(int32_t mark);  // whether this family has skins: 1 or 0
    // If `id` is the kind that a hero has while he wears a skin, returns his usual kind; otherwise `id`.
    int32_t GetHeroSkinChangeId(int32_t id);
    int32_t GetHeroSkinComItemId();  // the item that all skins share as a price
    // Fills `skins` with all skins of the hero's family. Returns false for an unknown hero.
    bool GetHeroSkin(int32_t hero, std::vector<T_HeroSkinInfo>& skins);
    const T_HeroSkinUp* GetHeroSkinUpInfo(int32_t skin);
    const T_HeroSkinUpLvl* GetHeroSkinUp(int32_t skin, int32_t level);
    // Sets `sums` to the bonuses of all levels that the player has of the skins in `owned`, by `HeroBonus`.
    // Returns false if `owned` is empty.
    bool GetHeroSkinUpgradeAttrValue(uint32_t (&sums)[HeroBonusCount],
                                     const std::vector<HeroSkinLvlInfo>& owned);

    // Return a totem skill: by the hero's kind, or by the skill's family and level.
    const HeroTotemSkill* GetHeroTotemSkillInfo(uint16_t id);
    const HeroTotemSkill* GetHeroTotemSkillInfo(uint16_t mark, uint8_t level);
    // Returns the level that a hero's skill has in a Carved Post: neither above the post's nor his own.
    uint8_t GetHeroTotemSkillLv(uint8_t post, uint8_t skill) const { return std::min(post, skill); }
    // Returns the family of the skill that a Carved Post has for a kind of hero, or 0.
    uint16_t GetBuildingTotem(int32_t hero) const;

private:
    bool loadSkins(const Row& root);
    bool loadSkinUps(const Row& root);

    TableRegistry& m_registry;
    Table<T_HeroAwakeInfo> m_awakenings;
    uint16_t m_expBackItem = 0;
    int32_t m_expBackBase = 0;  // the experience for which one item is paid back
    int32_t m_commonItem = 0;
    Table<T_HeroSkinInfo, int32_t> m_skins;
    std::set<int32_t> m_marksWithSkins;
    std::map<int32_t, int32_t> m_changes;  // a hero's usual kind, by his kind with a skin
    std::vector<T_HeroSkinUp> m_skinUps;
    Table<HeroTotemSkill> m_totemSkills{Duplicates::FirstStays};
    std::map<int32_t, int32_t> m_buildingTotems;  // skill families, by `Id`
};

HeroSkinTables& heroSkinTables();

class HeroFateTables {
public:
    explicit HeroFateTables(TableRegistry& registry);

    const T_HeroFateInfo* GetHeroFateInfo(uint16_t mark);  // `mark`: a family of heroes
    // Returns the fates of a map, by the family of the heroes; null for a map without fates.
    const std::map<uint16_t, T_HeroFateInfo>* GetHeroFateByMap(uint8_t map);
    const T_HeroFateLvInfo* GetHeroFateLvInfoByType(uint8_t type, uint8_t level);
    const std::vector<T_HeroFateLvInfo>* GetHeroFateLvVec(uint16_t mark);  // all levels for a family
    bool IsHeroFateMapOpen(uint8_t map);
    // Doesn't read the table: it has to be loaded before.
    const T_HeroFateMapInfo* GetHeroFateMapInfo(uint8_t map) const { return m_maps.find(map); }
    uint16_t fateHeroMax() const { return m_heroMax; }  // the number of fates, for screens

private:
    bool loadFates(const Row& root);
    bool loadMaps(const Row& root);

    TableRegistry& m_registry;
    uint16_t m_heroMax = 0;
    std::map<uint8_t, std::map<uint16_t, T_HeroFateInfo>> m_fates;  // by map and family
    std::map<uint8_t, std::vector<T_HeroFateLvInfo>> m_levels;      // by type
    std::set<uint8_t> m_openMaps;
    Table<T_HeroFateMapInfo, uint8_t> m_maps;
};

HeroFateTables& heroFateTables();

// Camps with their guardians, prices of hero draws, exchanges of keepsakes, and the manual.
class HeroCampTables {
public:
    explicit HeroCampTables(TableRegistry& registry);

    // `type` is the race of a camp, `level` that of its guardian.
    const T_HeroCamp* GetHeroCampInfo(uint16_t type);
    const T_HeroCampLvlInfo* GetHeroCampLvlInfo(uint16_t type, uint16_t level);
    // Sets `values` to what a hero of this race gains from the guardian: the attributes by `HeroBonus`, and
    // in the last place `raceBonus` * 256 + `raceResist`. Returns false, and sets 0, for an unknown level.
    bool GetHeroProtectorAttrValue(uint32_t (&values)[HeroBonusCount + 1], int32_t type, uint8_t level);
    // Returns the battle power that camps need.
    int32_t campPower();
    // The guardians' level in the championship; 0: they don't take part.
    int32_t championshipOfCamps() const { return m_championship; }

    // Except `GetHeroManual`, these functions don't read the tables: they have to be loaded before.
    // `GetHeroDrawHonor` returns the price in ribbons for draw number `draw`, from 1, or -1 if there is none.
    int32_t GetHeroDrawHonor(int32_t draw) const;
    int32_t GetHeroDrawMaxHonor() const { return m_maxHonor; }  // the highest price of a draw
    // How many heroes a player can draw for ribbons.
    int32_t GetHeroDrawMaxHonorCount() const { return int32_t(m_drawHonor.size()); }
    // `kind`: the page of heroes for keepsakes.
    const T_HeroClipExChangeInfo* GetHeroClipExChangeInfo(uint8_t kind) const { return m_clips.find(kind); }
    // Returns the price of a hero in keepsakes; 0: he isn't sold.
    uint32_t GetHeroClipNum(uint16_t hero) const;

    const Table<T_HeroManualInfo>& GetHeroManual();
    const T_HeroManualInfo* GetHeroManualInfo(uint16_t id) const { return m_manual.find(id); }

private:
    bool loadCamps(const Row& root);

    TableRegistry& m_registry;
    int32_t m_campPower = 0, m_championship = 0, m_maxHonor = 0;
    Table<T_HeroCamp> m_camps;
    std::map<uint8_t, int32_t> m_drawHonor;  // by the number of the draw
    Table<T_HeroClipExChangeInfo, uint8_t> m_clips;
    Table<T_HeroManualInfo> m_manual;
};

HeroCampTables& heroCampTables();

// Relics (hallows), peak levels, and the bonuses that buildings get from their heroes.
class HeroBonusTables {
public:
    explicit HeroBonusTables(TableRegistry& registry);

    // The functions up to `GetVecTopLevelByLvl` don't read the tables: they have to be loaded before.
    const T_Hallow* GetHallowInfoByID(uint8_t id) const { return m_hallows.find(id); }
    // Return a relic, or one of its levels, by the id of the level.
    const T_Hallow* GetHallowInfoByEqpt(uint8_t equipment) const;
    const HallowEquipment* GetHallowEqptInfo(uint8_t equipment) const;
    // `GetTopLevelInfoByLvl` returns the row of a peak level, `GetVecTopLevelByLvl` all rows of its peak.
    const TopLevelInfo* GetTopLevelInfoByLvl(int32_t id) const;
    int32_t GetAddBattlePowerByTopLevel(int32_t level) const;  // the sum for all peak levels up to this one
    std::vector<TopLevelInfo> GetVecTopLevelByLvl(int32_t id) const;  // the last peak for an unknown level

    // Sets `sums` to the attributes of all peak levels up to this one, by `HeroBonus`. Returns true.
    bool GetHeroTopLevelAttr(uint32_t (&sums)[HeroBonusCount], uint16_t level);

    // What a tower gains. `type`: the tower, as `towerKind` numbers it; `subType`: the heroes' quality.
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfoByLevel(uint8_t type, uint8_t subType,
                                                                           uint8_t level);
    // Returns the next level, or the last level if there is no next one.
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfoNext(uint16_t type, uint8_t subType,
                                                                        uint8_t level);
    // Returns the level that heroes with this experience have reached; null below the first.
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfo(uint8_t type, uint8_t subType,
                                                                    int32_t experience);

private:
    bool loadHallows(const Row& root);
    bool loadTopLevels(const Row& root);
    bool loadBindings(const Row& root);
    const T_BuildingBindHeroInfo* binding(int type, int subType);

    TableRegistry& m_registry;
    // If the file has a second element with the same id, its levels are added to the first.
    Table<T_Hallow, uint8_t> m_hallows{Duplicates::FirstStays};
    std::vector<TopLevelInfo> m_topLevels;
    std::vector<T_BuildingBindHeroInfo> m_bindings;
};

HeroBonusTables& heroBonusTables();
