// Records of pets. A pet has a row among the heroes, too; here are its bonuses, levels and hatching.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct T_HeroInfo;

struct T_PetInfo {
    uint16_t Id = 0;  // also its id among the heroes
    int16_t Mark = 0, Up_Hp = 0, Up_Hit = 0, P_Additional = 0, H_Additional = 0;
    int32_t Hero_Text = 0, FromID = 0;
    const T_HeroInfo* hero = nullptr;  // null if the hero table has no such row
};

struct T_PetLvlItem {
    int16_t Level = 0, cards = 0;
    int32_t Mana = 0;
};

struct T_PetSkillLvlItem {
    uint32_t Exp = 0;
    int16_t Petlev = 0;
};

struct T_PetAddLvl {
    int32_t Lv = 0, Number1 = 0, Number2 = 0, Number3 = 0;
};

struct T_PetAddInfo {
    uint16_t ID = 0, Type = 0;
    int32_t NameId = 0, TextId = 0;
    std::string Icon;
    std::vector<int32_t> Marks;
    std::vector<T_PetAddLvl> Levels;
};

struct PetHatching {
    int32_t GemEgg = 0, Periods = 0, Frag = 0;
    uint16_t Frequencys = 0, PetSum = 0;
    std::array<int32_t, 3> EggNum{}, IncTimes{}, IncPets{}, Helps{};
    std::array<uint16_t, 2> Times{};
    std::vector<int32_t> Gem;
};
