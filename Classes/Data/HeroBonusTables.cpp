#include "Classes/Data/HeroGrowthTables.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Ids of tables in StaticDB.
constexpr int hallowTable = 44, topLevelTable = 76, bindingTable = 16;

}  // namespace

HeroBonusTables::HeroBonusTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(hallowTable, "qz_data/Hallow.xml",
                           [this](const Row& root) { return loadHallows(root); });
    registry.registerTable(topLevelTable, "qz_data/TopLevel.xml",
                           [this](const Row& root) { return loadTopLevels(root); });
    registry.registerTable(bindingTable, "qz_data/BuildingBindHero.xml",
                           [this](const Row& root) { return loadBindings(root); });
}

bool HeroBonusTables::loadHallows(const Row& root) {
    for (Row row : root) {
        T_Hallow& hallow = m_hallows.add(row.u8("Id"), T_Hallow());
        row.read({{"Id", &hallow.Id},
                  {"MaxEquippedNumber", &hallow.MaxEquippedNumber},
                  {"UnlockId", &hallow.UnlockId},
                  {"UnlockNumber", &hallow.UnlockNumber},
                  {"NameId", &hallow.NameId},
                  {"openDesc", &hallow.openDesc},
                  {"Icon", &hallow.Icon},
                  {"UIIcon", &hallow.UIIcon}});
        uint8_t step = 0;
        for (Row part : row)
            hallow.equipment[part.u8("Id")] = {.Id = part.u8("Id"),
                                               .NextId = part.u8("NextId"),
                                               .step = ++step,
                                               .Merit = part.i32("Merit"),
                                               .BattlePower = part.i32("BattlePower"),
                                               .Desc = part.i32("Desc"),
                                               .SkillId = numbers<uint16_t>(part.text("SkillId")),
                                               .hallow = &hallow};
    }
    return true;
}

bool HeroBonusTables::loadTopLevels(const Row& root) {
    for (Row row : root) {
        TopLevelInfo peak;
        row.read({{"ID", &peak.ID},
                  {"Icon", &peak.Icon},
                  {"NeedExp", &peak.NeedExp},
                  {"Lv", &peak.Lv},
                  {"ShowLv", &peak.ShowLv},
                  {"Text", &peak.Text},
                  {"GS", &peak.GS}});
        const std::pair<const char*, int32_t*> attributes[] = {
            {"Attack", &peak.Attack},     {"HP", &peak.HP},           {"Roquet", &peak.Roquet},
            {"Tenacity", &peak.Tenacity}, {"Hit_DMG", &peak.Hit_DMG}, {"Dodge", &peak.Dodge},
            {"Crit", &peak.Crit}};
        for (auto [name, attribute] : attributes) {
            if (!row.has(name)) continue;
            *attribute = row.i32(name);
            peak.value = *attribute;
        }
        const bool endsStage = peak.ID % StepsOfPeak == 0;
        if (endsStage) {
            peak.StageAttack = peak.Attack;
            peak.StageHP = peak.HP;
        }
        peak.Cost = groups<3>(row.text("Cost"), Count::Exactly, [](const auto& n) { return Goods::of(n); });
        m_topLevels.push_back(std::move(peak));
    }
    return true;
}

bool HeroBonusTables::loadBindings(const Row& root) {
    for (Row group : root) {
        T_BuildingBindHeroInfo binding{.Type1 = group.u8("Type1"), .Type2 = group.u8("Type2")};
        for (Row row : group) {
            T_BuildingBindHeroLevelInfo bonus;
            bonus.Type2 = binding.Type2;
            bonus.level = uint8_t(binding.Levels.size() + 1);
            row.read({{"Exp", &bonus.Exp},
                      {"Defense_Attack", &bonus.Defense_Attack},
                      {"Attack_Favorite", &bonus.Attack_Favorite},
                      {"Defense_Hp", &bonus.Defense_Hp},
                      {"Defense_Range", &bonus.Defense_Range},
                      {"Harm_Heroes", &bonus.Harm_Heroes},
                      {"Defense_Attack2", &bonus.Defense_Attack2},
                      {"AOE_Range", &bonus.AOE_Range},
                      {"AOE_Number", &bonus.AOE_Number},
                      {"Fired_2Shots", &bonus.Fired_2Shots},
                      {"Shells_Number", &bonus.Shells_Number},
                      {"Defense_Attack_Speed", &bonus.Defense_Attack_Speed},
                      {"SkillId", &bonus.SkillId},
                      {"TextId", &bonus.TextId},
                      {"NameId", &bonus.NameId}});
            binding.Levels.push_back(bonus);
        }
        m_bindings.push_back(std::move(binding));
    }
    return true;
}

