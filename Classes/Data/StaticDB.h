// Every static table of the game. Each family of tables has a header of its own for its records, and a class
// that reads them and answers for them; StaticDB is all of these together.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Data/Feeds.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Data/TextTables.h"

struct T_BuildLvlInfo {
    uint32_t Upgrade_Time = 0;
    int32_t Resource_Productivity = 0;  // an hour
    int32_t Resources_Stored = 0;
    int32_t Hero_Max_Number = 0;
};

struct T_BuildInfo {
    uint16_t Id = 0;
    uint8_t Type = 0, SubType = 0;
    std::vector<T_BuildLvlInfo> Levels;
};

struct T_HeroInfo {
    uint16_t Id = 0;
    int32_t NameId = 0;
    uint8_t Quality = 0, Star = 0;
    int16_t Skill1 = 0;
    std::string Icon_s;
    uint8_t UnFight = 0;
};

struct T_GoblinEventInfo {
    uint16_t Id = 0;
};

struct T_NobilityInfo {
    uint8_t index = 0;
    int32_t Might = 0;
    std::string Icon, Icon1;
};

struct T_SkillInfo {
    int32_t TextId = 0;
};

struct T_MagicInfo {
    std::string ImageIcon;
};

struct T_MagicLvlInfo {
    int32_t NameID = 0, TextId = 0;
};

struct T_ItemInfo {
    uint16_t Id = 0;
    uint8_t GroupType = 0;  // 3 inscriptions, 5 runes
    uint8_t Quality = 0;
    int32_t NameId = 0;
    std::string IconPath;
};

// One level of an inscription or a rune.
struct T_EquipmentLvlInfo {
    uint8_t Lvl = 0, Position = 0;
    int32_t Icon = 0;
};

// The guide through the features: groups of entries.
struct T_GuideHelpInfo {
    uint8_t Level = 0, State = 0;
    int32_t CommentID = 0, CommentID1 = 0, Ability = 0;
    std::string ImageIcon;
    std::vector<std::string> Awards;
};

struct T_GuideHelpTypeInfo {
    uint8_t ID = 0;
    int32_t Name = 0;
    std::vector<T_GuideHelpInfo> entries;
};

// A kind of resource, as the player reads about it.
struct PlayerResInfo {
    uint16_t Id = 0;
    std::string Comment, Icon;
    int32_t NameID = 0, Tip = 0;  // texts
};

// The registry comes first: the families put their tables into it when they are made.
class StaticDB : public TableRegistry, public TextTables, public SoldierTables {
public:
    static StaticDB* Instance();
    StaticDB();

    // Reads the language list; everything else waits until it is asked for.
    void Init();
    // One table a call, in the order of their ids; true after the last.
    bool InitData(int32_t& step) { return TableRegistry::step(step, lastTable, PassOver); }
    static constexpr int lastTable = 77;

    // The level a hero-bound building's experience stands for, and other figures that no file holds.
    int32_t GetHeroBindBuildingExp(int level, int add) const;
    int32_t GetHeroPosyMeltingBlueEssence(int level) const;
    int GetHeroRevivCash() const { return 10; }

    const T_BuildInfo* GetBuildInfo(uint16_t id);
    const T_BuildLvlInfo* GetBuildLvlInfo(uint16_t id, uint8_t level);
    void AddBuildInfo(uint16_t id, std::unique_ptr<T_BuildInfo> row);
    const T_HeroInfo* GetHeroInfo(uint16_t id);
    const T_GoblinEventInfo* GetGoblinEventInfo(uint16_t id);
    const T_NobilityInfo* GetNobilityInfoByBattlePower(int32_t power);
    const PlayerResInfo* GetPlayerResInfo(uint8_t kind);
    const T_SkillInfo* GetSkillInfo(uint16_t mark, uint8_t level);
    const T_MagicInfo* GetMagicInfo(uint8_t spell);
    const T_MagicLvlInfo* GetMagicLvlInfo(uint8_t spell, uint8_t level);
    const T_ItemInfo* GetItemDBInfo(uint16_t id) { return find(m_items, id); }
    void AddItemInfo(T_ItemInfo row) { m_items[row.Id] = std::move(row); }
    const T_EquipmentLvlInfo* GetEquipmentLvlInfo(uint16_t id);
    const T_EquipmentLvlInfo* GetConsumeItemInfo(uint16_t id);
    const std::vector<T_GuideHelpTypeInfo>& GetGuideHelpTypes();
    const T_GuideHelpInfo* GetGuideHelpInfo(int32_t group, int32_t level);
    int GetVipLevelByRMB(int32_t paid);
    int GetDungenNum() { return 10; }  // attempts a day
    int GetBest3Limit() { return 5; }  // best-of-three games a day
    uint32_t GetSTPowerLimit() { return 0; }
    int GoblinTimeExchange(int32_t seconds);

    // --- Filled by the feeds
    void ClearCashShopInfo() { m_products.clear(); }
    void AddCashShopInfo(T_CashShopInfo product);
    const T_CashShopInfo* GetCashShopInfo(int32_t id) const { return find(m_products, id); }
    void RemoveCashShopInfo(int32_t id) { m_products.erase(id); }
    void ClearActivityInfo() { m_activities.clear(); }
    void AddActivityInfo(T_ActivityInfo activity) { m_activities[activity.Index] = std::move(activity); }
    const T_ActivityInfo* GetActivityInfo(int32_t index) const { return find(m_activities, index); }
    void ClearActivityInfoEx() { m_activitiesEx.clear(); }
    void AddActivityInfoEx(T_ActivityInfoEx activity) {
        m_activitiesEx[activity.Index] = std::move(activity);
    }
    const T_ActivityInfoEx* GetActivityInfoEx(int32_t index) const { return find(m_activitiesEx, index); }

private:
    explicit StaticDB(TableRegistry& tables);  // itself, for the families

    template <class T>
    static const T* find(const std::map<int32_t, T>& table, int32_t id) {
        auto row = table.find(id);
        return row == table.end() ? nullptr : &row->second;
    }

    std::map<uint16_t, std::unique_ptr<T_BuildInfo>> m_buildings;
    std::map<int32_t, T_ItemInfo> m_items;
    std::map<int32_t, T_CashShopInfo> m_products;
    std::map<int32_t, T_ActivityInfo> m_activities;
    std::map<int32_t, T_ActivityInfoEx> m_activitiesEx;
};
