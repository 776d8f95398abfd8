#include "Classes/Data/SoldierTables.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Id of the table in StaticDB.
constexpr int soldierTable = 6;

T_SoldierLvlInfo readLevel(const Row& row) {
    T_SoldierLvlInfo l;
    row.read({{"Lvl", &l.Lvl},
              {"Attack", &l.Attack},
              {"HP", &l.HP},
              {"Hit_DMG", &l.Hit_DMG},
              {"Roquet", &l.Roquet},
              {"Dodge", &l.Dodge},
              {"Crit", &l.Crit},
              {"Tenacity", &l.Tenacity},
              {"Crit_Chance", &l.Crit_Chance},
              {"Tenacity_Chance", &l.Tenacity_Chance},
              {"BuildTime", &l.BuildTime},
              {"BuildCrystal", &l.BuildCrystal},
              {"UpgradeTime", &l.UpgradeTime},
              {"UpgradeMoney", &l.UpgradeMoney},
              {"TextId", &l.TextId},
              {"donate_Value", &l.donate_Value}});
    return l;
}

T_SoldierInfo readSoldier(const Row& row) {
    T_SoldierInfo s;
    row.read({{"Id", &s.Id},
              {"NameId", &s.NameId},
              {"Space", &s.Space},
              {"Range", &s.Range},
              {"Attack_Type", &s.Attack_Type},
              {"Defense_Type", &s.Defense_Type},
              {"Attack_Favorite", &s.Attack_Favorite},
              {"Attack_Target", &s.Attack_Target},
              {"Range_Target", &s.Range_Target},
              {"Move_Type", &s.Move_Type},
              {"Damage_Reduce", &s.Damage_Reduce},
              {"Move_Speed", &s.Move_Speed},
              {"Attack_Speed", &s.Attack_Speed},
              {"Death_Sound", &s.Death_Sound},
              {"Attack_Sound", &s.Attack_Sound},
              {"Hit_Sound", &s.Hit_Sound},
              {"Birth_Sound", &s.Birth_Sound},
              {"Icon_s", &s.Icon_s},
              {"Icon", &s.Icon}});
    s.needs = groups<2>(row.text("NeedLvl"), Count::UpToBroken,
                        [](const auto& n) { return SoldierDepend{.id = n[0], .level = n[1]}; });
    for (Row level : row) s.levels.push_back(readLevel(level));
    return s;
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
