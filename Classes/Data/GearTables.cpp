#include "Classes/Data/GearTables.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Platform/base/Helpers.h"

namespace {

// Ids of tables in StaticDB.
constexpr int equipmentTable = 37, inscriptionTable = 38, runeTable = 39;

// `kind`: InscriptionGroup or RuneGroup.
std::vector<T_EquipmentInfo> readGear(const Row& root, E_ItemGroup kind) {
    const bool runes = kind == RuneGroup;
    std::vector<T_EquipmentInfo> all;
    for (Row row : root) {
        T_EquipmentInfo gear{
            runes ? uint8_t(0) : row.u8("Position"), uint8_t(all.size() + 1), row.i32("NameID"), {}};
        int32_t icon = row.i32("Icon");
        for (Row level : row) {
            T_EquipmentLvlInfo l;
            l.kind = kind;
            l.Position = gear.Position;
            l.Icon = icon;
            level.read({{"Id", &l.Id},
                        {"Lvl", &l.Lvl},
                        {"Attack", &l.Attack},
                        {"Hp", &l.Hp},
                        {"Essence", &l.Essence},
                        {"TxtID", &l.TxtID}});
            std::vector<int32_t> skills;
            CPublic::GetIntValue(skills, level.text("SkillId"));
            for (size_t i = 0; i < std::min<size_t>(2, skills.size()); ++i)
                l.SkillId[i] = uint16_t(skills[i]);
            if (runes) {
                level.read({{"RuneNum", &l.RuneNum}});
                auto [item, count] = exactly<2>(level.text("ItemNum"));
                l.ItemId = item;
                l.ItemCount = count;
                l.FormulaID = numbers(level.text("FormulaID"));
                if (l.FormulaID.empty()) l.FormulaID.push_back(0);
            } else {
                level.read({{"Def", &l.Def}});
            }
            gear.Levels.push_back(std::move(l));
        }
        all.push_back(std::move(gear));
    }
    return all;
}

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
    const T_EquipmentLvlInfo* row = GetConsumeItemInfo(id);
    for (const T_EquipmentInfo& gear : id <= LastLine ? m_equipment : m_runes)
        if (row && row >= gear.Levels.data() && row < gear.Levels.data() + gear.Levels.size()) return &gear;
    return nullptr;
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
