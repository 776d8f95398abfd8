// Messages about gift bags: their pages, the offers on each page, and the player's progress for each offer.
// Also the present for a player who has come back.
#pragma once

#include "Classes/Net/Message.h"

// A page is named by its mark, which its offers have, too. The last digit of the mark is the page's kind;
// digits from 6 to 9 mean `GiftFree`, too. The marks 10 and 100 are weekly packs.
enum GiftKind {
    GiftTopUp = 1,       // for players who have bought enough sparks
    GiftLocked = 2,      // packs for money, some of which open later
    GiftFree = 3,        // free gifts for the player's progress
    GiftPack = 4,        // one pack for money
    GiftForCredits = 5,  // packs for sparks
    GiftWeekly = 10      // a pack for money, with a reward for each day of a week
};
constexpr GiftKind giftKind(uint8_t mark) {
    if (mark == 10 || mark == 100) return GiftWeekly;
    return mark % 10 >= 6 ? GiftFree : GiftKind(mark % 10);
}

// Currencies of prices in real money.
enum E_Currency : uint8_t {
    CurrencyNone = 0,
    CurrencyUSD = 1,
    CurrencyTWD = 2,
    CurrencyEUR = 3,
    CurrencyRUB = 4,
    CurrencyCNY = 5,
    CurrencyTRY = 6,
    CurrencyJPY = 7,
    CurrencyVND = 8,
    CurrencyBRL = 9,
    CurrencyIRR = 10,
    CurrencyTHB = 11,
    CurrencyKRW = 12
};

struct GiftReward {
    int32_t amount;
    uint16_t id;
    uint8_t type, spare;  // `type`: an `E_RewardType`
};

struct GiftPage {
    uint32_t seconds;                      // the countdown on the page
    uint8_t mark, spare5, hot, spare7[9];  // `hot` 1: the page is highlighted in the list
    char title[32], text[256];
};
static_assert(sizeof(GiftPage) == 304);

// An offer on a page of gift bags.
struct MSG_RESP_GIFTTASK_SUBCOMMENT_TEMP {
    float formerPrice, price;  // both in `currency`, an `E_Currency`
    uint32_t value;            // the store's product id, the price in sparks, or the goal
    uint16_t task, picture;    // `task`: the offer's id
    // `order`: the offer's place on the page. `needed`: for `GiftForCredits` how often the player can buy the
    // offer.
    uint8_t order, mark, currency, rewardCount, needed, extraCount, spare22[2];
    char title[32];
    GiftReward rewards[10], extra[6];  // `extra`: rewards that are shown apart from the others
    uint8_t spare184[4];
};
static_assert(sizeof(MSG_RESP_GIFTTASK_SUBCOMMENT_TEMP) == 188);

// The player's progress for an offer.
struct GiftTask {
    uint32_t progress;
    uint16_t id;  // the offer's `task`
    // `reached`: the player can get the offer. `taken`: he can't get it again.
    uint8_t spare6, reached, taken, spare9[3];
};
static_assert(sizeof(GiftTask) == 12);

struct MSG_RESP_GIFTTASKSTATUS {
    // `Off`, `On`: whether there are any offers. `Changed`: the game has to request the list again. `Gone`:
    // the server has removed some pages.
    enum Code : uint8_t { Off = 0, On = 1, Changed = 2, Gone = 3 };
    Head<MSG_RESP_GIFTTASKSTATUS, 1928> head;
    // `marks`: the removed pages, if `code` is `Gone`.
    uint8_t code, count, marks[250];
    // If `code` is `On`, `marks[IconPlace]` is the icon of the town's button instead.
    static constexpr size_t IconPlace = 10;
    uint8_t icon() const { return marks[IconPlace]; }
};

// The list of offers: first the pages, then the offers, and then the player's progress. Each of these three
// comes in several messages.
struct MSG_RESP_GIFTTASKCOMMENT {
    Head<MSG_RESP_GIFTTASKCOMMENT, 1930> head;
    int32_t count;
    GiftPage pages[3];
};

struct MSG_RESP_GIFTTASKSUBCOMMENT {
    Head<MSG_RESP_GIFTTASKSUBCOMMENT, 1931> head;
    int32_t count;
    MSG_RESP_GIFTTASK_SUBCOMMENT_TEMP offers[5];
};

struct MSG_RESP_GIFTTASKINFO {
    Head<MSG_RESP_GIFTTASKINFO, 1932> head;
    uint8_t spare4[12], last, spare17, count, spare19;  // `last` 1: the last part of the list
    GiftTask tasks[83];
};
static_assert(offsetof(MSG_RESP_GIFTTASKINFO, tasks) == 20);

// Progress that has changed since the list was sent.
struct MSG_RESP_UPDATEGIFTTASKINFO {
    Head<MSG_RESP_UPDATEGIFTTASKINFO, 1933> head;
    uint8_t count, spare5[3];
    GiftTask tasks[84];
};

struct MSG_REQUEST_GIFTTASK {  // 1934: buys with sparks; 1936: takes the reward
    MsgHead head;
    uint32_t sequence;
    uint16_t task, spare;
};
static_assert(sizeof(MSG_REQUEST_GIFTTASK) == 12);

// A long text about a page.
struct MSG_RESP_GIFTTASKDETAILCOMMENT {
    Head<MSG_RESP_GIFTTASKDETAILCOMMENT, 1944> head;
    char text[800];
    uint8_t mark;
};
static_assert(offsetof(MSG_RESP_GIFTTASKDETAILCOMMENT, mark) == 804);

// The address of a page's picture, and the discount that the page shows.
struct MSG_RESP_GIFTTASK_EXTENDURLINFO {
    Head<MSG_RESP_GIFTTASK_EXTENDURLINFO, 1957> head;
    uint16_t mark, discount;  // per cent
    char address[514];
};
static_assert(sizeof(MSG_RESP_GIFTTASK_EXTENDURLINFO) == 522);

// A present for a player who has come back to the game.
struct MSG_RESP_PUSHUSER_REWARD {
    struct Item {
        uint16_t count, id;
        uint8_t type, spare;  // `type`: an `E_RewardType`
    };
    Head<MSG_RESP_PUSHUSER_REWARD, 6005> head;
    uint8_t itemCount, spare5[3];
    int32_t value;  // the game doesn't use it
    uint8_t spare12[4];
    char title[128], text[128], spare272[128];
    Item items[6];
    uint8_t spare436[12];
};
static_assert(sizeof(MSG_RESP_PUSHUSER_REWARD) == 448);
