#include "Classes/Data/BuildingTables.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Id of the table in StaticDB.
constexpr int buildingTable = 5;

std::vector<BuildingDepend> depends(const char* list, int idOffset = 0) {
    return groups<2>(list, Count::UpToBroken, [=](const auto& n) {
        return BuildingDepend{n[0] + idOffset, n[1]};
    });
}

// Reads the conditions for further buildings of a kind: "2:{1,1,5};3:{1,1,8}{9,2,1}" are those for the second
// and the third one, each {building, number, level}.
std::map<uint16_t, std::vector<NumLimCondition>> readConditions(std::string_view text) {
    std::map<uint16_t, std::vector<NumLimCondition>> conditions;
    for (size_t colon; (colon = text.find(':')) != text.npos;) {
        auto key = uint16_t(parseNumber(text.data()));
        size_t end = std::min(text.find(';', colon), text.size());
        std::string_view segment = text.substr(colon + 1, end - colon - 1);
        std::vector<NumLimCondition> needs;
        for (size_t open; (open = segment.find('{')) != segment.npos;) {
            size_t first = segment.find(',', open), second = segment.find(',', first + 1);
            size_t close =
                first == segment.npos || second == segment.npos ? segment.npos : segment.find('}', second);
            if (close == segment.npos) break;
            const char* at = segment.data();
            needs.push_back({.Lvl = int16_t(parseNumber(at + second + 1)),
                             .BuildId = uint16_t(parseNumber(at + open + 1)),
                             .Num = int16_t(parseNumber(at + first + 1))});
            segment.remove_prefix(close + 1);
        }
        if (!needs.empty()) conditions[key] = std::move(needs);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return conditions;
}

T_BuildLvlInfo readLevel(const Row& row, int idOffset) {
    T_BuildLvlInfo l;
    int32_t warType = 0, aoeType = 0;
    const char *items = "", *conditions = "", *evolution = "", *numbersOfBuildings = "";
    row.read({{"Lvl", &l.Lvl},
              {"Upgrade_Time", &l.Upgrade_Time},
              {"Upgrade_Gold", &l.Upgrade_Gold},
              {"Upgrade_Crystal", &l.Upgrade_Crystal},
              {"Upgrade_Honor", &l.Upgrade_Honor},
              {"Upgrade_Point", &l.Upgrade_Point},
              {"Resource_Type", &l.Resource_Type},
              {"Resource_Productivity", &l.Resource_Productivity},
              {"Resources_Stored", &l.Resources_Stored},
              {"Soldiers_Total_Number", &l.Soldiers_Total_Number},
              {"Hero_Max_Number", &l.Hero_Max_Number},
              {"MaxBuyMagicKind", &l.MaxBuyMagicKind},
              {"Resurrection", &l.Resurrection},
              {"HeroAddin", &l.HeroAddin},
              {"Attack_Percent", &l.Attack_Percent},
              {"Shorten_Time", &l.Shorten_Time},
              {"Hp_Amplification", &l.Hp_Amplification},
              {"Fighting_Power", &l.Fighting_Power},
              {"Defense_Hp", &l.Defense_Hp},
              {"Defense_Attack", &l.Defense_Attack},
              {"Defense_Attack_Speed", &l.Defense_Attack_Speed},
              {"Defense_Range", &l.Defense_Range},
              {"Defense_Range2", &l.Defense_Range2},
              {"Defense_Attack_Type", &l.Defense_Attack_Type},
              {"Defense_Type", &l.Defense_Type},
              {"Defense_Numerical", &l.Defense_Numerical},
              {"Trigger_count", &l.Trigger_count},
              {"AOE_Range", &l.AOE_Range},
              {"AOE_Number", &l.AOE_Number},
              {"Attack_Favorite", &l.Attack_Favorite},
              {"Attack_Target", &l.Attack_Target},
              {"SkillID", &l.SkillID},
              {"Hit_DMG", &l.Hit_DMG},
              {"Roquet", &l.Roquet},
              {"Dodge", &l.Dodge},
              {"Crit", &l.Crit},
              {"Tenacity", &l.Tenacity},
              {"Crit_Chance", &l.Crit_Chance},
              {"Tenacity_Chance", &l.Tenacity_Chance},
              {"War_Type", &warType},
              {"AOE_Type", &aoeType},
              {"Upgrade_item", &items},
              {"Upgrade_Condition", &conditions},
              {"Building_Evolution", &evolution},
              {"Number_Of_Buildings", &numbersOfBuildings}});
    l.WarAoeType = uint8_t(warType * 10 + aoeType);
    auto [item, count] = exactly<2>(items);
    l.UpgradeItemId = uint16_t(item);
    l.UpgradeItemNum = uint16_t(count);
    l.UpgradeCondition = depends(conditions, idOffset);
    l.Evolution = depends(evolution);
    for (const BuildingDepend& pair : depends(numbersOfBuildings, idOffset))
        l.BuildingNum[uint16_t(pair.First)] = uint16_t(pair.Second);
    return l;
}

}  // namespace

T_BuildInfo BuildingTables::readBuilding(const Row& row, int idOffset) {
    T_BuildInfo b;
    uint8_t detonate = row.u8("Detonate"), objectType = row.u8("GameObjectType");
    row.read({{"Id", &b.Id},
              {"DependBaseId", &b.DependBaseId},
              {"NameId", &b.NameId},
              {"TextId", &b.TextId},
              {"Size", &b.Size},
              {"Type", &b.Type},
              {"SubType", &b.SubType},
              {"Lattice1", &b.Lattice1},
              {"Lattice2", &b.Lattice2},
              {"Lattice3", &b.Lattice3},
              {"Choose_Sound", &b.Choose_Sound},
              {"Attack_Sound", &b.Attack_Sound},
              {"Death_Sound", &b.Death_Sound},
              {"Hit_Sound", &b.Hit_Sound}});
    b.Id = uint16_t(b.Id + idOffset);
    b.Conditions = readConditions(row.text("Condition"));
    for (Row level : row) {
        b.Levels.push_back(readLevel(level, idOffset));
        b.Levels.back().Detonate = detonate;
        b.Levels.back().GameObjectType = objectType;
    }
    return b;
}

BuildingTables::BuildingTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(buildingTable, "qz_data/Building.xml",
                           [this](const Row& root) { return load(root); });
}

bool BuildingTables::load(const Row& root) {
    for (const char* name : {"Thread1", "Thread2", "Thread3"})
        if (root.has(name)) m_queueCredits.push_back(root.i32(name));
    for (Row row : root) {
        T_BuildInfo& building = m_buildings.add(row.u16("Id"), readBuilding(row, 0));
        for (const T_BuildLvlInfo& level : building.Levels)
            if (!level.BuildingNum.empty()) m_counts = &building;
    }
    return true;
}

void BuildingTables::AddBuildInfo(uint16_t id, T_BuildInfo row) { m_buildings.add(id, std::move(row)); }

const T_BuildInfo* BuildingTables::GetBuildInfo(uint16_t id) {
    if (id > LastHomeBuilding) StaticDB_Consortia::Instance()->InitBuildInfo();
    m_registry.load(buildingTable);
    return m_buildings.find(id);
}

const T_BuildLvlInfo* BuildingTables::GetBuildLvlInfo(uint16_t id, uint8_t level) {
    const T_BuildInfo* building = GetBuildInfo(id);
    return building ? levelRow(building->Levels, level) : nullptr;
}

int32_t BuildingTables::GetAddQueueCredit(size_t index) const {
    return index < m_queueCredits.size() ? m_queueCredits[index] : 9'999'999;
}
