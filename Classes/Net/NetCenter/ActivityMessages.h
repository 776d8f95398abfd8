// Messages about events: which ones run, and the games that belong to them. A game's mark also tells its
// kind.
#pragma once

#include <algorithm>
#include <cstddef>
#include <span>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/ActivityRecords.h"
#include "Classes/Net/Message.h"

enum ActivityType : uint8_t { NoticeEntry = 1, ActivityEntry = 2 };

enum ActivityKind : uint8_t {
    BingoActivity,
    TurntableActivity,
    HeroActivity,
    SmashEggActivity,
    SavingBankActivity,
    TreasureActivity,
    LuckyMallActivity,
    FreeLotteryActivity,
    ActivityKinds,  // the number of kinds; also for events that aren't games
};
// Returns the kind of game: marks 1 to 10 are the first kind, 11 to 20 the second, and so on. Mark 0 is the
// first kind, too.
constexpr ActivityKind kindOfActivity(int mark) {
    constexpr int marksPerKind = 10;
    return ActivityKind(std::clamp((mark - 1) / marksPerKind, 0, int(ActivityKinds)));
}

inline Goods goodsOf(const AC_Reward_Info& reward) { return {reward.kind, reward.id, reward.amount}; }
inline std::vector<Goods> goodsOf(std::span<const AC_Reward_Info> rewards) {
    std::vector<Goods> goods;
    for (const AC_Reward_Info& reward : rewards) goods.push_back(goodsOf(reward));
    return goods;
}

// Results that all games share. A game's other refusals have their own numbers.
enum ActivityResult : uint8_t { ActivityDone = 0, ActivityOver = 1, ActivityGone = 2 };
// Whether the `result` or `status` in a message says that the event has ended.
constexpr bool eventHasEnded(uint8_t result) { return result == ActivityOver || result == ActivityGone; }

// With one tap, the turntable and the chest can be played once or this many times.
constexpr uint8_t TenAtOnce = 10;

#pragma pack(push, 1)

// --- Current events

// Fields that most of these records have: `status` and `result` are an `ActivityResult`, and `status` 0 means
// that the game runs; `seen` 0: the tab has a red dot; `seconds`: until the game ends; `price`: event coins,
// unless the comment says more, or real money in the savings bank; `coins`: event coins that the player has
// left.
struct MSG_RESP_AC_INFO {
    Head<MSG_RESP_AC_INFO, 6051> head;
    uint32_t coins;              // event coins that the player has left
    int64_t user;                // the player whom these values are for
    char address[128];           // of the document with the notices
    uint8_t theme, spare145[7];  // `theme`: number of a picture
};
static_assert(sizeof(MSG_RESP_AC_INFO) == 152);

struct AC_Outline_Info {
    char title[64];
    uint8_t type, mark;  // `type`: an `ActivityType`
    uint8_t seen;        // 0: the tab has a red dot
    uint8_t spare67;
};
struct MSG_RESP_AC_OUTLINE {
    Head<MSG_RESP_AC_OUTLINE, 6052> head;
    uint8_t spare4[12], count, isLast;
    AC_Outline_Info entries[14];
};
static_assert(sizeof(AC_Outline_Info) == 68 && offsetof(MSG_RESP_AC_OUTLINE, entries) == 18);

struct AC_Notice_Detail_Info {
    uint32_t spare0, amount;  // `amount`: sparks, for `TakeReward`
    char address[128];  // web address for `OpenBrowser`, and for `OpenPage`, which shows the page in the game
    uint8_t mark;
    enum Action : uint8_t { Nothing = 0, TakeReward = 1, OpenScreen = 2, OpenPage = 3, OpenBrowser = 4 };
    uint8_t action;
    enum Screen : uint8_t { Shop = 1, Recruits = 2, Heroes = 3 };
    uint8_t screen;
    uint8_t taken, seen;
};
struct MSG_RESP_AC_TAG_NOTICE {
    Head<MSG_RESP_AC_TAG_NOTICE, 6054> head;
    uint8_t spare4[12];
    AC_Notice_Detail_Info detail;
};
static_assert(sizeof(AC_Notice_Detail_Info) == 141 && sizeof(MSG_RESP_AC_TAG_NOTICE) == 157);

struct MSG_RESP_AC_NOTICE_GAIN {
    Head<MSG_RESP_AC_NOTICE_GAIN, 6067> head;
    enum : uint8_t { AlsoDone = 3 };  // means the same as `ActivityDone`
    uint8_t result, mark, seen;
};

