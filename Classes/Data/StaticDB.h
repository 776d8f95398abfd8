// Most static tables of the game. Each group of tables has a class that reads its files and finds its rows,
// in a header of its own; StaticDB inherits from them. Tables of single modes have registries of their own,
// such as StaticDB_ST.
#pragma once

#include <cstdint>
#include <map>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/EventTables.h"
#include "Classes/Data/Feeds.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/PetTables.h"
#include "Classes/Data/SandTableTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Data/TextTables.h"

// Names of columns that occur in many tables:
//     NameId, TextId          mostly ids of texts, for `GetTextInfo`
//     Mark                    shared by all levels or stages of the same thing
//     GS, Power               battle power
//     Gold, Crystal, Honor    coins, dew, ribbons
//     HeroChip, Cash          keepsakes, credits (sparks on the screen)
//
// `TableRegistry` has to be the first base, since the constructors of the others register their tables in it.
class StaticDB : public TableRegistry,
                 public TextTables,
                 public HeroTables,
                 public HeroSkinTables,
                 public HeroFateTables,
                 public HeroCampTables,
                 public HeroBonusTables,
                 public SoldierTables,
                 public BuildingTables,
                 public HomeTables,
                 public MagicTables,
                 public SkillTables,
                 public TalentTables,
                 public TaskTables,
                 public ItemTables,
                 public GearTables,
                 public SoulArmsTables,
                 public PetTables,
                 public DungeonTables,
                 public DefenceTables,
                 public ArenaTables,
                 public TeamTables,
                 public GuildTables,
                 public TerritoryTables,
                 public SandTableTables,
                 public EventTables,
                 public RewardTaskTables,
                 public WorldTables {
public:
    static StaticDB* Instance();
    StaticDB();

    // Reads the list of languages. The other tables are read by InitData; many also when they are first
    // needed.
    void Init();
    // Reads one table with each call, in the order of their ids. Returns true after the last. `step`: the
    // number of the next table, from 0, which each call increases.
    bool InitData(int32_t& step) { return TableRegistry::step(step, PassOver); }

    // --- Values that are in no file
    int32_t GetHeroBindBuildingExp(int skillLevel, int heroLevel) const;  // experience for his tower
    int32_t GetHeroPosyMeltingBlueEssence(int level) const;  // blue ink for melting an inscription
    int GetHeroRevivCash() const { return 10; }              // credits for reviving a hero

    // --- Data from web services. The getters return null for an unknown id or index.
    void ClearCashShopInfo();
    // Replaces a product that has the same id, but keeps its name.
    void AddCashShopInfo(T_CashShopInfo product);
    const T_CashShopInfo* GetCashShopInfo(int32_t id) const;
    void RemoveCashShopInfo(int32_t id);
    void ClearActivityInfo();
    void AddActivityInfo(T_ActivityInfo activity);
    const T_ActivityInfo* GetActivityInfo(int32_t index) const;
    void ClearActivityInfoEx();
    void AddActivityInfoEx(T_ActivityInfoEx activity);
    const T_ActivityInfoEx* GetActivityInfoEx(int32_t index) const;

private:
    // `tables` is this object itself, which its other base classes need.
    explicit StaticDB(TableRegistry& tables);

    // Shared by all objects of the class, since an update of data files doesn't change them.
    static inline std::map<int32_t, T_CashShopInfo> m_products;
    static inline std::map<int32_t, T_ActivityInfo> m_activities;
    static inline std::map<int32_t, T_ActivityInfoEx> m_activitiesEx;
};
