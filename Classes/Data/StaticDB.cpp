#include "Classes/Data/StaticDB.h"

StaticDB* StaticDB::Instance() {
    static StaticDB db;
    return &db;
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
      WorldTables(tables) {}

void StaticDB::Init() { _initLang(); }

int32_t StaticDB::GetHeroBindBuildingExp(int level, int add) const {
    constexpr int32_t steps[] = {1, 36, 90, 183, 356, 629, 1060, 2095, 3728};
    return steps[std::clamp(level, 1, 9) - 1] + add;
}

int32_t StaticDB::GetHeroPosyMeltingBlueEssence(int level) const {
    constexpr int32_t essence[] = {15000, 30000, 60000, 80000, 100000};
    return essence[std::clamp(level, 1, 5) - 1];
}

void StaticDB::AddCashShopInfo(T_CashShopInfo product) {
    T_CashShopInfo& place = m_products[product.pc_id];
    if (!place.pc_name.empty()) product.pc_name = place.pc_name;
    place = std::move(product);
}