struct MSG_CHARGESERVER_UPDATE_ACCOINS {
    Head<MSG_CHARGESERVER_UPDATE_ACCOINS, 610> head;
    uint8_t spare4[12];
    uint32_t coins;
};

// A part of a game's long description. The two records below have the same fields in another order.
enum TextPart : uint8_t { FirstPart = 0, MiddlePart = 1, LastPart = 2, OnlyPart = 3 };
struct MSG_RESP_AC_CONTENT {
    Head<MSG_RESP_AC_CONTENT, 6055, 6061, 6063, 6077, 6082, 6088> head;
    uint8_t spare4[12], mark;
    char text[768];
    uint8_t part;
};
struct MSG_RESP_AC_CONTENT_SHORT {
    Head<MSG_RESP_AC_CONTENT_SHORT, 6098, 6112> head;
    uint8_t mark, part, spare6[10];
    char text[768];
};
static_assert(offsetof(MSG_RESP_AC_CONTENT, part) == 785 && offsetof(MSG_RESP_AC_CONTENT_SHORT, text) == 16);

// Rewards that a game can give, for the lists in its screen.
constexpr uint8_t RareInPool = 1;  // the `mark` of a rare reward
template <size_t Room, uint16_t Id>
struct ActivityPool {
    Head<ActivityPool, Id> head;
    uint8_t spare4[12], mark, count;
    AC_Reward_Info rewards[Room];
};

// --- Turntable

struct MSG_RESP_AC_TAG_TRUNTABLE_INFO {
    static constexpr ActivityKind kind = TurntableActivity;
    Head<MSG_RESP_AC_TAG_TRUNTABLE_INFO, 6058> head;
    uint32_t seconds;
    uint8_t spare8[8];
    char title[128], about[256];
    uint16_t spins, price;  // `spins`: so far
    uint8_t luck;           // per cent; the game only shows it
    uint8_t mark, status, seen;
    uint8_t reachedCount, spare409;
    struct Reached {  // a box whose number of spins the player has reached
        uint16_t spins;
        uint8_t taken, spare;
    } reached[10];
};
static_assert(sizeof(MSG_RESP_AC_TAG_TRUNTABLE_INFO) == 450);

struct MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD {
    enum : uint8_t { Rare = 2 };  // the `mark` of a rare reward
    Head<MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD, 6057> head;
    uint8_t spare4[14];
    AC_Reward_Info cells[20];
};
using MSG_RESP_AC_TAG_TRUNTABLE_COUNTREWARD = ActivityPool<10, 6056>;  // `extra`: the number of spins for it
static_assert(sizeof(MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD) == 178);
static_assert(sizeof(MSG_RESP_AC_TAG_TRUNTABLE_COUNTREWARD) == 98);

struct MSG_RESP_AC_TRUNTABLE_BEGIN {
    enum : uint8_t { TooPoor = 3, MailFull = 4, Vanished = 5 };  // `Vanished`: the game has ended
    Head<MSG_RESP_AC_TRUNTABLE_BEGIN, 6060> head;
    uint16_t spins;
    uint8_t mark, result, spare8[136], count;
    uint8_t cells[92];  // the cells that were hit, from 1; some several times
    uint8_t luck, seen, spare239;
    uint32_t coins;
};
static_assert(sizeof(MSG_RESP_AC_TRUNTABLE_BEGIN) == 244);

struct MSG_RESP_AC_TRUNTABLE_GAIN {
    Head<MSG_RESP_AC_TRUNTABLE_GAIN, 6069> head;
    uint8_t result, mark, seen, spare7[9];
    AC_Reward_Info reward;  // `extra`: the number of spins that the reward needed
};

// --- Bingo

struct BingoPrize {
    uint8_t number;  // from 1
    uint8_t reached, taken, spare;
};
struct MSG_RESP_AC_TAG_BINGO_INFO {
    static constexpr ActivityKind kind = BingoActivity;
    enum : uint8_t { Renewed = 10 };  // a value of `status`: the player gets a new card
    Head<MSG_RESP_AC_TAG_BINGO_INFO, 6065> head;
    uint32_t seconds;
    uint8_t spare8[8];
    char title[128], about[256];
    uint16_t price;
    uint8_t mark, status, prizeCount, signedCount, seen;
    uint8_t cells[16];  // the cells that are already signed, from 1
    BingoPrize prizes[20];
};
static_assert(sizeof(MSG_RESP_AC_TAG_BINGO_INFO) == 503);

