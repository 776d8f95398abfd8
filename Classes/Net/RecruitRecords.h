// The servers' answers about recruiting heroes; HeroesMessages.h has the requests. The recruitment screen
// reads the last messages about the limited offer and the lottery whenever it needs them.
#pragma once

#include "Classes/Net/ActivityRecords.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/Message.h"

// What drawn heroes were paid with, as the answers number it.
enum E_HeroDrawn : uint8_t { DrawnForCredits = 1, DrawnForHonor = 3, DrawnFree = 5 };

// The heroes that the player has drawn at the Calling Bell. MSG_RESP_CREATEHEROEX is sent when the player
// gets them as items.
struct MSG_RESP_CREATEHERO {
    enum Result : uint8_t { Came = 0, Refused = 4 };
    Head<MSG_RESP_CREATEHERO, 1503> head;
    int32_t count;
    uint8_t draw, spare[3];  // `draw`: an E_HeroDrawn
    MSG_RESP_HEROINFO_TEMPEX heroes[5];
    int32_t nextFree;  // seconds until the next free draw
    uint8_t result;
};
static_assert(sizeof(MSG_RESP_CREATEHERO) == 140);

struct MSG_RESP_CREATEHEROEX {
    enum Result : uint8_t { Came = 0, BagFull = 2, Refused = 4 };
    Head<MSG_RESP_CREATEHEROEX, 1539> head;
    int32_t count;
    uint8_t result, draw;  // `draw`: an E_HeroDrawn
    struct {
        uint16_t kind, spare[2];
    } heroes[5];
    int32_t nextFree;  // seconds until the next free draw
};
static_assert(sizeof(MSG_RESP_CREATEHEROEX) == 44);

// The limited offer: heroes for calling cards, which the store sells.
struct MSG_RESP_HEROAC_INFO {
    Head<MSG_RESP_HEROAC_INFO, 6095> head;
    int32_t seconds;  // until the offer ends
    int32_t product;  // the store's product with calling cards; 0: none
    char name[128], title[128];
    uint8_t heroes, cardsNeeded;          // how many heroes a draw gives, and how many cards it costs
    uint8_t closed;                       // 1: can't be used at the moment
    uint8_t rewardCount, picture, price;  // `picture`: its number; `price`: of the product, in dollars
    uint16_t spare;
    AC_Reward_Info rewards[50];  // the heroes whom a draw can give
    uint32_t spare676;
};
static_assert(sizeof(MSG_RESP_HEROAC_INFO) == 680);

// The lottery: ten heroes at once.
struct MSG_RESP_HEROLOTTERY_INFO {
    Head<MSG_RESP_HEROLOTTERY_INFO, 6109> head;
    int32_t seconds;  // until the offer ends
    int32_t extra;    // receipts that a draw gives in addition
    uint32_t price;   // in `currency`
    char name[128], title[128];
    uint8_t closed, spare;                      // `closed`: as in `MSG_RESP_HEROAC_INFO`
    enum : uint8_t { Credits = 1, Cards = 2 };  // values of `currency`
    uint8_t currency, spare275;
};
static_assert(sizeof(MSG_RESP_HEROLOTTERY_INFO) == 276);

// The result of a draw from one of the two offers: heroes, or rewards instead of them.
template <uint16_t Number, size_t Rewards, size_t Heroes>
struct HeroDrawn {
    enum Result : uint8_t { Came = 0, Over = 1, TooFewCards = 2, NoPlace = 3, BagFull = 4 };
    Head<HeroDrawn, Number> head;
    int32_t seconds;                  // until the offer ends
    uint8_t result, spare[2], count;  // `count`: of `heroes`
    AC_Reward_Info rewards[Rewards];  // entries that aren't used are 0
    MSG_RESP_HEROINFO_TEMPEX heroes[Heroes];
};
using MSG_RESP_HEROAC_GET = HeroDrawn<6097, 5, 40>;
using MSG_RESP_HEROLOTTERY_GET = HeroDrawn<6110, 10, 38>;
static_assert(offsetof(MSG_RESP_HEROAC_GET, heroes) == 52);
static_assert(offsetof(MSG_RESP_HEROLOTTERY_GET, heroes) == 92);

// Answers to an exchange of keepsakes for heroes. The first is sent if the heroes were put into the bag as
// items, or if the exchange was refused; the second lists the heroes who have joined the player.
struct MSG_RESP_EXCHANGEHEROCHIPEX {
    enum Result : uint8_t { Came = 0, BagFull = 2 };
    Head<MSG_RESP_EXCHANGEHEROCHIPEX, 1541> head;
    uint8_t result, spare[3];
    uint16_t kind;
};
struct MSG_RESP_EXCHANGEHEROCHIPEX2 {
    Head<MSG_RESP_EXCHANGEHEROCHIPEX2, 1549> head;
    int32_t count;
    struct {
        uint32_t id, kind;
        uint16_t talent, spare;
    } heroes[80];
    uint8_t done;  // 1: the game shows that the exchange has succeeded
};
static_assert(offsetof(MSG_RESP_EXCHANGEHEROCHIPEX2, done) == 968);
