// A player's pets: the server's records, a `Hero` object for each, and the heroes whom they follow.
#include "Classes/Data/PetTables.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PetsMessages.h"

static Hero* makePet(uint16_t id) {
    return static_cast<Hero*>(GameObjectManager::Instance()->CreateObject(ObjectHero, id));
}

int64_t PlayerBase::petOwner(const MSG_RESP_PETINFO& message) { return message.userId; }

Hero* PlayerBase::GetPetDateById(uint16_t id) const {
    auto pet = m_pets.find(id);
    return pet == m_pets.end() ? nullptr : pet->second;
}

Hero* PlayerBase::GetPetDateByMarkId(int mark) const {
    for (auto [id, pet] : m_pets)
        if (mark && petTables().petFamily(id) == mark) return pet;
    return nullptr;
}

Hero* PlayerBase::GetPetDateByHeroId(uint32_t hero) const {
    for (const auto& [id, record] : m_petRecords)
        if (hero && record.hero == hero) return GetPetDateById(id);
    return nullptr;
}

const MSG_RESP_PETINFO_TEMP* PlayerBase::GetPetInfoById(uint16_t id) const {
    auto record = m_petRecords.find(id);
    if (record == m_petRecords.end())
        if (const Hero* evolved = GetPetDateByMarkId(petTables().petFamily(id)))
            record = m_petRecords.find(evolved->GetBaseID());
    return record == m_petRecords.end() ? nullptr : &record->second;
}

int Player::GetPetNumber(int id) const {
    const MSG_RESP_PETINFO_TEMP* pet = GetPetInfoById(uint16_t(id));
    const int itself = pet && pet->level == 1;  // a pet of level 1 counts as one more card
    return pet ? pet->cards + itself : 0;
}

void PlayerBase::Server_RespPetInfo(const MSG_RESP_PETINFO& m) {
    for (const MSG_RESP_PETINFO_TEMP& record : Message::entries(m.pets, m.count)) {
        // The list can contain two pets of one family. Without this, `updatePet` would take the second for
        // the new shape of the first.
        if (petTables().petFamily(record.id) && !GetPetDateById(record.id))
            if (Hero* pet = makePet(record.id)) m_pets[record.id] = pet;
        updatePet(record);
    }
}

void PlayerBase::Server_RespUpdatePetInfo(const MSG_RESP_UPDATE_PETINFO& message) { updatePet(message.pet); }

void PlayerBase::updatePet(MSG_RESP_PETINFO_TEMP record) {
    const int family = petTables().petFamily(record.id);
    Hero* const same = GetPetDateById(record.id);
    if (!same && !family) return;
    // If the player has a pet of this family with another id, it has evolved.
    Hero* const evolved = same ? nullptr : GetPetDateByMarkId(family);
    Hero* pet = same ? same : evolved;
    uint32_t hero = record.hero;
    for (auto [id, other] : m_heroes) {
        if (!pet || other->companion != pet) continue;
        if (!hero) hero = id;                    // the pet still follows this hero
        if (evolved) _removeHeroPetNode(other);  // the hero's figure still shows the pet before it evolved
    }
    if (evolved) {
        m_petRecords.erase(evolved->GetBaseID());
        m_pets.erase(evolved->GetBaseID());
    }
    if (!pet) pet = makePet(record.id);
    if (!pet) return;
    record.hero = uint8_t(hero);
    pet->pet = true;
    pet->SetBaseID(record.id);
    pet->SetID(record.id);
    pet->SetLvl(record.level);
    pet->SetSkillExp(record.skillExp);
    m_pets[record.id] = pet;
    m_petRecords[record.id] = record;
    if (hero) _bindHeroPet(hero, pet);
}

Hero* PlayerBase::GetPossessionHeroByPetId(uint16_t pet) const {
    const MSG_RESP_PETINFO_TEMP* record = GetPetInfoById(pet);
    return record && record->hero ? GetHeroById(record->hero) : nullptr;
}

void PlayerBase::Server_RespUpgradePetSkillExp(const MSG_RESP_UPGRADE_PETSKILLEXP& m) {
    Hero* pet = GetPetDateById(m.pet);
    if (!pet) return;
    pet->SetSkillExp(m.skillExp);
    m_petRecords[m.pet].skillExp = m.skillExp;
}

void PlayerBase::_bindHeroPet(uint32_t id, Hero* pet) {
    // On his porch a hero has the figure of his pet beside him, which is removed, too.
    const auto leave = [this](Hero* hero) {
        _removeHeroPetNode(hero);
        hero->companion = nullptr;
    };
    for (auto [other, hero] : m_heroes)
        if (hero->companion == pet) leave(hero);
    Hero* hero = GetHeroById(id);
    if (!hero) return;
    leave(hero);
    hero->companion = pet;
    if (hero->GetNode()) _addHeroPetNode(hero);
}

void PlayerBase::Server_RespPetPossessionHero(const MSG_RESP_PET_POSSESSION_HERO& m) {
    if (m.result) return;
    for (const MSG_RESP_PETINFO_TEMP& record : Message::entries(m.pets, m.count)) {
        m_petRecords[record.id] = record;
        if (Hero* pet = GetPetDateById(record.id)) _bindHeroPet(record.hero, pet);
    }
}

void PlayerBase::_initPet() {
    for (auto [id, hero] : m_heroes) hero->companion = nullptr;
    for (auto [id, pet] : std::exchange(m_pets, {})) GameObjectManager::Instance()->DestoryObject(pet);
    m_petRecords.clear();
}