struct MSG_RESP_AC_TAG_BINGO_GRIDREWARD {
    Head<MSG_RESP_AC_TAG_BINGO_GRIDREWARD, 6064> head;
    uint8_t spare4, poolCount, signCount, cardCount, spare8[8];
    AC_Reward_Info pool[50], sign[3], card[3];  // rewards at random, for each square, and for a whole card
};
static_assert(sizeof(MSG_RESP_AC_TAG_BINGO_GRIDREWARD) == 464);

struct MSG_RESP_AC_BINGO_SIGN {
    enum : uint8_t { MailFull = 3, TooPoor = 4 };
    Head<MSG_RESP_AC_BINGO_SIGN, 6074> head;
    uint32_t coins;
    uint8_t spare8[8], result, mark, cell, prizeCount, spare20, seen;
    BingoPrize prizes[20];
};
struct MSG_RESP_AC_BINGO_GAIN {
    enum : uint8_t { MailFull = 5 };
    Head<MSG_RESP_AC_BINGO_GAIN, 6076> head;
    uint8_t result, mark, prize, seen, spare8[136];
    AC_Reward_Info reward;
};
static_assert(offsetof(MSG_RESP_AC_BINGO_SIGN, prizes) == 22);
static_assert(offsetof(MSG_RESP_AC_BINGO_GAIN, reward) == 144);

// --- Smash egg

struct MSG_RESP_AC_TAG_SMASHEGG_INFO {
    static constexpr ActivityKind kind = SmashEggActivity;
    enum : uint8_t { Ordinary = 1, Special = 2 };  // for `egg`
    Head<MSG_RESP_AC_TAG_SMASHEGG_INFO, 6079> head;
    uint32_t seconds;
    uint8_t spare8[8];
    char title[128], about[256];
    uint16_t smashed, price;  // `smashed`: eggs so far
    uint16_t untilSpecial;    // smashes until a special egg; 0: not shown
    uint8_t mark, status, seen, egg;
};
static_assert(sizeof(MSG_RESP_AC_TAG_SMASHEGG_INFO) == 410);
using MSG_RESP_AC_TAG_SMASHEGG_REWARD = ActivityPool<60, 6078>;
static_assert(sizeof(MSG_RESP_AC_TAG_SMASHEGG_REWARD) == 498);

struct MSG_RESP_AC_SMASHEGG_BEGIN {
    enum : uint8_t { TooPoor = 3, MailFull = 4 };
    Head<MSG_RESP_AC_SMASHEGG_BEGIN, 6081> head;
    uint16_t smashed, untilSpecial;
    uint8_t spare8[136], mark, result, egg, count;  // `egg`: the kind of the next eggs
    AC_Reward_Info rewards[10];
    uint32_t coins;
    uint8_t seen;
};
static_assert(offsetof(MSG_RESP_AC_SMASHEGG_BEGIN, coins) == 228);

// --- Treasure

struct MSG_RESP_AC_TAG_TREASURE_INFO {
    static constexpr ActivityKind kind = TreasureActivity;
    Head<MSG_RESP_AC_TAG_TREASURE_INFO, 6091> head;
    uint32_t seconds;
    uint8_t spare8[8];
    uint32_t nextFree;                    // seconds until the next free draw
    uint16_t price, priceOfTen;           // sparks
    uint8_t hasFree, mark, status, seen;  // `hasFree` 1: draws become free, and `nextFree` is set
};
struct MSG_RESP_AC_TAG_TREASURE_TEXT {
    static constexpr ActivityKind kind = TreasureActivity;
    Head<MSG_RESP_AC_TAG_TREASURE_TEXT, 6090> head;
    uint8_t spare4[12], mark;
    char title[128], about[256], one[128], ten[128];  // `one`, `ten`: the texts for one and for ten draws
};
static_assert(sizeof(MSG_RESP_AC_TAG_TREASURE_INFO) == 28 && sizeof(MSG_RESP_AC_TAG_TREASURE_TEXT) == 657);
using MSG_RESP_AC_TAG_TREASURE_REWARD = ActivityPool<60, 6089>;

