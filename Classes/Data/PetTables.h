// Tables of pets: hatching, levels and skills, and the bonuses that certain pets give the player.
#pragma once

#include "Classes/Data/Heroes.h"
#include "Classes/Data/Pets.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

class PetTables {
public:
    explicit PetTables(TableRegistry& registry);

    const T_PetInfo* GetPetInfo(uint16_t id);
    int petFamily(uint16_t id);  // the pet's `Mark`; 0: no pet has this id
    const Table<T_PetInfo>& pets() const { return m_pets; }
    const Table<T_PetAddInfo>& petHabits() const { return m_additions; }
    const PetHatching& hatching() const { return m_hatching; }
    // Returns any level but the last: for that one use GetPetMaxLvlItem.
    const T_PetLvlItem* GetPetLvlItem(uint8_t level) const;
    const T_PetLvlItem* GetPetMaxLvlItem();
    const T_PetSkillLvlItem* GetPetSkillLvlItem(uint8_t level);
    uint32_t GetPetSkillUpgradeExp(uint16_t pet, uint8_t level);
    uint8_t GetPetSkillLevel(uint16_t pet, uint32_t experience);
    uint32_t GetPetMaxSkillExp(uint16_t pet);
    const T_PetAddInfo* GetPetAddInfo(uint16_t id);
    const T_PetAddLvl* GetPetAddLvl(uint16_t id, uint8_t level);

private:
    bool loadPets(const Row& root);
    void loadAll();
    const T_HeroInfo* heroOf(uint16_t pet);

    TableRegistry& m_registry;
    PetHatching m_hatching;
    Table<T_PetInfo> m_pets;
    std::vector<T_PetLvlItem> m_levels;
    std::vector<T_PetSkillLvlItem> m_skillLevels;
    SkillCurve m_skills;
    Table<T_PetAddInfo> m_additions;
};

PetTables& petTables();
