// Tables that only the uncharted lands use: maps and plots, rules, season rewards, bosses, and positions in
// battles.
#pragma once

#include "Classes/Data/Goods.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/Table.h"
#include "Classes/Data/TableRegistry.h"

struct T_UNC_PLOT {
    uint16_t Id = 0;
    uint8_t Type = 0;
    int32_t ImgId = 0;
};

struct UnchartedSettings {
    int32_t MightLim = 0, PayRefreshPrice = 0, AfLim = 40, MovAf = 0, AccAf = 0, KilledAf = 0, AccBossAf = 0;
    int32_t NumHero = 0, MaxNum = 0, SpikeMax = 0, AddAtt = 0, AddHp = 0, AddAttBoss = 0, AddHpBoss = 0;
};

struct T_UNC_GROUP {
    uint8_t Id = 0, heroLevel = 0, skillLevel = 0;
    uint16_t KillGem = 0, BossInt = 0;
    std::vector<ItemInfo> BossItem;
};

struct T_UNC_BOSS_HERO {
    uint16_t hero = 0;
    uint8_t talent = 0;
    int32_t x = 0, y = 0;
};

struct T_UNC_BOSS {
    uint8_t BossId = 0;
    int32_t NameId = 0, TextId = 0;
    std::vector<T_UNC_BOSS_HERO> heroes;
};

struct SeasonRewardTemp {
    int32_t values[4] = {};
};
struct SeasonReward {
    uint16_t type = 0;
    int32_t amount = 0;
};

class StaticDB_Uncharted : public TableRegistry {
public:
    static StaticDB_Uncharted* Instance();
    StaticDB_Uncharted();

    // Reads one table with each call. If a file is missing, the next call tries it again.
    bool InitData(int32_t& step) { return TableRegistry::step(step, Positions, Stay); }

    using Plots = std::map<uint16_t, T_UNC_PLOT>;
    const Plots* GetMap(uint16_t map);
    uint8_t GetPlotArea(uint16_t plot) const;
    const UnchartedSettings* GetMightLim();
    const std::vector<SeasonRewardTemp>& seasonRewards() const { return m_seasonRewards; }
    // Returns the rewards for a score at the end of the season.
    std::vector<SeasonReward> GetSectionReward(uint32_t score);
    const T_UNC_GROUP* GetGroupInfo(uint8_t id) const { return m_groups.find(id); }
    const T_UNC_BOSS* GetBossInfo(uint8_t id) const { return m_bosses.find(id); }
    const ItemInfo* GetBossReward(uint8_t group, uint16_t index) const;
    const T_Positon* GetBattlePosition(uint8_t id) const { return m_positions.find(id); }

private:
    enum { Maps, Treasure, Positions };
    bool loadMaps(const Row& root);
    bool loadTreasure(const Row& root);

    std::map<uint16_t, Plots> m_maps;
    std::vector<std::vector<int32_t>> m_areas;
    UnchartedSettings m_settings;
    std::vector<SeasonRewardTemp> m_seasonRewards;
    Table<T_UNC_GROUP, uint8_t> m_groups{Duplicates::FirstStays};
    Table<T_UNC_BOSS, uint8_t> m_bosses{Duplicates::FirstStays};
    Table<T_Positon, uint8_t> m_positions;
};
