#include "Classes/Data/HeroGrowthTables.h"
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
        TopLevelInfo t;
        row.read({{"ID", &t.ID},
                  {"Icon", &t.Icon},
                  {"NeedExp", &t.NeedExp},
                  {"Lv", &t.Lv},
                  {"ShowLv", &t.ShowLv},
                  {"Text", &t.Text},
                  {"GS", &t.GS}});
        const std::pair<const char*, int32_t*> attributes[] = {
            {"Attack", &t.Attack},   {"HP", &t.HP},       {"Roquet", &t.Roquet}, {"Tenacity", &t.Tenacity},
            {"Hit_DMG", &t.Hit_DMG}, {"Dodge", &t.Dodge}, {"Crit", &t.Crit}};
        for (auto [name, value] : attributes)
            if (row.has(name)) t.value = *value = row.i32(name);
        if (t.ID % StepsOfPeak == 0) {
            t.StageAttack = t.Attack;
            t.StageHP = t.HP;
        }
        t.Cost = groups<3>(row.text("Cost"), Count::Exactly, [](const auto& n) { return Goods::of(n); });
        m_topLevels.push_back(std::move(t));
    }
    return true;
}

bool HeroBonusTables::loadBindings(const Row& root) {
    for (Row group : root) {
        T_BuildingBindHeroInfo binding{.Type1 = group.u8("Type1"), .Type2 = group.u8("Type2")};
        for (Row row : group) {
            T_BuildingBindHeroLevelInfo l;
            l.Type2 = binding.Type2;
            l.level = uint8_t(binding.Levels.size() + 1);
            row.read({{"Exp", &l.Exp},
                      {"Defense_Attack", &l.Defense_Attack},
                      {"Attack_Favorite", &l.Attack_Favorite},
                      {"Defense_Hp", &l.Defense_Hp},
                      {"Defense_Range", &l.Defense_Range},
                      {"Harm_Heroes", &l.Harm_Heroes},
                      {"Defense_Attack2", &l.Defense_Attack2},
                      {"AOE_Range", &l.AOE_Range},
                      {"AOE_Number", &l.AOE_Number},
                      {"Fired_2Shots", &l.Fired_2Shots},
                      {"Shells_Number", &l.Shells_Number},
                      {"Defense_Attack_Speed", &l.Defense_Attack_Speed},
                      {"SkillId", &l.SkillId},
                      {"TextId", &l.TextId},
                      {"NameId", &l.NameId}});
            binding.Levels.push_back(l);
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
    std::vector<TopLevelInfo> stage;
    if (m_topLevels.empty()) return stage;
    const TopLevelInfo* found = GetTopLevelInfoByLvl(id);
    int32_t level = found ? found->Lv : m_topLevels.back().Lv;
    for (const TopLevelInfo& row : m_topLevels)
        if (row.Lv == level) stage.push_back(row);
    return stage;
}

bool HeroBonusTables::GetHeroTopLevelAttr(uint32_t (&sums)[HeroBonusCount], uint16_t level) {
    m_registry.load(topLevelTable);
    std::fill(std::begin(sums), std::end(sums), 0u);
    for (const TopLevelInfo& row : m_topLevels) {
        if (row.ID > level) continue;
        const int32_t values[] = {row.HP,    row.Attack, row.Tenacity, row.Hit_DMG,
                                  row.Dodge, row.Roquet, row.Crit};
        for (int i = 0; i < 7; ++i) sums[i] += uint32_t(values[i]);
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
    return &found->Levels[std::min<size_t>(level, found->Levels.size() - 1)];
}

const T_BuildingBindHeroLevelInfo* HeroBonusTables::GetBuildingBindHeroLevelInfo(uint8_t type,
                                                                                 uint8_t subType,
                                                                                 int32_t experience) {
    const T_BuildingBindHeroInfo* found = binding(type, subType);
    const T_BuildingBindHeroLevelInfo* best = nullptr;
    if (!found) return nullptr;
    for (const T_BuildingBindHeroLevelInfo& level : found->Levels)
        if (level.Exp <= experience && (!best || level.Exp > best->Exp)) best = &level;
    return best;
}
