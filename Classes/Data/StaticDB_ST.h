// Tables of the Sand Table: plots, levels, teams of monsters, stamina and bosses. Its buildings and finds are
// in SandTableTables.h.
#pragma once

#include <array>
#include <map>
#include <set>
#include <vector>

#include "Classes/Data/Table.h"
#include "Classes/Data/TableRegistry.h"

// A field of the Sand Table.
struct T_STL_PLOT {
    uint8_t Type = 0;     // a `SandTableField::Kind`
    uint16_t NeedLv = 0;  // the player's level on the Sand Table at which the field opens
    uint16_t Id = 0;      // its cell on the map
    int32_t ImgId = 0;    // picture of the ground; 0: no field
    int32_t ImgId2 = 0;   // picture of the building or find on the field
    int32_t ImgId3 = 0;   // the same while the field is chosen; 0: it stays as it is
};

struct T_STL_LevelExp {
    uint8_t Level = 1;
    uint8_t MonsterNum = 0, EventNum = 0;  // not used
    uint8_t BuySP = 0;                     // how often the player can buy stamina in a day
    uint16_t MaxSP = 0;                    // the stamina up to which it returns with time
    int32_t Exp = 0;                       // the total experience at which the level begins
};

struct ST_MONSTER {
    int32_t hero = 0, level = 0;  // 0: the slot is empty
};

struct T_ST_Boss {
    int32_t ID = 0;
    int32_t monster = 0;           // kind of the hero who fights as the boss
    std::set<uint16_t> items;      // not used
    std::set<uint8_t> currencies;  // not used
    std::vector<int32_t> texts;    // ids of the lines that describe the boss
};

class StaticDB_ST : public TableRegistry {
public:
    static StaticDB_ST* Instance();
    StaticDB_ST();

    // Reads table number `step`, and increases `step`. Returns true after the last table. If a file is
    // missing, `step` stays, and the next call tries again.
    bool InitData(int32_t& step) { return TableRegistry::step(step, Stay); }

    // Functions that return a pointer return null for an unknown id.
    const T_STL_PLOT* GetSTLPlotInfo(int32_t id) const { return m_plots.find(uint16_t(id)); }
    // Fills `plots` with the fields that open above level `above`, up to level `upTo`.
    void GetAdditionPlots(std::map<uint16_t, T_STL_PLOT>& plots, uint16_t above, uint16_t upTo) const;

    const T_STL_LevelExp* GetSTLvlInfo(uint8_t level) const { return m_levels.find(level); }
    int32_t GetSTLExpByLvl(uint8_t level) const;  // 0 for an unknown level
    uint8_t GetBuySp(uint8_t level) const;        // how often the player can buy stamina in a day
    int32_t GetSandTableLvl(int32_t experience);  // the level of a player with this total experience
    uint32_t GetSTPowerLimit();                   // the battle power that the Sand Table needs

    // --- Teams of monsters
    static constexpr size_t TeamSlots = 9;
    using Team = std::vector<ST_MONSTER>;  // by slot
    // Fills `slots` with the team. For an unknown id, all slots are empty.
    void GetSTMonsterTeam(int32_t team, Team& slots) const;
    // Returns the kind of one of the team's strongest heroes, at random; 0 for an unknown id.
    int32_t GetSTMonsterTeamHead(int32_t team);
    // Return what it costs to beat a team at once, in credits, and to attack it, in stamina.
    int32_t GetGodKillSTMosterCost(int32_t team) const;
    int32_t GetKillSTMosterSPCost(int32_t team) const;

    // --- Stamina and bosses
    // Returns the price in credits of stamina. `purchase`: how often the player has bought some today.
    int32_t GetBuySPNeedCredit(int32_t purchase) const;
    int32_t GetRestoreSP() const { return m_restoreSP; }  // stamina for each purchase
    const T_ST_Boss* GetSTBossInfo(int32_t id) const;
    // Sent to the server, so that it knows which bosses the game has.
    uint16_t bossVersion() const { return m_bossVersion; }

private:
    enum { Plots, Levels, Monsters, Stamina, Bosses };  // ids of the tables
    bool loadMonsters(const Row& root);
    bool loadBosses(const Row& root);

    struct MonsterTeam {
        std::array<ST_MONSTER, TeamSlots> slots;
        std::vector<int32_t> heads;  // the strongest heroes
        int32_t UseGems = 10;        // credits to beat the team at once
        int32_t UseSP = 1;           // stamina to attack it
    };
    const MonsterTeam& teamOf(int32_t id) const;  // an empty team with the usual prices for an unknown id

    Table<T_STL_PLOT> m_plots{Duplicates::FirstStays};
    Table<T_STL_LevelExp, uint8_t> m_levels{Duplicates::FirstStays};
    uint32_t m_powerLimit = 5000;
    Table<MonsterTeam, int32_t> m_teams;
    std::vector<int32_t> m_staminaPrices;  // in credits, by the number of earlier purchases of the day
    int32_t m_restoreSP = 0;
    std::vector<T_ST_Boss> m_bosses;
    uint16_t m_bossVersion = 0;
};
