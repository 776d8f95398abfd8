// Tables of the uncharted lands: maps and plots, rules, season rewards, bosses, and positions in battles.
#pragma once

#include "Classes/Data/Goods.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/Table.h"
#include "Classes/Data/TableRegistry.h"

// What a field is for. `SpecialPlot`: has no meaning yet.
enum UnchartedPlot : uint8_t { NoPlot = 0, PlainPlot = 1, SpecialPlot = 2, ExitPlot = 3 };

// A field of a map.
struct T_UNC_PLOT {
    uint16_t Id = 0;
    uint8_t Type = NoPlot;  // an `UnchartedPlot`
    int32_t ImgId = 0;      // the ground; 0: no field
};

struct UnchartedSettings {
    int32_t MightLim = 0;         // the battle power that the lands need
    int32_t PayRefreshPrice = 0;  // credits to begin a floor anew
    int32_t AfLim = 40;           // the stamina up to which it returns with time
    int32_t MovAf = 0;            // stamina for a step
    int32_t AccAf = 0;            // stamina for an attack on monsters
    int32_t AccBossAf = 0;        // stamina for an attack on a boss
    int32_t KilledAf = 0;         // not used
    int32_t NumHero = 0;          // the most heroes in a line-up
    int32_t MaxNum = 0;           // the last floor
    int32_t SpikeMax = 0;         // how many battles on a floor the player can win by paying credits
    // How much stronger monsters and bosses get with each floor, in 1/10000.
    int32_t AddAtt = 0, AddHp = 0, AddAttBoss = 0, AddHpBoss = 0;
};

// Values that depend on `UnchartedMap::group`.
struct T_UNC_GROUP {
    uint8_t Id = 0;
    uint8_t heroLevel = 0, skillLevel = 0;  // levels of bosses and of their skills
    uint16_t KillGem = 0;                   // credits to win a lost battle after all
    uint16_t BossInt = 0;                   // score for a boss
    std::vector<ItemInfo> BossItem;         // the boss's gift on each floor, from the first
};

struct T_UNC_BOSS_HERO {
    uint16_t hero = 0;
    uint8_t talent = 0;
    int32_t x = 0, y = 0;  // map cells
};

struct T_UNC_BOSS {
    uint8_t BossId = 0;
    int32_t NameId = 0, TextId = 0;
    std::vector<T_UNC_BOSS_HERO> heroes;
};

// How much of a resource a season pays, by the player's score: `rate` and `base` are added.
struct SeasonRewardTemp {
    int32_t type = 0;  // as in `SeasonReward`
    int32_t rate = 0;  // amount for 10,000 points
    int32_t base = 0;
    int32_t most = 0;  // the highest sum
};
struct SeasonReward {
    // The resource for each `type`.
    static constexpr E_RewardType Kinds[] = {RewardBlueEssence, RewardKeepsakes, RewardRedEssence,
                                             RewardMerit, RewardScore};

    uint16_t type = 0;
    int32_t amount = 0;

    // Returns what the player gets; of type 0, if `type` is unknown.
    Goods goods() const { return type < std::size(Kinds) ? Goods{Kinds[type], 0, amount} : Goods{}; }
};

class StaticDB_Uncharted : public TableRegistry {
public:
    static StaticDB_Uncharted* Instance();
    StaticDB_Uncharted();

    // Reads the table number `step`, and increases it. Returns true after the last table. If a file is
    // missing, the next call tries it again.
    bool InitData(int32_t& step) { return TableRegistry::step(step, Stay); }

    // `GetMap`, `GetMightLim` and `GetSectionReward` read their table if necessary. The other getters find
    // nothing before it has been read.
    using Plots = std::map<uint16_t, T_UNC_PLOT>;  // by cell
    const Plots* GetMap(uint16_t map);             // null for an unknown map
    uint8_t GetPlotArea(uint16_t plot) const;      // how far the field is from the centre, from 0
    const UnchartedSettings* GetMightLim();        // all settings of the mode, never null
    const std::vector<SeasonRewardTemp>& seasonRewards() const { return m_seasonRewards; }
    // Returns the rewards for a score at the end of the season.
    std::vector<SeasonReward> GetSectionReward(uint32_t score);
    // These return null for an unknown id.
    const T_UNC_GROUP* GetGroupInfo(uint8_t id) const { return m_groups.find(id); }
    const T_UNC_BOSS* GetBossInfo(uint8_t id) const { return m_bosses.find(id); }
    // Returns the boss's gift on a floor, from 1; on floors that aren't in `BossItem`, its last one. Null if
    // the group has none.
    const ItemInfo* GetBossReward(uint8_t group, uint16_t floor) const;
    // Returns the map cell where a hero stands in battles against monsters. `id`: for the player's heroes the
    // place in the line-up, from 1; for monsters their place plus `MonsterPositions`.
    const T_Positon* GetBattlePosition(uint8_t id) const { return m_positions.find(id); }
    static constexpr int MonsterPositions = 10;

private:
    enum { Maps, Treasure, Positions };
    bool loadMaps(const Row& root);
    bool loadTreasure(const Row& root);

    std::map<uint16_t, Plots> m_maps;
    std::vector<std::vector<int32_t>> m_areas;  // fields of each ring around the centre
    UnchartedSettings m_settings;
    std::vector<SeasonRewardTemp> m_seasonRewards;
    Table<T_UNC_GROUP, uint8_t> m_groups{Duplicates::FirstStays};
    Table<T_UNC_BOSS, uint8_t> m_bosses{Duplicates::FirstStays};
    Table<T_Positon, uint8_t> m_positions;
};