struct MSG_RESP_AC_TREASURE_BEGIN {
    enum : uint8_t { MailFull = 4 };
    Head<MSG_RESP_AC_TREASURE_BEGIN, 6093> head;
    uint32_t nextFree;
    uint8_t spare8[12], mark, result, hasFree, count, draws, seen, spare26[128];
    AC_Reward_Info rewards[10];
};
static_assert(offsetof(MSG_RESP_AC_TREASURE_BEGIN, rewards) == 154);

// --- Lucky mall

struct AC_LuckMallGoods {
    enum Currency : uint8_t { Credits = 1, Coins = 2 };  // `Coins`: of the event
    AC_Reward_Info good;                                 // `extra`: the article's number in this mall
    uint32_t price;                                      // without the discount
    uint8_t currency, bought, spare[2];
};
struct MSG_RESP_AC_TAG_LUCKMALL_INFO {
    static constexpr ActivityKind kind = LuckyMallActivity;
    Head<MSG_RESP_AC_TAG_LUCKMALL_INFO, 6099> head;
    uint32_t seconds;
    uint8_t spare8[8];
    uint32_t nextFree;  // seconds until the player can draw another discount for free
    uint16_t newGoodsPrice, newDiscountPrice;
    uint8_t mark, status, seen;
    uint8_t discount;                         // per cent
    uint8_t count, bestDiscount, spare30[2];  // `bestDiscount`: the highest discount that can be drawn
    char title[128], about[256];
    AC_LuckMallGoods goods[8];
};
static_assert(sizeof(MSG_RESP_AC_TAG_LUCKMALL_INFO) == 544);
using MSG_RESP_AC_TAG_LUCKMALL_REWARD = ActivityPool<60, 6104>;

struct MSG_RESP_AC_LUCKMALLL_REFRESH {
    Head<MSG_RESP_AC_LUCKMALLL_REFRESH, 6101> head;
    uint8_t mark, newGoods, result, discount, spare8[8];  // `newGoods` 1: `goods` and `count` are set
    AC_LuckMallGoods goods[8];
    uint32_t nextFree, coins;
    uint8_t count;
};
struct MSG_RESP_AC_LUCKMALLL_BUY {
    // `NewGoods`: the player has bought the good, and the shop now has new ones. Only then are `discount`,
    // `goods` and `count` set.
    enum : uint8_t { MailFull = 5, NewGoods = 100 };
    Head<MSG_RESP_AC_LUCKMALLL_BUY, 6103> head;
    uint8_t spare4[12];
    uint32_t coins;
    uint8_t mark, result, number, discount;
    AC_LuckMallGoods goods[8];
    uint8_t spare152[136], count;
};
static_assert(offsetof(MSG_RESP_AC_LUCKMALLL_REFRESH, count) == 152);
static_assert(offsetof(MSG_RESP_AC_LUCKMALLL_BUY, count) == 288);

// --- Heroes

// What the player does for a hero, such as winning raids, to get a reward.
struct HeroErrand {
    uint16_t progress;
    uint8_t reached, taken;
    uint16_t hero, target;  // `hero`: the hero's kind; `target`: the progress that is needed
    AC_Reward_Info rewards[5];
    uint8_t id, rewardCount, spare[2];
};
struct MSG_RESP_AC_TAG_HERO_INFO {
    static constexpr ActivityKind kind = HeroActivity;
    Head<MSG_RESP_AC_TAG_HERO_INFO, 6062> head;
    uint32_t seconds;
    uint8_t spare8[8];
    char title[128], about[256];
    uint8_t mark, status, count, seen;
    HeroErrand errands[6];
};
static_assert(sizeof(MSG_RESP_AC_TAG_HERO_INFO) == 716);

struct MSG_RESP_AC_HERO_GAIN {
    enum : uint8_t { MailFull = 4 };
    Head<MSG_RESP_AC_HERO_GAIN, 6072> head;
    uint8_t result, mark, errand, spare7[185], seen;
};
static_assert(offsetof(MSG_RESP_AC_HERO_GAIN, seen) == 192);

// --- Savings bank

struct MSG_RESP_AC_TAG_SAVINGBANK_INFO {
    static constexpr ActivityKind kind = SavingBankActivity;
    enum State : uint8_t { NotForSale = 0, ForSale = 1, Ready = 2, Taken = 3 };
    Head<MSG_RESP_AC_TAG_SAVINGBANK_INFO, 6083> head;
    uint32_t seconds;
    uint8_t spare8[8];
    char title[128], about[256], tip[256];
    uint8_t mark, status, seen, spare659;
    uint8_t picture, currency, rewardCount, state;  // `currency`: the currency of `price`, an `E_Currency`
    // `saved`: what the bank contains, at most `capacity`; `product`: the store's product id.
    uint32_t saved, capacity, product;
    float price;
    AC_Reward_Info rewards[10];
};
static_assert(sizeof(MSG_RESP_AC_TAG_SAVINGBANK_INFO) == 760);

