#pragma once

#include <array>
#include <set>

#include "Classes/Data/HeroGrowth.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

// Awakening, skins and totem skills.
class HeroSkinTables {
public:
    explicit HeroSkinTables(TableRegistry& registry);

    const T_HeroAwakeInfo* GetHeroAwarkInfo(uint16_t hero) const {
        return m_awakenings.find(hero);
    }  // as loaded
    int32_t expBackBase() const { return m_expBackBase; }
    uint16_t expBackItem() const { return m_expBackItem; }

    const Table<T_HeroSkinInfo, int32_t>& GetHeroSkins();
    const T_HeroSkinInfo* GetHeroSkinInfo(int32_t skin);
    int HasHeroSkin(int32_t mark);
    int32_t GetHeroSkinChangeId(int32_t id);
    int32_t GetHeroSkinComItemId();
    bool GetHeroSkin(int32_t hero, std::vector<T_HeroSkinInfo>& skins);
    const T_HeroSkinUp* GetHeroSkinUpInfo(int32_t skin);
    const T_HeroSkinUpLvl* GetHeroSkinUp(int32_t skin, int32_t level);
    // What all levels reached so far add together.
    bool GetHeroSkinUpgradeAttrValue(uint32_t (&sums)[7], const std::vector<HeroSkinLvlInfo>& owned);

    const HeroTotemSkill* GetHeroTotemSkillInfo(uint16_t id);
    const HeroTotemSkill* GetHeroTotemSkillInfo(uint16_t mark, uint8_t level);
    uint8_t GetHeroTotemSkillLv(uint8_t a, uint8_t b) const { return std::min(a, b); }
    // Totem mark of a building, 0 without one.
    uint16_t GetBuildingTotem(int32_t building) const;

private:
    bool loadSkins(const Row& root);
    bool loadSkinUps(const Row& root);

    TableRegistry& m_registry;
    Table<T_HeroAwakeInfo> m_awakenings;
    uint16_t m_expBackItem = 0;
    int32_t m_expBackBase = 0, m_commonItem = 0;
    Table<T_HeroSkinInfo, int32_t> m_skins;
    std::set<int32_t> m_marksWithSkins;
    std::map<int32_t, int32_t> m_changes;
    std::vector<T_HeroSkinUp> m_skinUps;
    Table<HeroTotemSkill> m_totemSkills{Duplicates::FirstStays};
    std::map<int32_t, int32_t> m_buildingTotems;
};

HeroSkinTables& heroSkinTables();

class HeroFateTables {
public:
    explicit HeroFateTables(TableRegistry& registry);

    const T_HeroFateInfo* GetHeroFateInfo(uint16_t mark);
    const std::map<uint16_t, T_HeroFateInfo>* GetHeroFateByMap(uint8_t map);
    const T_HeroFateLvInfo* GetHeroFateLvInfoByType(uint8_t type, uint8_t level);
    const std::vector<T_HeroFateLvInfo>* GetHeroFateLvVec(uint16_t mark);
    bool IsHeroFateMapOpen(uint8_t map);
    const T_HeroFateMapInfo* GetHeroFateMapInfo(uint8_t map) const { return m_maps.find(map); }  // as loaded
    uint16_t fateHeroMax() const { return m_heroMax; }

private:
    bool loadFates(const Row& root);
    bool loadMaps(const Row& root);

    TableRegistry& m_registry;
    uint16_t m_heroMax = 0;
    std::map<uint8_t, std::map<uint16_t, T_HeroFateInfo>> m_fates;  // by map, by mark
    std::map<uint8_t, std::vector<T_HeroFateLvInfo>> m_levels;      // by type
    std::set<uint8_t> m_openMaps;
    Table<T_HeroFateMapInfo, uint8_t> m_maps;
};

HeroFateTables& heroFateTables();

// Camps with their guardians, hero draws, fragments and the manual.
class HeroCampTables {
public:
    explicit HeroCampTables(TableRegistry& registry);

    const T_HeroCamp* GetHeroCampInfo(uint16_t type);
    const T_HeroCampLvlInfo* GetHeroCampLvlInfo(uint16_t type, uint16_t level);
    bool GetHeroProtectorAttrValue(uint32_t (&values)[8], int32_t type, uint8_t level);
    // The battle power from which camps open.
    int32_t campPower();
    int32_t championshipOfCamps() const { return m_championship; }

    // As loaded.
    int32_t GetHeroDrawHonor(int32_t draw) const;
    int32_t GetHeroDrawMaxHonor() const { return m_maxHonor; }
    int32_t GetHeroDrawMaxHonorCount() const { return int32_t(m_drawHonor.size()); }
    const T_HeroClipExChangeInfo* GetHeroClipExChangeInfo(uint8_t kind) const { return m_clips.find(kind); }
    uint32_t GetHeroClipNum(uint16_t hero) const;

    const Table<T_HeroManualInfo>& GetHeroManual();
    const T_HeroManualInfo* GetHeroManualInfo(uint16_t id) const { return m_manual.find(id); }

private:
    bool loadCamps(const Row& root);

    TableRegistry& m_registry;
    int32_t m_campPower = 0, m_championship = 0, m_maxHonor = 0;
    Table<T_HeroCamp> m_camps;
    std::map<uint8_t, int32_t> m_drawHonor;
    Table<T_HeroClipExChangeInfo, uint8_t> m_clips;
    Table<T_HeroManualInfo> m_manual;
};

HeroCampTables& heroCampTables();

// Hallows, peak levels, and what buildings gain from their hero.
class HeroBonusTables {
public:
    explicit HeroBonusTables(TableRegistry& registry);

    // As loaded.
    const T_Hallow* GetHallowInfoByID(uint8_t id) const { return m_hallows.find(id); }
    const T_Hallow* GetHallowInfoByEqpt(uint8_t equipment) const;
    const HallowEquipment* GetHallowEqptInfo(uint8_t equipment) const;
    const TopLevelInfo* GetTopLevelInfoByLvl(int32_t id) const;
    int32_t GetAddBattlePowerByTopLevel(int32_t level) const;
    std::vector<TopLevelInfo> GetVecTopLevelByLvl(int32_t id) const;

    bool GetHeroTopLevelAttr(uint32_t (&sums)[7], uint16_t level);

    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfoByLevel(uint8_t type, uint8_t subType,
                                                                           uint8_t level);
    // The next level, or the last one again.
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfoNext(uint16_t type, uint8_t subType,
                                                                        uint8_t level);
    const T_BuildingBindHeroLevelInfo* GetBuildingBindHeroLevelInfo(uint8_t type, uint8_t subType,
                                                                    int32_t experience);

private:
    bool loadHallows(const Row& root);
    bool loadTopLevels(const Row& root);
    bool loadBindings(const Row& root);
    const T_BuildingBindHeroInfo* binding(int type, int subType);

    TableRegistry& m_registry;
    Table<T_Hallow, uint8_t> m_hallows{Duplicates::FirstStays};  // a second element adds to the first
    std::vector<TopLevelInfo> m_topLevels;
    std::vector<T_BuildingBindHeroInfo> m_bindings;
};

HeroBonusTables& heroBonusTables();
