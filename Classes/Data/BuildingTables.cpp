#include "Classes/Data/BuildingTables.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Id of the table in StaticDB.
constexpr int buildingTable = 5;

// Reads pairs of a building and its level, or of a building and a number: "1,3;7,2".
std::vector<BuildingDepend> depends(const char* list, int idOffset = 0) {
    return groups<2>(list, Count::UpToBroken, [=](const auto& numbers) {
        return BuildingDepend{.First = numbers[0] + idOffset, .Second = numbers[1]};
    });
}

// Reads conditions such as "{1,1,8}{9,2,1}", each {building, number, level}. A broken one ends the list.
std::vector<NumLimCondition> readNeeds(std::string_view list) {
    std::vector<NumLimCondition> needs;
    for (size_t open; (open = list.find('{')) != list.npos;) {
        const size_t comma = list.find(',', open);
        if (comma == list.npos) break;
        const size_t secondComma = list.find(',', comma + 1);
        if (secondComma == list.npos) break;
        const size_t close = list.find('}', secondComma);
        if (close == list.npos) break;
        const auto numberAfter = [&](size_t mark) { return parseNumber(list.data() + mark + 1); };
        needs.push_back({.Lvl = int16_t(numberAfter(secondComma)),
                         .BuildId = uint16_t(numberAfter(open)),
                         .Num = int16_t(numberAfter(comma))});
        list.remove_prefix(close + 1);
    }
    return needs;
}

// Reads the conditions for further buildings of a kind: "2:{1,1,5};3:{1,1,8}{9,2,1}" are those for the second
// and the third one.
std::map<uint16_t, std::vector<NumLimCondition>> readConditions(std::string_view text) {
    std::map<uint16_t, std::vector<NumLimCondition>> conditions;
    for (size_t colon; (colon = text.find(':')) != text.npos;) {
        const auto which = uint16_t(parseNumber(text.data()));
        const size_t end = std::min(text.find(';', colon), text.size());
        std::vector<NumLimCondition> needs = readNeeds(text.substr(colon + 1, end - colon - 1));
        if (!needs.empty()) conditions[which] = std::move(needs);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return conditions;
}

T_BuildLvlInfo readLevel(const Row& row, int idOffset) {
    T_BuildLvlInfo level;
    int32_t warType = 0, aoeType = 0;
    const char *items = "", *conditions = "", *evolution = "", *numbersOfBuildings = "";
    row.read({{"Lvl", &level.Lvl},
              {"Upgrade_Time", &level.Upgrade_Time},
              {"Upgrade_Gold", &level.Upgrade_Gold},
              {"Upgrade_Crystal", &level.Upgrade_Crystal},
              {"Upgrade_Honor", &level.Upgrade_Honor},
              {"Upgrade_Point", &level.Upgrade_Point},
              {"Resource_Type", &level.Resource_Type},
              {"Resource_Productivity", &level.Resource_Productivity},
              {"Resources_Stored", &level.Resources_Stored},
              {"Soldiers_Total_Number", &level.Soldiers_Total_Number},
              {"Hero_Max_Number", &level.Hero_Max_Number},
              {"MaxBuyMagicKind", &level.MaxBuyMagicKind},
              {"Resurrection", &level.Resurrection},
              {"HeroAddin", &level.HeroAddin},
              {"Attack_Percent", &level.Attack_Percent},
              {"Shorten_Time", &level.Shorten_Time},
              {"Hp_Amplification", &level.Hp_Amplification},
              {"Fighting_Power", &level.Fighting_Power},
              {"Defense_Hp", &level.Defense_Hp},
              {"Defense_Attack", &level.Defense_Attack},
              {"Defense_Attack_Speed", &level.Defense_Attack_Speed},
              {"Defense_Range", &level.Defense_Range},
              {"Defense_Range2", &level.Defense_Range2},
              {"Defense_Attack_Type", &level.Defense_Attack_Type},
              {"Defense_Type", &level.Defense_Type},
              {"Defense_Numerical", &level.Defense_Numerical},
              {"Trigger_count", &level.Trigger_count},
              {"AOE_Range", &level.AOE_Range},
              {"AOE_Number", &level.AOE_Number},
              {"Attack_Favorite", &level.Attack_Favorite},
              {"Attack_Target", &level.Attack_Target},
              {"SkillID", &level.SkillID},
              {"Hit_DMG", &level.Hit_DMG},
              {"Roquet", &level.Roquet},
              {"Dodge", &level.Dodge},
              {"Crit", &level.Crit},
              {"Tenacity", &level.Tenacity},
              {"Crit_Chance", &level.Crit_Chance},
              {"Tenacity_Chance", &level.Tenacity_Chance},
              {"War_Type", &warType},
              {"AOE_Type", &aoeType},
              {"Upgrade_item", &items},
              {"Upgrade_Condition", &conditions},
              {"Building_Evolution", &evolution},
              {"Number_Of_Buildings", &numbersOfBuildings}});
    level.WarAoeType = uint8_t(warType * 10 + aoeType);
    auto [item, count] = exactly<2>(items);
    level.UpgradeItemId = uint16_t(item);
    level.UpgradeItemNum = uint16_t(count);
    level.UpgradeCondition = depends(conditions, idOffset);
    level.Evolution = depends(evolution);
    for (const BuildingDepend& pair : depends(numbersOfBuildings, idOffset))
        level.BuildingNum[uint16_t(pair.First)] = uint16_t(pair.Second);
    return level;
}

}  // namespace

T_BuildInfo BuildingTables::readBuilding(const Row& row, int idOffset) {
    T_BuildInfo building;
    row.read({{"Id", &building.Id},
              {"DependBaseId", &building.DependBaseId},
              {"NameId", &building.NameId},
              {"TextId", &building.TextId},
              {"Size", &building.Size},
              {"Type", &building.Type},
              {"SubType", &building.SubType},
              {"Lattice1", &building.Lattice1},
              {"Lattice2", &building.Lattice2},
              {"Lattice3", &building.Lattice3},
              {"Choose_Sound", &building.Choose_Sound},
              {"Attack_Sound", &building.Attack_Sound},
              {"Death_Sound", &building.Death_Sound},
              {"Hit_Sound", &building.Hit_Sound}});
    building.Id = uint16_t(building.Id + idOffset);
    building.Conditions = readConditions(row.text("Condition"));
    for (Row entry : row) {
        T_BuildLvlInfo& level = building.Levels.emplace_back(readLevel(entry, idOffset));
        // The building's row has these two attributes, which apply to all levels.
        level.Detonate = row.u8("Detonate");
        level.GameObjectType = row.u8("GameObjectType");
    }
    return building;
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
    constexpr int32_t unpayable = 9'999'999;
    return index < m_queueCredits.size() ? m_queueCredits[index] : unpayable;
}
