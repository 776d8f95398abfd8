#include "Classes/Data/GearTables.h"

#include <algorithm>
#include <iterator>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Platform/base/Helpers.h"

namespace {

// Ids of tables in StaticDB. `inscriptionTable` has the levels of versecraft.
constexpr int equipmentTable = 37, inscriptionTable = 38, runeTable = 39;

// `kind`: InscriptionGroup or RuneGroup.
T_EquipmentLvlInfo readLevel(const Row& row, E_ItemGroup kind) {
    T_EquipmentLvlInfo level;
    level.kind = kind;
    row.read({{"Id", &level.Id},
              {"Lvl", &level.Lvl},
              {"Attack", &level.Attack},
              {"Hp", &level.Hp},
              {"Essence", &level.Essence},
              {"TxtID", &level.TxtID}});
    std::vector<int32_t> skills;
    CPublic::GetIntValue(skills, row.text("SkillId"));
    for (size_t i = 0; i < std::min(std::size(level.SkillId), skills.size()); ++i)
        level.SkillId[i] = uint16_t(skills[i]);
    if (kind == InscriptionGroup) {
        row.read({{"Def", &level.Def}});
        return level;
    }
    const auto [item, count] = exactly<2>(row.text("ItemNum"));
    level.RuneNum = row.i32("RuneNum");
    level.ItemId = item;
    level.ItemCount = count;
    level.FormulaID = numbers(row.text("FormulaID"));
    if (level.FormulaID.empty()) level.FormulaID.push_back(0);
    return level;
}

std::vector<T_EquipmentInfo> readGear(const Row& root, E_ItemGroup kind) {
    std::vector<T_EquipmentInfo> all;
    for (Row row : root) {
        T_EquipmentInfo& gear = all.emplace_back();
        if (kind == InscriptionGroup) gear.Position = row.u8("Position");
        gear.NameID = row.i32("NameID");
        for (Row level : row) {
            gear.Levels.push_back(readLevel(level, kind));
            gear.Levels.back().Position = gear.Position;
            gear.Levels.back().Icon = row.i32("Icon");
        }
    }
    return all;
}

// Returns null if no level has the id.
const T_EquipmentLvlInfo* find(const std::vector<T_EquipmentInfo>& all, uint16_t id) {
    if (id == 0) return nullptr;
    for (const T_EquipmentInfo& gear : all)
        for (const T_EquipmentLvlInfo& level : gear.Levels)
            if (level.Id == id) return &level;
    return nullptr;
}

}  // namespace

GearTables::GearTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(equipmentTable, "qz_data/Equipment.xml", [this](const Row& root) {
        m_equipment = readGear(root, InscriptionGroup);
        return true;
    });
    registry.registerTable(runeTable, "qz_data/Runes.xml", [this](const Row& root) {
        m_runes = readGear(root, RuneGroup);
        return true;
    });
    registry.registerTable(inscriptionTable, "qz_data/Inscription.xml", [this](const Row& root) {
        for (Row row : root) {
            T_InscriptionLvlInfo i;
            row.read({{"Lvl", &i.Lvl},
                      {"Attack", &i.Attack},
                      {"Hp", &i.Hp},
                      {"Crystal", &i.Crystal},
                      {"Essence", &i.Essence},
                      {"LvlMax", &i.LvlMax},
                      {"StarNeed", &i.StarNeed}});
            m_inscriptions.push_back(i);
        }
        return true;
    });
}

const T_EquipmentLvlInfo* GearTables::GetEquipmentLvlInfo(uint16_t id) {
    m_registry.load(equipmentTable);
    return find(m_equipment, id);
}

const T_EquipmentLvlInfo* GearTables::GetRunesLvlInfoById(uint16_t id) {
    m_registry.load(runeTable);
    return find(m_runes, id);
}

const T_EquipmentLvlInfo* GearTables::GetConsumeItemInfo(uint16_t id) {
    return id <= LastLine ? GetEquipmentLvlInfo(id) : GetRunesLvlInfoById(id);
}

const T_EquipmentInfo* GearTables::GetEquipmentFamily(uint16_t id) {
    const T_EquipmentLvlInfo* row = GetConsumeItemInfo(id);  // also loads the table
    for (const T_EquipmentInfo& gear : id <= LastLine ? m_equipment : m_runes)
        for (const T_EquipmentLvlInfo& level : gear.Levels)
            if (&level == row) return &gear;
    return nullptr;
}

const T_EquipmentLvlInfo* GearTables::nextGearLevel(uint16_t id) {
    const T_EquipmentInfo* family = GetEquipmentFamily(id);
    return family ? levelRow(family->Levels, GetConsumeItemInfo(id)->Lvl + 1) : nullptr;
}

const T_InscriptionLvlInfo* GearTables::GetInscriptionLvlInfo(uint8_t level) {
    m_registry.load(inscriptionTable);
    return levelRow(m_inscriptions, level);
}

const T_InscriptionLvlInfo* GearTables::GetInscriptionLvlInfoByLvlMax(uint8_t cap) {
    m_registry.load(inscriptionTable);
    for (const T_InscriptionLvlInfo& row : m_inscriptions)
        if (row.LvlMax == cap) return &row;
    return nullptr;
}
