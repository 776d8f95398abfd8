// Requests about the fates of hero families, and the records of the player's fates. The answers to these
// requests are in Classes/Net/HeroFateRecords.h.
#pragma once

#include <cstdint>

#include "Classes/Net/Message.h"

// What replaces heroes of the family in an upgrade: items and cards, counted as the heroes that they replace.
struct HeroFateHelp {
    uint8_t substitutes = 0, cards = 0;
};

// Begin a fate, raise it by a level, and take the prize for the next chapter of a map. `hero` is any kind of
// hero of the family. `withSparks`: sparks replace missing coins or dew. Return false if nothing was sent;
// see `sendOnce`.
bool RequestHeroFateActivate(uint16_t hero);
bool RequestHeroFateUpgrade(uint16_t hero, HeroFateHelp help, bool withSparks);
bool RequestHeroFateMapReward(uint8_t map);

struct SingleHeroFateInfo {
    uint8_t map = 0;
    uint8_t level = 0;   // 0: not begun yet
    uint16_t hero = 0;   // the kind of hero who represents the family
    uint16_t value = 0;  // points that count for the fates of the whole map
};

struct MSG_RESP_HEROFATE_INFO {
    Head<MSG_RESP_HEROFATE_INFO, 3621> head;
    uint8_t pages, page;  // page counts from 1
    uint8_t fateCount, mapCount;
    SingleHeroFateInfo fates[120];
    struct {
        uint8_t map;
        uint8_t reward;  // the last chapter whose prize was taken, from 0
    } maps[50];
};
static_assert(sizeof(MSG_RESP_HEROFATE_INFO) == 828);

struct MSG_RESP_HEROFATE_UPDATE {
    enum Kind : uint8_t { OneFate = 0, OneMap = 1 };
    Head<MSG_RESP_HEROFATE_UPDATE, 3625> head;
    uint8_t kind, spare;
    SingleHeroFateInfo fate;  // if `kind` is `OneFate`
    uint8_t map, reward;      // if `kind` is `OneMap`; as in MSG_RESP_HEROFATE_INFO
};
static_assert(sizeof(MSG_RESP_HEROFATE_UPDATE) == 14);
