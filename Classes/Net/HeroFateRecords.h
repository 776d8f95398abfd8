// Messages that raise the fates of hero families, and give the prizes of the fates' maps. HeroFateMessages.h
// has the functions that send them, and the records of the fates themselves.
#pragma once

#include "Classes/Net/Message.h"

struct MSG_REQUEST_HEROFATE_UPGRADE {
    Head<MSG_REQUEST_HEROFATE_UPGRADE, 3623> head;
    uint32_t sequence;
    uint16_t hero;        // any kind of hero of the family
    uint8_t upgrade;      // 0: begins the fate; 1: raises it
    uint8_t substitutes;  // heroes replaced by items
    uint8_t cards;        // heroes paid for with their cards
    uint8_t credits;      // 1: sparks pay for missing coins or dew
    uint16_t spare14;
};
static_assert(sizeof(MSG_REQUEST_HEROFATE_UPGRADE) == 16);

struct MSG_RESP_HEROFATE_UPGRADE {
    enum Result : uint8_t { Done = 0, Refused = 1 };
    Head<MSG_RESP_HEROFATE_UPGRADE, 3624> head;
    uint8_t result, spare5;
    uint8_t level, spare7;   // `level`: the new level of the fate
    uint16_t hero, spare10;  // `hero`: the kind of hero in the request
};
static_assert(sizeof(MSG_RESP_HEROFATE_UPGRADE) == 12);

struct MSG_RESP_HEROFATE_MAP_REWARD {
    enum Result : uint8_t { Given = 0, BagTooFull = 3 };  // all values except `Given` are refusals
    Head<MSG_RESP_HEROFATE_MAP_REWARD, 3627> head;
    uint8_t result, spare5[3];
    uint16_t item, count;
};
static_assert(sizeof(MSG_RESP_HEROFATE_MAP_REWARD) == 12);
