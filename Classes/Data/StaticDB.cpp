#include "Classes/Data/StaticDB.h"

#include <algorithm>

#include "Classes/Data/Newest.h"
#include "Classes/Data/OwnTable.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Platform/base/Globals.h"

namespace {

constexpr int vipTable = 18;

// Returns the value of a level, which counts from 1. Lower levels have the first value, higher ones the last.
template <size_t N>
int32_t ofLevel(const int32_t (&values)[N], int level) {
    return values[std::clamp(level, 1, int(N)) - 1];
}

template <class T>
const T* find(const std::map<int32_t, T>& table, int32_t id) {
    auto row = table.find(id);
    return row == table.end() ? nullptr : &row->second;
}

}  // namespace

int dataEdition = 0;

void readDataAgain() {
    Tinyxml_loader::Forget();
    ++dataEdition;
    ownTables().forget();
    ShopConfig::Instance()->Forget();
    StaticDB::Instance()->Init();
}

StaticDB* StaticDB::Instance() {
    static Newest<StaticDB> db;
    return db.get();
}

StaticDB::StaticDB() : StaticDB(static_cast<TableRegistry&>(*this)) {}
StaticDB::StaticDB(TableRegistry& tables)
    : TextTables(tables),
      HeroTables(tables),
      HeroSkinTables(tables),
      HeroFateTables(tables),
      HeroCampTables(tables),
      HeroBonusTables(tables),
      SoldierTables(tables),
      BuildingTables(tables),
      HomeTables(tables),
      MagicTables(tables),
      SkillTables(tables),
      TalentTables(tables),
      TaskTables(tables),
      ItemTables(tables),
      GearTables(tables),
      SoulArmsTables(tables),
      PetTables(tables),
      DungeonTables(tables),
      DefenceTables(tables),
      ArenaTables(tables),
      TeamTables(tables),
      GuildTables(tables),
      TerritoryTables(tables),
      SandTableTables(tables),
      EventTables(tables),
      RewardTaskTables(tables),
      WorldTables(tables) {
    if (IsVelmoraVersion())
        registerTable(vipTable, "qz_data/Vip_Level.xml",
                      [](const Row& root) { return VipLevels::get().load(root); });
}

void StaticDB::Init() { _initLang(); }

int32_t StaticDB::GetHeroBindBuildingExp(int skillLevel, int heroLevel) const {
    constexpr int32_t forSkill[] = {1, 36, 90, 183, 356, 629, 1060, 2095, 3728};
    return ofLevel(forSkill, skillLevel) + heroLevel;
}

int32_t StaticDB::GetHeroPosyMeltingBlueEssence(int level) const {
    constexpr int32_t essence[] = {15'000, 30'000, 60'000, 80'000, 100'000};
    return ofLevel(essence, level);
}

// --- Data from web services

void StaticDB::ClearCashShopInfo() { m_products.clear(); }
void StaticDB::AddCashShopInfo(T_CashShopInfo product) {
    T_CashShopInfo& place = m_products[product.pc_id];
    if (!place.pc_name.empty()) product.pc_name = place.pc_name;
    place = std::move(product);
}
const T_CashShopInfo* StaticDB::GetCashShopInfo(int32_t id) const { return find(m_products, id); }
void StaticDB::RemoveCashShopInfo(int32_t id) { m_products.erase(id); }

void StaticDB::ClearActivityInfo() { m_activities.clear(); }
void StaticDB::AddActivityInfo(T_ActivityInfo activity) {
    m_activities[activity.Index] = std::move(activity);
}
const T_ActivityInfo* StaticDB::GetActivityInfo(int32_t index) const { return find(m_activities, index); }

void StaticDB::ClearActivityInfoEx() { m_activitiesEx.clear(); }
void StaticDB::AddActivityInfoEx(T_ActivityInfoEx activity) {
    m_activitiesEx[activity.Index] = std::move(activity);
}
const T_ActivityInfoEx* StaticDB::GetActivityInfoEx(int32_t index) const {
    return find(m_activitiesEx, index);
}

// --- Groups of tables, each of which is declared in its own header. So callers include only what they need.

TextTables& textTables() { return *StaticDB::Instance(); }
HeroTables& heroTables() { return *StaticDB::Instance(); }
HeroSkinTables& heroSkinTables() { return *StaticDB::Instance(); }
HeroFateTables& heroFateTables() { return *StaticDB::Instance(); }
HeroCampTables& heroCampTables() { return *StaticDB::Instance(); }
HeroBonusTables& heroBonusTables() { return *StaticDB::Instance(); }
SoldierTables& soldierTables() { return *StaticDB::Instance(); }
BuildingTables& buildingTables() { return *StaticDB::Instance(); }
HomeTables& homeTables() { return *StaticDB::Instance(); }
MagicTables& magicTables() { return *StaticDB::Instance(); }
SkillTables& skillTables() { return *StaticDB::Instance(); }
TalentTables& talentTables() { return *StaticDB::Instance(); }
TaskTables& taskTables() { return *StaticDB::Instance(); }
ItemTables& itemTables() { return *StaticDB::Instance(); }
GearTables& gearTables() { return *StaticDB::Instance(); }
SoulArmsTables& soulArmsTables() { return *StaticDB::Instance(); }
PetTables& petTables() { return *StaticDB::Instance(); }
DungeonTables& dungeonTables() { return *StaticDB::Instance(); }
DefenceTables& defenceTables() { return *StaticDB::Instance(); }
ArenaTables& arenaTables() { return *StaticDB::Instance(); }
TeamTables& teamTables() { return *StaticDB::Instance(); }
GuildTables& guildTables() { return *StaticDB::Instance(); }
TerritoryTables& territoryTables() { return *StaticDB::Instance(); }
SandTableTables& sandTableTables() { return *StaticDB::Instance(); }
EventTables& eventTables() { return *StaticDB::Instance(); }
RewardTaskTables& rewardTaskTables() { return *StaticDB::Instance(); }
WorldTables& worldTables() { return *StaticDB::Instance(); }
