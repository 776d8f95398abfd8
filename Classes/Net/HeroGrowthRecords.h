// Messages about a hero's experience and peak levels.
#pragma once

#include "Classes/Net/Message.h"

#pragma pack(push, 1)
// Sent when a hero has learned from other heroes.
struct MSG_RESP_UPGRADEHERO {
    Head<MSG_RESP_UPGRADEHERO, 1507> head;
    uint32_t count, materials[5];  // ids of the heroes who taught him, and were used up
    uint32_t exp, skillExp;        // these and the values below are those of `hero` after the lesson
    uint8_t spare[6];
    uint16_t kind;
    uint32_t peakExp;
    uint16_t peakLevel;
    uint8_t hero;
};
// Answers the request for a hero's next peak level.
struct MSG_RESP_HEROTOPLV_UPGRADE {
    // `ReadTooLittle`: the hero needs more experience. `CantYet`: see `canClimbPeaks` in Heroes.h.
    enum Result : uint8_t { Climbed = 0, TooPoor = 1, ReadTooLittle = 2, CantYet = 3 };
    Head<MSG_RESP_HEROTOPLV_UPGRADE, 6201> head;
    uint32_t hero, peakExp;  // `peakExp` and `peakLevel`: the hero's values now
    uint16_t peakLevel;
    uint8_t result;
};
#pragma pack(pop)
static_assert(offsetof(MSG_RESP_UPGRADEHERO, hero) == 50);
static_assert(sizeof(MSG_RESP_UPGRADEHERO) == 51);
