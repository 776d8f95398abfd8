// Messages about items, and about the shops that sell them.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/Message.h"

// How items are used. The comments say what `target` is in the request.
enum E_UseItem : int32_t {
    UseOne = 0,        // what the item is used on, such as a hero or a task; -1: nothing
    TeachLevel = 1,    // the hero who learns
    UseSeveral = 3,    // how many pieces are used
    TeachSkill = 4,    // the hero who learns
    UseGifts = 5,      // 1
    TeachPet = 6,      // the pet that learns
    UsePetItem = 7,    // 0
    UsePetGift = 8,    // 1
    FeedSoulArms = 9,  // 0
    TeachPeak = 10     // the hero who learns
};

struct MSG_REQUEST_USEITEM {
    Head<MSG_REQUEST_USEITEM, 2504> head;
    uint32_t sequence;
    int32_t target, way;  // `way`: an `E_UseItem`
    uint16_t count;       // how many kinds of items
    ItemInfo items[5];
    uint16_t spare;
};
static_assert(sizeof(MSG_REQUEST_USEITEM) == 40);

struct MSG_REQUEST_SELLITEM {
    Head<MSG_REQUEST_SELLITEM, 2505> head;
    uint32_t sequence;
    ItemInfo item;
};
static_assert(sizeof(MSG_REQUEST_SELLITEM) == 12);

struct MSG_REQUEST_BUYSHOPITEMEX {
    Head<MSG_REQUEST_BUYSHOPITEMEX, 2523> head;
    uint32_t sequence;
    uint16_t good, count;
    uint32_t zero;
};
static_assert(sizeof(MSG_REQUEST_BUYSHOPITEMEX) == 16);

struct MSG_REQUEST_BUYBEST3SHOPITEM {
    Head<MSG_REQUEST_BUYBEST3SHOPITEM, 2521> head;
    uint32_t sequence;
    uint8_t one, slot;  // `one`: always 1
    uint16_t count;
};
static_assert(sizeof(MSG_REQUEST_BUYBEST3SHOPITEM) == 12);

// How often the lottery of the item shop draws.
enum E_ItemDraw { OneDraw = 1, TenDraws = 2 };

// Functions that return a bool return false if nothing was sent.

// Uses at most five kinds of items. What `target` is depends on `way`.
bool RequestUseItem(int target, E_UseItem way, const std::vector<ItemInfo>& items);
void RequestSellItem(uint16_t item, uint16_t count);
void RequestRefreshShopItem();
bool RequestBuyShopItem(uint16_t slot);                      // in the item shop for thanks
bool RequestBuyBest3ShopItem(uint8_t slot, uint16_t count);  // in the shop for receipts
void RequestSpecialItemInfo();                               // requests the rare items of the lottery
bool RequestItemLottery(E_ItemDraw draws);
void RequestItemLotteryTime();                             // not used
void RequestGainDailyAward();                              // not used
void RequestAddItemGrid();                                 // enlarges the bag by one step
void RequestAddHeroGrid();                                 // buys room for one more hero
void RequestBuyShopItemEx(uint16_t good, uint16_t count);  // `good`: an item that is sold for credits

// --- Answers

// An article in a shop.
struct ShopItem {
    uint16_t id = 0;
    uint8_t index = 0;   // its slot in the shop
    uint8_t bought = 0;  // 1: the player can't buy it any more
};

// An entry in the contents of an opened gift.
struct Counted {
    uint16_t id, count;
};