struct MSG_RESP_AC_TAG_SAVINGBANK_REWARD_INFO {
    static constexpr ActivityKind kind = SavingBankActivity;
    Head<MSG_RESP_AC_TAG_SAVINGBANK_REWARD_INFO, 6105> head;
    uint8_t mark, count, current, spare7[9];  // `current`: id of the level that the player's bank has
    struct Level {
        uint32_t amount;
        uint8_t id, rewardCount, picture, spare;
        AC_Reward_Info rewards[6];
    } levels[15];
};
static_assert(sizeof(MSG_RESP_AC_TAG_SAVINGBANK_REWARD_INFO) == 856);

struct MSG_RESP_AC_SAVINGBANK_GAIN {
    enum : uint8_t { MailFull = 3, AlsoDone = 6 };  // `AlsoDone` means the same as `ActivityDone`
    Head<MSG_RESP_AC_SAVINGBANK_GAIN, 6085> head;
    uint8_t result, mark, gainedCount, seen, spare8[8];
    uint8_t picture, state, rewardCount, spare19;
    uint32_t saved, capacity, product;
    float price;
    uint8_t spare36[128];
    AC_Reward_Info gained[10], rewards[10];  // `rewards`: shown from now on
};
static_assert(offsetof(MSG_RESP_AC_SAVINGBANK_GAIN, gained) == 164);

struct MSG_RESP_AC_SAVINGBANK_UPDATESTATUS {
    Head<MSG_RESP_AC_SAVINGBANK_UPDATESTATUS, 6087> head;
    uint8_t spare4[12], mark, seen, state;
};

// --- Free lottery

// What the player can do to get the whole prize of a card.
enum CardErrand : uint8_t {
    ErrandFogRoad = 1,
    ErrandNights = 2,  // nights won in the defence mode
    ErrandHeroBattles = 3,
    ErrandNewHeroes = 4,
    ErrandContests = 5,
    ErrandRaids = 6,
};

struct MSG_RESP_AC_TAG_FREELOTTERY_INFO {
    static constexpr ActivityKind kind = FreeLotteryActivity;
    Head<MSG_RESP_AC_TAG_FREELOTTERY_INFO, 6114> head;
    uint32_t seconds;
    uint8_t spare8[8];
    uint32_t nextDraws;  // seconds until there are new draws
    char title[128], about[256];
    AC_Reward_Info prize;
    uint8_t mark, status, seen;
    uint8_t drawn, draws;  // `drawn`: draws that are used; `draws`: all draws
    uint8_t card;          // the card that was turned, from 1; 0: none
    // `errand`: a `CardErrand`; `progress`, `target`: how far it is done, and what is needed.
    uint8_t errand, progress, target;
};
static_assert(sizeof(MSG_RESP_AC_TAG_FREELOTTERY_INFO) == 421);
struct MSG_RESP_AC_TAG_FREELOTTERY_REWARD : ActivityPool<60, 6113> {
    static constexpr ActivityKind kind = FreeLotteryActivity;
};

struct MSG_RESP_AC_FREELOTTERY_GET {
    enum : uint8_t { Vanished = 7 };  // the game has ended
    Head<MSG_RESP_AC_FREELOTTERY_GET, 6116> head;
    uint32_t nextDraws;
    uint8_t spare8[8];
    AC_Reward_Info prize;
    uint8_t mark, result, seen, drawn, draws, card, errand, progress, target;
};
struct MSG_RESP_AC_FREELOTTERY_GAIN {
    enum : uint8_t { MailFull = 3, AlsoDone = 6 };  // `AlsoDone` means the same as `ActivityDone`
    Head<MSG_RESP_AC_FREELOTTERY_GAIN, 6118> head;
    uint32_t nextDraws;
    uint8_t spare8[8];
    AC_Reward_Info prize;
    uint8_t spare24[129], mark, result, seen, drawn, draws;
};
static_assert(offsetof(MSG_RESP_AC_FREELOTTERY_GAIN, mark) == 153);

// --- Requests. Functions that return a bool return false if nothing was sent (see `sendOnce` in Message.h)

