#include "Classes/Data/StaticDB.h"

#include "Classes/Platform/base/NotBuilt.h"

StaticDB* StaticDB::Instance() {
    static StaticDB db;
    return &db;
}

StaticDB::StaticDB() : StaticDB(static_cast<TableRegistry&>(*this)) {}
StaticDB::StaticDB(TableRegistry& tables) : TextTables(tables), SoldierTables(tables) {}

void StaticDB::Init() { _initLang(); }

int32_t StaticDB::GetHeroBindBuildingExp(int level, int add) const {
    constexpr int32_t steps[] = {1, 36, 90, 183, 356, 629, 1060, 2095, 3728};
    return steps[std::clamp(level, 1, 9) - 1] + add;
}

int32_t StaticDB::GetHeroPosyMeltingBlueEssence(int level) const {
    constexpr int32_t essence[] = {15000, 30000, 60000, 80000, 100000};
    return essence[std::clamp(level, 1, 5) - 1];
}

const T_BuildInfo* StaticDB::GetBuildInfo(uint16_t id) {
    auto row = m_buildings.find(id);
    return row == m_buildings.end() ? nullptr : row->second.get();
}
const T_BuildLvlInfo* StaticDB::GetBuildLvlInfo(uint16_t id, uint8_t level) {
    const T_BuildInfo* row = GetBuildInfo(id);
    return row && level > 0 && level <= row->Levels.size() ? &row->Levels[level - 1u] : nullptr;
}
void StaticDB::AddBuildInfo(uint16_t id, std::unique_ptr<T_BuildInfo> row) {
    m_buildings[id] = std::move(row);
}
const T_HeroInfo* StaticDB::GetHeroInfo(uint16_t) { return nullptr; }
const T_GoblinEventInfo* StaticDB::GetGoblinEventInfo(uint16_t) { return nullptr; }
const T_NobilityInfo* StaticDB::GetNobilityInfoByBattlePower(int32_t) { return nullptr; }
const PlayerResInfo* StaticDB::GetPlayerResInfo(uint8_t) { return nullptr; }
const T_SkillInfo* StaticDB::GetSkillInfo(uint16_t, uint8_t) { return nullptr; }
const T_MagicInfo* StaticDB::GetMagicInfo(uint8_t) { return nullptr; }
const T_MagicLvlInfo* StaticDB::GetMagicLvlInfo(uint8_t, uint8_t) { return nullptr; }
const T_EquipmentLvlInfo* StaticDB::GetEquipmentLvlInfo(uint16_t) { return nullptr; }
const T_EquipmentLvlInfo* StaticDB::GetConsumeItemInfo(uint16_t) { return nullptr; }
const std::vector<T_GuideHelpTypeInfo>& StaticDB::GetGuideHelpTypes() {
    static const std::vector<T_GuideHelpTypeInfo> none;
    return none;
}
const T_GuideHelpInfo* StaticDB::GetGuideHelpInfo(int32_t, int32_t) { return nullptr; }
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
