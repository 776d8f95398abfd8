#include "Classes/Data/SoldierTables.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"

namespace {

constexpr int soldierTable = 6;

T_SoldierLvlInfo readLevel(const Row& row) {
    T_SoldierLvlInfo level;
    level.Lvl = row.u8("Lvl");
    level.Attack = row.i32("Attack");
    level.HP = row.i32("HP");
    level.Hit_DMG = row.i32("Hit_DMG");
    level.Roquet = row.i32("Roquet");
    level.Dodge = row.i32("Dodge");
    level.Crit = row.i32("Crit");
    level.Tenacity = row.i32("Tenacity");
    level.Crit_Chance = row.u16("Crit_Chance");
    level.Tenacity_Chance = row.u16("Tenacity_Chance");
    level.BuildTime = row.i32("BuildTime");
    level.BuildCrystal = row.i32("BuildCrystal");
    level.UpgradeTime = row.i32("UpgradeTime");
    level.UpgradeMoney = row.i32("UpgradeMoney");
    level.TextId = row.i32("TextId");
    level.donate_Value = row.i32("donate_Value");
    return level;
}

T_SoldierInfo readSoldier(const Row& row) {
    T_SoldierInfo soldier;
    soldier.Id = row.u8("Id");
    soldier.NameId = row.i32("NameId");
    soldier.Space = row.u8("Space");
    soldier.Range = row.u8("Range");
    soldier.Attack_Type = row.u8("Attack_Type");
    soldier.Defense_Type = row.u8("Defense_Type");
    soldier.Attack_Favorite = row.u8("Attack_Favorite");
    soldier.Attack_Target = row.u8("Attack_Target");
    soldier.Range_Target = row.u8("Range_Target");
    soldier.Move_Type = row.u8("Move_Type");
    soldier.Damage_Reduce = row.u16("Damage_Reduce");
    soldier.Move_Speed = row.u16("Move_Speed");
    soldier.Attack_Speed = row.u16("Attack_Speed");
    soldier.Death_Sound = row.i16("Death_Sound");
    soldier.Attack_Sound = row.i16("Attack_Sound");
    soldier.Hit_Sound = row.i16("Hit_Sound");
    soldier.Birth_Sound = row.i16("Birth_Sound");
    soldier.Icon_s = row.text("Icon_s");
    soldier.Icon = row.text("Icon");
    soldier.needs = groups<2>(row.text("NeedLvl"), Count::AtLeast, [](const auto& n) {
        return SoldierDepend{n[0], n[1]};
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

const T_SoldierInfo* SoldierTables::GetSoldierInfo(uint16_t id) {
    m_registry.load(soldierTable);
    return m_soldiers.find(id);
}

const T_SoldierLvlInfo* SoldierTables::GetSoldierLvlInfo(uint8_t id, uint8_t level) {
    const T_SoldierInfo* soldier = GetSoldierInfo(id);
    return soldier ? levelRow(soldier->levels, level) : nullptr;
}
