// Messages about heroes' verses (inscriptions) and runes. In names, "posy" stands for both.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Net/Message.h"

enum E_InlayOperation {
    InlayIntoEmpty = 0,
    InlayRemove = 1,
    InlayInPlace = 2,  // replaces the line in this position, or the hero's rune; a rune replaces all lines
};

struct MSG_REQUEST_INLAYHEROPOSY {
    Head<MSG_REQUEST_INLAYHEROPOSY, 1529> head;
    uint32_t sequence;
    int32_t operation, hero, item, position;  // as in `RequestInlayHeroPosy`
};
static_assert(sizeof(MSG_REQUEST_INLAYHEROPOSY) == 24);

// Gives a hero a line or rune, or takes it back. `position`: of the line in its verse, from 1; for runes 1.
void RequestInlayHeroPosy(E_InlayOperation operation, int32_t hero, int32_t item, int32_t position);
void RequestUpgradePosy(int32_t hero);  // raises the hero's versecraft

// --- The workshop. The functions that return a bool return false if nothing was sent: see `sendOnce`

// Makes `count` lines of the next level, each from four of `item`.
bool RequestComposeHeroPosy(uint16_t item, int count);
void RequestMeltingHeroPosy(uint16_t first, uint16_t second);  // melts two lines into a random one

struct MSG_REQUEST_EXCHANGERUNES {
    Head<MSG_REQUEST_EXCHANGERUNES, 1563> head;
    uint32_t sequence;
    int32_t minusOne;  // always -1
    uint16_t items[4];
    uint32_t count;
};
static_assert(sizeof(MSG_REQUEST_EXCHANGERUNES) == 24);

// Makes `count` runes. Each uses up one line of every id in `formula`, which is the rune's `FormulaID`.
bool RequestExchangeRunes(const std::vector<int32_t>& formula, int count);

struct MSG_REQUEST_UPGRADERUNES {
    Head<MSG_REQUEST_UPGRADERUNES, 1565> head;
    uint32_t sequence;
    uint32_t rune, count;
};
static_assert(sizeof(MSG_REQUEST_UPGRADERUNES) == 16);

bool RequestUpgradeRunes(uint32_t rune, int count);  // makes `count` runes of the next level from `rune`

// --- Answers

struct MSG_RESP_INLAYHEROPOSY {
    enum Result : int32_t { Done = 0, BagFull = 1 };

    Head<MSG_RESP_INLAYHEROPOSY, 1530> head;
    int32_t operation, hero;  // `operation`: an `E_InlayOperation`
    uint16_t item, spare;
    int32_t position;  // from 1
    int32_t result;
};

struct MSG_RESP_MELTINGHEROPOSY {
    enum Result : uint32_t { Made = 0, Refused = 1, BagFull = 2 };
    Head<MSG_RESP_MELTINGHEROPOSY, 1537> head;
    uint32_t result, spare;
    uint16_t made, spare14;  // the new line
};

struct MSG_RESP_UPGRADEPOSY {
    Head<MSG_RESP_UPGRADEPOSY, 1534> head;
    uint32_t hero, level;  // `level`: his new versecraft
};

struct MSG_RESP_COMPOSEHEROPOSY {
    enum Result : uint32_t { Made = 0, BagFull = 1 };  // all other values mean `BagFull`, too
    Head<MSG_RESP_COMPOSEHEROPOSY, 1532> head;
    uint32_t result;
};

// 1564 answers a request to make runes from the items of a formula, 1566 one to combine runes to better ones.
struct MSG_RESP_RUNES {
    enum Result : uint8_t { Done = 0, TooLittle = 1, Failed = 4 };
    Head<MSG_RESP_RUNES, 1564, 1566> head;
    uint32_t spare[2];
    uint8_t result;
};