struct MSG_RESP_GETITEMGIFT {
    // After message 2522, the game adds all contents to the player's goods; after 2506, only the heroes.
    Head<MSG_RESP_GETITEMGIFT, 2506, 2522> head;
    uint16_t gift, left;  // `gift`: the opened item; `left`: how many of it the player still has
    int16_t itemCount;
    int16_t heroCount;
    int16_t resourceCount;
    ItemInfo items[10];
    uint16_t spare54;
    MSG_RESP_HEROINFO_TEMPEX heroes[10];
    static constexpr uint16_t Credits = 99;
    struct Resource {
        uint16_t type, spare;  // `type`: as in `ItemListKinds`, or `Credits`
        int32_t amount;
    } resources[10];
    int16_t eggCount;
    Counted eggs[10];
    Counted chips[10];  // pieces of heroes' keepsakes; `id`: the hero's kind
    int16_t chipCount;
    int16_t petCount;
    Counted pets[10];
    uint16_t spare502;
};
static_assert(sizeof(MSG_RESP_GETITEMGIFT) == 504 && offsetof(MSG_RESP_GETITEMGIFT, heroes) == 56 &&
              offsetof(MSG_RESP_GETITEMGIFT, eggs) == 378 &&
              offsetof(MSG_RESP_GETITEMGIFT, chipCount) == 458);

struct MSG_RESP_UPDATEONEITEM {
    Head<MSG_RESP_UPDATEONEITEM, 2501> head;
    ItemInfo item;
};

struct MSG_RESP_INITALLITEM {
    Head<MSG_RESP_INITALLITEM, 2500> head;
    int16_t count;
    uint8_t spare[10];
    ItemInfo items[252];
};
static_assert(sizeof(MSG_RESP_INITALLITEM) == MaxMessage);

struct MSG_RESP_INITRUNES {
    Head<MSG_RESP_INITRUNES, 1562> head;
    uint16_t spare4;
    int16_t count;
    uint8_t spare[8];
    ItemInfo runes[252];
};
static_assert(sizeof(MSG_RESP_INITRUNES) == MaxMessage);

struct MSG_RESP_ADDITEMGRID {
    Head<MSG_RESP_ADDITEMGRID, 2519> head;
    int16_t cells;  // bought so far
};

struct MSG_RESP_SHOPITEMINFO {
    Head<MSG_RESP_SHOPITEMINFO, 2513> head;
    int16_t count;
    int16_t refreshes;  // refreshes that the player has paid for today
    uint8_t spare[8];
    ShopItem goods[15];
    uint8_t best3Count;
    uint8_t spare77;
    ShopItem best3Goods[236];
};
static_assert(sizeof(MSG_RESP_SHOPITEMINFO) == 1022);

struct MSG_RESP_BUYSHOPITEMEX {
    Head<MSG_RESP_BUYSHOPITEMEX, 2524> head;
    uint16_t good, spare6;
    uint16_t bought, spare10;  // `bought`: how many the player has bought today
    uint8_t result;            // 0: bought; others: refused
};

struct MSG_RESP_ITEMLOTTERYTIME {
    Head<MSG_RESP_ITEMLOTTERYTIME, 2511> head;
    int32_t seconds;  // until the next free draw
};

#pragma pack(push, 1)
struct MSG_RESP_SPECIALITEMINFO {
    Head<MSG_RESP_SPECIALITEMINFO, 2517> head;
    int16_t count;
    uint8_t spare[10];
    int64_t seconds;  // until the list changes
    uint16_t spare24;
    uint16_t items[499];
};
static_assert(sizeof(MSG_RESP_SPECIALITEMINFO) == MaxMessage);
#pragma pack(pop)

struct MSG_RESP_SPECIALITEMLOTTERY {
    Head<MSG_RESP_SPECIALITEMLOTTERY, 2515> head;
    ItemInfo item;
};

struct MSG_RESP_USEITEMINFO {
    enum Result : uint8_t { OneUsed = 0, Sold = 1, SeveralUsed = 3 };
    Head<MSG_RESP_USEITEMINFO, 2520> head;
    ItemInfo item;
    uint8_t result;
};

struct MSG_RESP_ITEMLOTTERY {
    Head<MSG_RESP_ITEMLOTTERY, 2509> head;
    uint32_t draws;  // an `E_ItemDraw`
    int16_t count;
    ItemInfo items[10];
};
