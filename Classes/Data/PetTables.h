// Tables of pets: hatching, levels and skills, and the habits by which certain pets help the player. Each
// function loads the tables that it needs. Levels count from 1.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Classes/Data/Heroes.h"
#include "Classes/Data/Pets.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

class PetTables {
public:
    explicit PetTables(TableRegistry& registry);

    // --- Pets. Those that return a pointer return null for unknown ids and levels.
    const T_PetInfo* GetPetInfo(uint16_t id);
    int petFamily(uint16_t id);  // the pet's `Mark`; 0: no pet has this id
    const Table<T_PetInfo>& pets();
    const PetHatching& hatching();
    // Returns any level but the last: for that one use GetPetMaxLvlItem.
    const T_PetLvlItem* GetPetLvlItem(uint8_t level);
    const T_PetLvlItem* GetPetMaxLvlItem();

    // --- Skills of pets
    const T_PetSkillLvlItem* GetPetSkillLvlItem(uint8_t level);
    uint32_t GetPetSkillUpgradeExp(uint16_t pet, uint8_t level);  // the experience at which this level ends
    uint8_t GetPetSkillLevel(uint16_t pet, uint32_t experience);
    uint32_t GetPetMaxSkillExp(uint16_t pet);  // the experience at which the highest level begins

    // --- Habits. `id`: an `E_PetAddInfo_ID`.
    const Table<T_PetAddInfo>& petHabits();
    const T_PetAddInfo* GetPetAddInfo(uint16_t id);
    // Returns what the habit gives if `level` is the lowest level among its pets; null: it gives nothing.
    const T_PetAddLvl* GetPetAddLvl(uint16_t id, uint8_t level);
    // Returns what the habit gives to a player with these pets. `levelOf` returns the level of his pet of a
    // family; 0: he has none.
    const T_PetAddLvl* habitOf(uint16_t id, const std::function<int(int32_t family)>& levelOf);

private:
    bool readPets(const Row& root);
    bool readHabits(const Row& root);
    void loadPets();  // all tables but that of habits
    void loadHabits();
    const T_HeroInfo* heroOf(uint16_t pet);  // the pet's row in the hero table

    TableRegistry& m_registry;
    PetHatching m_hatching;
    Table<T_PetInfo> m_pets;
    std::vector<T_PetLvlItem> m_levels;
    std::vector<T_PetSkillLvlItem> m_skillLevels;
    SkillCurve m_skills;
    Table<T_PetAddInfo> m_habits;
};

PetTables& petTables();
