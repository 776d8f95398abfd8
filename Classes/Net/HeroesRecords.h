// Records of heroes, and of their pets, towers and skins.
#pragma once

#include <cstdint>

#include "Classes/Net/Message.h"

// A hero of a player.
struct MSG_RESP_HEROINFO_TEMPEX {
    uint32_t exp;
    uint32_t skillExp;
    uint16_t reviveTime;  // seconds left; 0: alive
    uint16_t talent;
    uint16_t talent2;  // 0: none
    uint16_t kind;     // id of his `T_HeroInfo`
    uint32_t peakExp;
    uint16_t peakLevel;
    uint8_t id;  // the number with which requests refer to this hero
    uint8_t spare;
};
static_assert(sizeof(MSG_RESP_HEROINFO_TEMPEX) == 24);

// A pet.
struct MSG_RESP_PETINFO_TEMP {
    uint32_t skillExp;
    uint16_t id;
    uint16_t cards;  // towards the next level
    uint16_t level;
    uint8_t hero;  // the id of the hero whom it accompanies; 0: none
    uint8_t spare[9];
};
static_assert(sizeof(MSG_RESP_PETINFO_TEMP) == 20);

// The heroes who are posted in a tower.
struct MSG_BUILDINGBINDHERO {
    uint16_t building;
    uint16_t spare2;
    uint8_t count;
    uint8_t heroes[3];
};
static_assert(sizeof(MSG_BUILDINGBINDHERO) == 8);

// The heroes in some towers of a town.
struct MSG_RESP_BUILDINGBINDHERO {
    Head<MSG_RESP_BUILDINGBINDHERO, 1336> head;
    int32_t count;
    int64_t userId;
    int64_t spare16;
    MSG_BUILDINGBINDHERO towers[125];
};
static_assert(sizeof(MSG_RESP_BUILDINGBINDHERO) == 1024);

// A hero skin that the player has.
struct MSG_RESP_HEROSKIN_TEMP {
    uint32_t seconds;  // until a lent skin is returned
    uint16_t skin;
    uint8_t worn;  // 1: the heroes of the skin's family wear it
    uint8_t lent;  // 1: only for `seconds`
};
static_assert(sizeof(MSG_RESP_HEROSKIN_TEMP) == 8);
