// What comes out of an opened gift, as the server lists it.
#pragma once

#include "Classes/Data/Goods.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/Message.h"

struct Counted {
    uint16_t id, count;
};

struct MSG_RESP_GETITEMGIFT {  // 2506 and 2522
    Head<MSG_RESP_GETITEMGIFT, 2506, 2522> head;
    uint16_t gift, left;
    int16_t itemCount;
    int16_t heroCount;
    int16_t resourceCount;
    ItemInfo items[10];
    uint16_t spare54;
    MSG_RESP_HEROINFO_TEMPEX heroes[10];
    struct Resource {
        uint16_t type, spare;
        int32_t amount;
    } resources[10];
    int16_t eggCount;
    Counted eggs[10];
    Counted chips[10];  // of the heroes' manual
    int16_t chipCount;
    int16_t petCount;
    Counted pets[10];
    uint16_t spare502;
};
static_assert(sizeof(MSG_RESP_GETITEMGIFT) == 504 && offsetof(MSG_RESP_GETITEMGIFT, heroes) == 56 &&
              offsetof(MSG_RESP_GETITEMGIFT, eggs) == 378 &&
              offsetof(MSG_RESP_GETITEMGIFT, chipCount) == 458);
