// Pets: their levels and skills, the heroes whom they follow, and the bonuses that they give the player
// together.
#include "server/Pets.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "server/EggLoft.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

enum Result : uint8_t { Done = 0, Refused = 1 };  // `result` in the answers below

void tellPet(Account& me, const Pet& pet) { me.send(MSG_RESP_UPDATE_PETINFO{.pet = pet}); }

void tellPets(Account& owner, Account& reader) {
    MSG_RESP_PETINFO m{.userId = owner.userId};
    for (const Pet& pet : owner.get<EggLoft>().pets)
        if (size_t(m.count) < std::size(m.pets)) m.pets[m.count++] = pet;
    reader.send(m);
}

// Finds the player's pet of a family, of which he has one at most. `pets.end()`: he has none.
auto findFamily(auto& pets, int family) {
    return std::ranges::find(pets, family, [](const Pet& pet) { return tables().petFamily(pet.id); });
}

// Upgrades a pet for cards and dew. At the highest level of its shape, it evolves into the next one.
void grow(Account& me, const MSG_REQUEST_PETUPGRADE& request) {
    Pet* pet = me.get<EggLoft>().find(request.pet);
    MSG_RESP_PET_UPGRADE m{.result = Refused};
    const T_PetLvlItem* row = pet ? tables().GetPetLvlItem(uint8_t(pet->level)) : nullptr;
    if (!row || pet->cards < row->cards || !payWithSparks(me, Dew, row->Mana, request.paid))
        return me.send(m);
    pet->cards = uint16_t(pet->cards - row->cards);
    const T_HeroInfo* kind = tables().GetHeroInfo(pet->id);
    if (kind && kind->canBePromoted(pet->level)) pet->id = uint16_t(kind->NextID);
    ++pet->level;
    m.result = Done;
    m.pet = *pet;
    me.send(m);
}

// Adds experience to a pet's skill, up to the most that this pet can have.
void learn(Pet& pet, int64_t exp) {
    pet.skillExp = uint32_t(std::min<int64_t>(pet.skillExp + exp, tables().GetPetMaxSkillExp(pet.id)));
}

void learnFromHeroes(Account& me, const MSG_REQUEST_PETSKILLUPGRADE& request) {
    Pet* pet = me.get<EggLoft>().find(uint16_t(request.pet));
    Heroes& heroes = me.get<Heroes>();
    MSG_RESP_PET_SKILL_UPGRADE m{};
    for (uint32_t id : Message::entries(request.heroes, pet ? request.count : 0)) {
        const Hero* hero = heroes.find(id);
        const T_HeroInfo* kind = hero ? tables().GetHeroInfo(hero->kind) : nullptr;
        if (!kind) continue;
        learn(*pet, kind->Exp);
        m.heroes[m.count++] = id;
        removeHero(me, id);
    }
    m.result = m.count ? Done : Refused;
    if (m.count) m.pet = *pet;
    me.send(m);
}

// Lets a pet follow another hero, or none. The pet that has followed this hero until now leaves him.
void follow(Account& me, const MSG_REQUEST_PETPOSSESSIONHERO& request) {
    EggLoft& loft = me.get<EggLoft>();
    Pet* pet = loft.find(uint16_t(request.pet));
    const uint8_t hero = request.hero;
    MSG_RESP_PET_POSSESSION_HERO m{.result = Refused};
    if (pet && (!hero || me.get<Heroes>().find(hero))) {
        m.result = Done;
        for (Pet& other : loft.pets) {
            if (!hero || other.hero != hero || &other == pet) continue;
            other.hero = 0;
            m.pets[m.count++] = other;
        }
        pet->hero = hero;
        m.pets[m.count++] = *pet;
    }
    me.send(m, m.pets, m.count);
}

// Returns what a habit gives to the player; null unless he has all of its pets.
const T_PetAddLvl* gainFrom(Account& me, E_PetAddInfo_ID habit) {
    return tables().habitOf(habit, [&pets = me.get<EggLoft>().pets](int32_t family) {
        const auto pet = findFamily(pets, family);
        return pet == pets.end() ? 0 : int(pet->level);
    });
}

// --- Items from the bag

void teachPet(Account& me, const MSG_REQUEST_USEITEM& m) {
    Pet* pet = me.get<EggLoft>().find(uint16_t(m.target));
    int64_t learned = 0;
    for (auto [item, count] : Message::entries(m.items, pet ? m.count : 0))
        if (const int lesson = lessonIn(item, SkillLessons); lesson && count && take(me, item, count))
            learned += int64_t(lesson) * count;
    if (!learned) return;
    learn(*pet, learned);
    me.send(MSG_RESP_UPGRADE_PETSKILLEXP{.pet = pet->id, .skillExp = pet->skillExp});
}

// Uses eggs, and parcels with pets: each gives an egg if there is room for it. The item's quality is the egg's
// type.
void addEggs(Account& me, const MSG_REQUEST_USEITEM& m) {
    for (auto [item, count] : Message::entries(m.items, m.count)) {
        if (!IsPetItem(item) || !count || !take(me, item, count)) continue;
        for (int i = 0; i < count; ++i) layEgg(me, tables().GetItemDBInfo(item)->Quality);
    }
}

}  // namespace

int habitOf(Account& me, E_PetAddInfo_ID habit) {
    const T_PetAddLvl* gain = gainFrom(me, habit);
    if (!gain) return 0;
    return gain->Number3 ? gain->Number3 : gain->Number2;
}

float habitFactor(Account& me, E_PetAddInfo_ID habit) {
    const T_PetAddLvl* gain = gainFrom(me, habit);
    return gain ? gain->factor() : 1;
}

void addPet(Account& me, uint16_t id) {
    EggLoft& loft = me.get<EggLoft>();
    auto known = findFamily(loft.pets, tables().petFamily(id));
    if (known == loft.pets.end())
        known = loft.pets.insert(known, {.id = id, .level = 1});
    else
        ++known->cards;
    tellPet(me, *known);
}

void InstallPets() {
    whenUsedBy(TeachPet, teachPet);
    for (E_UseItem way : {UsePetItem, UsePetGift}) whenUsedBy(way, addEggs);
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        for (const Pet& pet : owner.get<EggLoft>().pets)
            if (pet.hero && pet.hero == hero.id)
                spec.pet = {.kind = pet.id, .id = pet.id, .level = pet.level, .skillExp = pet.skillExp};
    });
    ofTown(tellPets);
    on(grow);
    on(learnFromHeroes);
    on(follow);
}

}  // namespace sample
