// The static tables as their neighbours read them. Only what the player model needs so far, and nothing is
// read from files yet.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Data/Feeds.h"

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

struct T_SoldierInfo {
    uint16_t Id = 0;
    uint8_t Space = 0;
};

struct T_HeroInfo {
    uint16_t Id = 0;
    uint8_t UnFight = 0;
};

struct T_GoblinEventInfo {
    uint16_t Id = 0;
};

struct T_NobilityInfo {
    uint8_t index = 0;
    int32_t Might = 0;
};

// A kind of resource, as the player reads about it.
struct PlayerResInfo {
    uint16_t Id = 0;
    std::string Comment, Icon;
    int32_t NameID = 0, Tip = 0;  // texts
};

class StaticDB {
public:
    static StaticDB* Instance();

    void Init();
    // One table a call; true after the last.
    bool InitData(int32_t& step);
    int tableCount() const { return 0; }
    bool LoadTextInfo();

    const T_BuildInfo* GetBuildInfo(uint16_t id);
    const T_BuildLvlInfo* GetBuildLvlInfo(uint16_t id, uint8_t level);
    void AddBuildInfo(uint16_t id, std::unique_ptr<T_BuildInfo> row);
    const T_SoldierInfo* GetSoldierInfo(uint16_t id);
    const T_HeroInfo* GetHeroInfo(uint16_t id);
    const T_GoblinEventInfo* GetGoblinEventInfo(uint16_t id);
    const T_NobilityInfo* GetNobilityInfoByBattlePower(int32_t power);
    const PlayerResInfo* GetPlayerResInfo(uint8_t kind);
    int GetVipLevelByRMB(int32_t paid);
    int GetDungenNum() { return 10; }  // attempts a day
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
    template <class T>
    static const T* find(const std::map<int32_t, T>& table, int32_t id) {
        auto row = table.find(id);
        return row == table.end() ? nullptr : &row->second;
    }

    std::map<uint16_t, std::unique_ptr<T_BuildInfo>> m_buildings;
    std::map<int32_t, T_CashShopInfo> m_products;
    std::map<int32_t, T_ActivityInfo> m_activities;
    std::map<int32_t, T_ActivityInfoEx> m_activitiesEx;
};

// Empty for an unknown id.
const std::string& GetTextInfo(uint32_t id);
