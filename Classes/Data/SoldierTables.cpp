#include "Classes/Data/SoldierTables.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Id of the table in StaticDB.
constexpr int soldierTable = 6;

T_SoldierLvlInfo readLevel(const Row& row) {
    T_SoldierLvlInfo level;
    row.read({{"Lvl", &level.Lvl},
              {"Attack", &level.Attack},
              {"HP", &level.HP},
              {"Hit_DMG", &level.Hit_DMG},
              {"Roquet", &level.Roquet},
              {"Dodge", &level.Dodge},
              {"Crit", &level.Crit},
              {"Tenacity", &level.Tenacity},
              {"Crit_Chance", &level.Crit_Chance},
              {"Tenacity_Chance", &level.Tenacity_Chance},
              {"BuildTime", &level.BuildTime},
              {"BuildCrystal", &level.BuildCrystal},
              {"UpgradeTime", &level.UpgradeTime},
              {"UpgradeMoney", &level.UpgradeMoney},
              {"TextId", &level.TextId},
              {"donate_Value", &level.donate_Value}});
    return level;
}

T_SoldierInfo readSoldier(const Row& row) {
    T_SoldierInfo soldier;
    row.read({{"Id", &soldier.Id},
              {"NameId", &soldier.NameId},
              {"Space", &soldier.Space},
              {"Range", &soldier.Range},
              {"Attack_Type", &soldier.Attack_Type},
              {"Defense_Type", &soldier.Defense_Type},
              {"Attack_Favorite", &soldier.Attack_Favorite},
              {"Attack_Target", &soldier.Attack_Target},
              {"Range_Target", &soldier.Range_Target},
              {"Move_Type", &soldier.Move_Type},
              {"Damage_Reduce", &soldier.Damage_Reduce},
              {"Move_Speed", &soldier.Move_Speed},
              {"Attack_Speed", &soldier.Attack_Speed},
              {"Death_Sound", &soldier.Death_Sound},
              {"Attack_Sound", &soldier.Attack_Sound},
              {"Hit_Sound", &soldier.Hit_Sound},
              {"Birth_Sound", &soldier.Birth_Sound},
              {"Icon_s", &soldier.Icon_s},
              {"Icon", &soldier.Icon}});
    soldier.needs = groups<2>(row.text("NeedLvl"), Count::UpToBroken, [](const auto& numbers) {
        return SoldierDepend{.id = numbers[0], .level = numbers[1]};
    });
    for (Row level : row) soldier.levels.push_back(readLevel(level));
    return soldier;
}

}  // namespace

SoldierTables::SoldierTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(soldierTable, "qz_data/Soldier.xml", [this](const Row& root) {
        for (Row row : root) m_soldiers.add(row.u8("Id"), readSoldier(row));
        return true;
    });
}

const Table<T_SoldierInfo>& SoldierTables::soldiers() {
    m_registry.load(soldierTable);
    return m_soldiers;
}

const T_SoldierInfo* SoldierTables::GetSoldierInfo(uint16_t id) {
    m_registry.load(soldierTable);
    return m_soldiers.find(id);
}

const T_SoldierLvlInfo* SoldierTables::GetSoldierLvlInfo(uint8_t id, uint8_t level) {
    const T_SoldierInfo* soldier = GetSoldierInfo(id);
    return soldier ? levelRow(soldier->levels, level) : nullptr;
}
