#include "Classes/Data/StaticDB.h"

#include "Classes/Platform/base/NotBuilt.h"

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
      PetTables(tables) {}

void StaticDB::Init() { _initLang(); }

int32_t StaticDB::GetHeroBindBuildingExp(int level, int add) const {
    constexpr int32_t steps[] = {1, 36, 90, 183, 356, 629, 1060, 2095, 3728};
    return steps[std::clamp(level, 1, 9) - 1] + add;
}

int32_t StaticDB::GetHeroPosyMeltingBlueEssence(int level) const {
    constexpr int32_t essence[] = {15000, 30000, 60000, 80000, 100000};
    return essence[std::clamp(level, 1, 5) - 1];
}

const T_GoblinEventInfo* StaticDB::GetGoblinEventInfo(uint16_t) { return nullptr; }
int StaticDB::GetVipLevelByRMB(int32_t) { return -1; }
int StaticDB::GoblinTimeExchange(int32_t) {
    NOT_BUILT("StaticDB::GoblinTimeExchange");
    return 0;
}

void StaticDB::AddCashShopInfo(T_CashShopInfo product) {
    T_CashShopInfo& place = m_products[product.pc_id];
    if (!place.pc_name.empty()) product.pc_name = place.pc_name;
    place = std::move(product);
}