// Most requests have these fields, and only differ in their number.
struct MSG_REQUEST_AC_GAME {
    MsgHead head;
    uint32_t sequence;
    // The functions below show what `choice` and `value` mean for each message.
    uint8_t spare8[8], mark, choice;
    uint16_t value;
    uint8_t spare20[4];
};
struct MSG_REQUEST_AC_TAG {
    Head<MSG_REQUEST_AC_TAG, 6053> head;
    uint32_t sequence;
    uint8_t spare8[12], type, mark, spare22[2];
};
struct MSG_REQUEST_AC_TREASURE_BEGIN {
    Head<MSG_REQUEST_AC_TREASURE_BEGIN, 6092> head;
    uint32_t sequence;
    uint8_t spare8[18], mark, draws, spare28[4];
};
struct MSG_REQUEST_AC_LUCKMALL_BUY {
    Head<MSG_REQUEST_AC_LUCKMALL_BUY, 6102> head;
    uint32_t sequence;
    uint8_t spare8[16], mark, number, spare26[6];
};
static_assert(sizeof(MSG_REQUEST_AC_GAME) == 24 && sizeof(MSG_REQUEST_AC_TAG) == 24);
static_assert(sizeof(MSG_REQUEST_AC_TREASURE_BEGIN) == 32 && sizeof(MSG_REQUEST_AC_LUCKMALL_BUY) == 32);

#pragma pack(pop)

inline MSG_REQUEST_AC_GAME requestGame(uint16_t id, uint8_t mark, uint8_t choice = 0, uint16_t value = 0) {
    auto m = request<MSG_REQUEST_AC_GAME>(id);
    m.mark = mark;
    m.choice = choice;
    m.value = value;
    return m;
}
inline void RequestAcInfo() { send(requestGame(6050, 0)); }
// Requests the details of an event. `type`: an `ActivityType`.
inline void RequestAcTag(uint8_t type, uint8_t mark) {
    auto m = request<MSG_REQUEST_AC_TAG>();
    m.type = type;
    m.mark = mark;
    send(m);
}
inline void RequestAcNotticeReward(uint8_t mark) { sendOnce(requestGame(6066, mark)); }

inline bool RequestAcTruntableBegin(uint8_t mark, uint8_t spins) {
    return sendOnce(requestGame(6059, mark, spins));
}
// Requests the reward for this number of spins.
inline void RequestAcTruntableGain(uint8_t mark, uint16_t spins) {
    constexpr uint8_t noChoice = 0;
    sendOnce(requestGame(6068, mark, noChoice, spins));
}
inline void RequestAcBingoSign(uint8_t mark, uint8_t cell) { sendOnce(requestGame(6073, mark, cell)); }
inline void RequestAcBingoGain(uint8_t mark, uint8_t prize) { sendOnce(requestGame(6075, mark, prize)); }
inline bool RequestAcSmashEggBegin(uint8_t mark) { return sendOnce(requestGame(6080, mark)); }
// `draws` is 0 for the free draw.
inline bool RequestAcTreasureBegin(uint8_t mark, uint8_t draws) {
    auto m = request<MSG_REQUEST_AC_TREASURE_BEGIN>();
    m.mark = mark;
    m.draws = draws;
    return sendOnce(m);
}
// Draws new goods; if `newGoods` is false, only another discount. `paid` false: uses the free draw.
inline bool RequestAcLuckMallReflash(uint8_t mark, bool newGoods, bool paid) {
    return sendOnce(requestGame(6100, mark, newGoods, paid));
}
inline void RequestAcLuckMallBuy(uint8_t mark, uint8_t number) {
    auto m = request<MSG_REQUEST_AC_LUCKMALL_BUY>();
    m.mark = mark;
    m.number = number;
    sendOnce(m);
}
inline void RequestAcHeroGain(uint8_t mark, uint8_t errand) { sendOnce(requestGame(6071, mark, errand)); }
inline void RequestAcSavingBankGain(uint8_t mark) { sendOnce(requestGame(6084, mark)); }
// `card`: the card to turn over, from 1.
inline void RequestAcFreeLotteryGet(uint8_t mark, uint8_t card) {
    sendOnce(requestGame(6115, mark, card), {.alone = true});
}
// `later` false: takes the prize at once, which can halve it; true: takes all of it, after its task is done.
inline void RequestAcFreeLotteryGain(uint8_t mark, bool later) { sendOnce(requestGame(6117, mark, later)); }
