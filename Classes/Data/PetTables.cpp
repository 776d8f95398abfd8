#include "Classes/Data/PetTables.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/StaticDB.h"

namespace {

// Ids of tables in StaticDB.
constexpr int petTable = 52, levelTable = 53, skillTable = 54, habitTable = 55;

// Calls `take` with the attribute's three numbers. If it hasn't exactly three, nothing changes.
template <class T>
void readThree(const Row& row, const char* name, T&& take) {
    for (const auto& n : groups<3>(row.text(name), Count::Exactly, [](const auto& n) { return n; })) take(n);
}

}  // namespace

PetTables::PetTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(petTable, "qz_data/Pet.xml", [this](const Row& root) { return readPets(root); });
    registry.registerTable(levelTable, "qz_data/Petlevels.xml", [this](const Row& root) {
        m_levels.clear();
        for (Row row : root)
            m_levels.push_back(
                {.Level = row.i16("Level"), .cards = row.i16("cards"), .Mana = row.i32("Mana")});
        return true;
    });
    registry.registerTable(skillTable, "qz_data/PetSkillLevels.xml", [this](const Row& root) {
        m_skills = {.Quality_Blue = root.f64("Quality_Blue"), .Quality_Purple = root.f64("Quality_Purple")};
        m_skillLevels.clear();
        for (Row row : root) {
            m_skillLevels.push_back({.Exp = row.u32("Exp"), .Petlev = row.i16("Petlev")});
            m_skills.steps.push_back(row.u32("Exp"));
        }
        return true;
    });
    registry.registerTable(habitTable, "qz_data/Petadd.xml",
                           [this](const Row& root) { return readHabits(root); });
}

bool PetTables::readHabits(const Row& root) {
    for (Row row : root) {
        T_PetAddInfo habit{.ID = row.u16("ID"),
                           .Type = row.u16("Type"),
                           .NameId = row.i32("NameId"),
                           .TextId = row.i32("TextId"),
                           .Icon = row.text("Icon"),
                           .Marks = numbers(row.text("Mark"))};
        for (Row level : row)
            habit.Levels.push_back({.Lv = level.i32("Lv"),
                                    .Number1 = level.i32("Number1"),
                                    .Number2 = level.i32("Number2"),
                                    .Number3 = level.i32("Number3")});
        m_habits.add(habit.ID, std::move(habit));
    }
    return true;
}

bool PetTables::readPets(const Row& root) {
    PetHatching& h = m_hatching;
    root.read({{"GemEgg", &h.GemEgg},
               {"Periods", &h.Periods},
               {"Frag", &h.Frag},
               {"Frequencys", &h.Frequencys},
               {"PetSum", &h.PetSum}});
    readThree(root, "EggNum", [&](const auto& n) { h.EggNum = n; });
    readThree(root, "IncTimes", [&](const auto& n) { h.IncTimes = n; });
    readThree(root, "IncPets", [&](const auto& n) { h.IncPets = n; });
    readThree(root, "Helps", [&](const auto& n) { h.Helps = n; });
    // The second number isn't used.
    readThree(root, "Times", [&](const auto& n) { h.Times = {uint16_t(n[0]), uint16_t(n[2])}; });
    readThree(root, "Gem", [&](const auto& n) { h.Gem.insert(h.Gem.end(), n.begin(), n.end()); });

    for (Row row : root) {
        T_PetInfo p;
        row.read({{"Id", &p.Id},
                  {"Mark", &p.Mark},
                  {"Up_Hp", &p.Up_Hp},
                  {"Up_Hit", &p.Up_Hit},
                  {"P_Additional", &p.P_Additional},
                  {"H_Additional", &p.H_Additional},
                  {"Hero_Text", &p.Hero_Text},
                  {"FromID", &p.FromID}});
        p.hero = StaticDB::Instance()->GetHeroInfo(p.Id);
        m_pets.add(p.Id, p);
    }
    return true;
}

void PetTables::loadPets() {
    for (int table : {petTable, levelTable, skillTable}) m_registry.load(table);
}

void PetTables::loadHabits() { m_registry.load(habitTable); }

const Table<T_PetInfo>& PetTables::pets() {
    loadPets();
    return m_pets;
}

const T_PetInfo* PetTables::GetPetInfo(uint16_t id) { return pets().find(id); }

int PetTables::petFamily(uint16_t id) {
    const T_PetInfo* row = GetPetInfo(id);
    return row ? row->Mark : 0;
}

const PetHatching& PetTables::hatching() {
    loadPets();
    return m_hatching;
}

const T_PetLvlItem* PetTables::GetPetLvlItem(uint8_t level) {
    loadPets();
    return level < m_levels.size() ? levelRow(m_levels, level) : nullptr;
}

const T_PetLvlItem* PetTables::GetPetMaxLvlItem() {
    loadPets();
    return m_levels.empty() ? nullptr : &m_levels.back();
}

const T_PetSkillLvlItem* PetTables::GetPetSkillLvlItem(uint8_t level) {
    loadPets();
    return levelRow(m_skillLevels, level);
}

const T_HeroInfo* PetTables::heroOf(uint16_t pet) {
    const T_PetInfo* row = GetPetInfo(pet);
    return row ? row->hero : nullptr;
}

uint32_t PetTables::GetPetSkillUpgradeExp(uint16_t pet, uint8_t level) {
    const T_HeroInfo* hero = heroOf(pet);
    return hero ? m_skills.upgradeExp(hero->Quality, level) : 0;
}

uint8_t PetTables::GetPetSkillLevel(uint16_t pet, uint32_t experience) {
    const T_HeroInfo* hero = heroOf(pet);
    return hero ? m_skills.level(hero->Quality, experience) : uint8_t(0);
}

uint32_t PetTables::GetPetMaxSkillExp(uint16_t pet) {
    const T_HeroInfo* hero = heroOf(pet);
    return hero ? m_skills.maxExp(hero->Quality) : 0;
}

const Table<T_PetAddInfo>& PetTables::petHabits() {
    loadHabits();
    return m_habits;
}

const T_PetAddInfo* PetTables::GetPetAddInfo(uint16_t id) { return petHabits().find(id); }

const T_PetAddLvl* PetTables::GetPetAddLvl(uint16_t id, uint8_t level) {
    const T_PetAddInfo* habit = GetPetAddInfo(id);
    if (!habit) return nullptr;
    const T_PetAddLvl* found = nullptr;
    for (const T_PetAddLvl& row : habit->Levels) {
        if (row.Lv > level) break;
        found = &row;
    }
    return found;
}

const T_PetAddLvl* PetTables::habitOf(uint16_t id, const std::function<int(int32_t family)>& levelOf) {
    const T_PetAddInfo* habit = GetPetAddInfo(id);
    if (!habit || habit->Marks.empty()) return nullptr;
    int lowest = UINT8_MAX;
    for (int32_t family : habit->Marks) lowest = std::min(lowest, levelOf(family));
    return lowest > 0 ? GetPetAddLvl(id, uint8_t(lowest)) : nullptr;
}
