// Records of pets. A pet has a row among the heroes, too; here are its bonuses, levels and hatching.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct T_HeroInfo;

struct T_PetInfo {
    uint16_t Id = 0;                // also its id among the heroes
    int16_t Mark = 0;               // its family: a pet and what it evolves into
    int16_t Up_Hp = 0, Up_Hit = 0;  // not used
    // For skills with the formula `OfPetAndHero`: `P_Additional` percent of the pet's attack, plus
    // `H_Additional` percent of its hero's attack.
    int16_t P_Additional = 0, H_Additional = 0;
    int32_t Hero_Text = 0;             // id of the text about what its hero adds
    int32_t FromID = 0;                // above 0: comes from parcels, not from eggs
    const T_HeroInfo* hero = nullptr;  // null if the hero table has no such row
};

struct T_PetLvlItem {
    int16_t Level = 0;
    int16_t cards = 0;  // cards for the next level
    int32_t Mana = 0;   // dew for the next level
};

struct T_PetSkillLvlItem {
    uint32_t Exp = 0;    // at which the next level begins, before the factor for the pet's quality
    int16_t Petlev = 0;  // the level that the pet needs for this level of its skill
};

// What a habit brings from a level on. One of the numbers is set.
struct T_PetAddLvl {
    int32_t Lv = 0;       // the lowest level among the habit's pets
    int32_t Number1 = 0;  // only shown
    int32_t Number2 = 0;  // percent
    int32_t Number3 = 0;  // an amount, such as attempts

    // For habits that save time or money: what the time or price is multiplied by.
    float factor() const { return float(100 - std::min(Number2, 100)) / 100; }
};

// A habit: what certain pets do for the player when he has all of them.
struct T_PetAddInfo {
    uint16_t ID = 0;    // an E_PetAddInfo_ID
    uint16_t Type = 0;  // not used
    int32_t NameId = 0, TextId = 0;
    std::string Icon;
    std::vector<int32_t> Marks;  // the families of its pets
    std::vector<T_PetAddLvl> Levels;
};

struct PetHatching {
    int32_t GemEgg = 0;                   // seconds of hatching that a spark skips
    int32_t Periods = 0, Frag = 0;        // not used
    uint16_t Frequencys = 0, PetSum = 0;  // not used
    // By type of egg; the first type has the number 1. `EggNum`: how many eggs the player can hold. `IncTimes`:
    // seconds until one hatches. `IncPets`: the pets in one. `Helps`: how many guild members can help with one.
    std::array<int32_t, 3> EggNum{}, IncTimes{}, IncPets{}, Helps{};
    std::array<uint16_t, 2> Times{};  // draws a day, and how many tasks a day can each give a further draw
    std::vector<int32_t> Gem;         // spent sparks that give a further draw

    uint16_t drawsADay() const { return Times[0]; }
    uint16_t tasksADay() const { return Times[1]; }
};