const T_Hallow* HeroBonusTables::GetHallowInfoByEqpt(uint8_t equipment) const {
    const HallowEquipment* found = GetHallowEqptInfo(equipment);
    return found ? found->hallow : nullptr;
}

const HallowEquipment* HeroBonusTables::GetHallowEqptInfo(uint8_t equipment) const {
    for (const auto& [id, hallow] : m_hallows)
        if (auto found = hallow->equipment.find(equipment); found != hallow->equipment.end())
            return &found->second;
    return nullptr;
}

const TopLevelInfo* HeroBonusTables::GetTopLevelInfoByLvl(int32_t id) const {
    for (const TopLevelInfo& row : m_topLevels)
        if (row.ID == id) return &row;
    return nullptr;
}

int32_t HeroBonusTables::GetAddBattlePowerByTopLevel(int32_t level) const {
    int32_t sum = 0;
    for (const TopLevelInfo& row : m_topLevels)
        if (row.ID <= level) sum += row.GS;
    return sum;
}

std::vector<TopLevelInfo> HeroBonusTables::GetVecTopLevelByLvl(int32_t id) const {
    if (m_topLevels.empty()) return {};
    const TopLevelInfo* found = GetTopLevelInfoByLvl(id);
    const int32_t stage = found ? found->Lv : m_topLevels.back().Lv;
    std::vector<TopLevelInfo> rows;
    for (const TopLevelInfo& row : m_topLevels)
        if (row.Lv == stage) rows.push_back(row);
    return rows;
}

bool HeroBonusTables::GetHeroTopLevelAttr(uint32_t (&sums)[HeroBonusCount], uint16_t level) {
    m_registry.load(topLevelTable);
    std::fill(std::begin(sums), std::end(sums), 0u);
    for (const TopLevelInfo& row : m_topLevels) {
        if (row.ID > level) continue;
        sums[BonusHP] += uint32_t(row.HP);
        sums[BonusAttack] += uint32_t(row.Attack);
        sums[BonusTenacity] += uint32_t(row.Tenacity);
        sums[BonusHitDamage] += uint32_t(row.Hit_DMG);
        sums[BonusDodge] += uint32_t(row.Dodge);
        sums[BonusRoquet] += uint32_t(row.Roquet);
        sums[BonusCritical] += uint32_t(row.Crit);
    }
    return true;
}

const T_BuildingBindHeroInfo* HeroBonusTables::binding(int type, int subType) {
    m_registry.load(bindingTable);
    for (const T_BuildingBindHeroInfo& binding : m_bindings)
        if (binding.Type1 == type && binding.Type2 == subType) return &binding;
    return nullptr;
}

const T_BuildingBindHeroLevelInfo* HeroBonusTables::GetBuildingBindHeroLevelInfoByLevel(uint8_t type,
                                                                                        uint8_t subType,
                                                                                        uint8_t level) {
    const T_BuildingBindHeroInfo* found = binding(type, subType);
    return found ? levelRow(found->Levels, level) : nullptr;
}

const T_BuildingBindHeroLevelInfo* HeroBonusTables::GetBuildingBindHeroLevelInfoNext(uint16_t type,
                                                                                     uint8_t subType,
                                                                                     uint8_t level) {
    const T_BuildingBindHeroInfo* found = binding(type, subType);
    if (!found || found->Levels.empty()) return nullptr;
    // Levels count from 1, so that `level` is the next one's index.
    return &found->Levels[std::min<size_t>(level, found->Levels.size() - 1)];
}

const T_BuildingBindHeroLevelInfo* HeroBonusTables::GetBuildingBindHeroLevelInfo(uint8_t type,
                                                                                 uint8_t subType,
                                                                                 int32_t experience) {
    const T_BuildingBindHeroInfo* found = binding(type, subType);
    if (!found) return nullptr;
    const T_BuildingBindHeroLevelInfo* highest = nullptr;
    for (const T_BuildingBindHeroLevelInfo& level : found->Levels)
        if (level.Exp <= experience && (!highest || level.Exp > highest->Exp)) highest = &level;
    return highest;
}
