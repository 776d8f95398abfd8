// Messages about packs that are offered for a limited time.
#pragma once

#include "Classes/Net/Message.h"

// One of the options that a pack has. Each can be bought once.
struct TriggerGiftSubInfo {
    struct Reward {
        uint16_t amount, id;
        uint8_t type, spare;  // `type`: an `E_RewardType`
    };
    enum Mode : uint8_t { ForMoney = 1, ForSparks = 2 };
    uint32_t product;      // for money: the store's product id
    float price;           // for money, in `currency`
    uint16_t credits;      // for sparks: the price
    uint8_t index;         // from 1
    uint8_t currency;      // an `E_Currency`
    uint8_t bought, mode;  // `mode`: a `Mode`
    uint8_t rewardCount, spare;
    Reward rewards[4];

    bool isForMoney() const { return currency && mode == ForMoney; }
};
static_assert(sizeof(TriggerGiftSubInfo) == 40);

// A pack.
struct TriggerGiftInfo {
    uint32_t seconds;  // until the offer ends
    uint16_t id;
    uint8_t popsUp, optionCount;  // `popsUp` 1: the offer opens by itself
    char title[128], text[256];
    TriggerGiftSubInfo options[6];
};
static_assert(sizeof(TriggerGiftInfo) == 632);

// The list of packs comes in several messages, each with one pack or none.
struct MSG_RESP_TRIGGERGIFT_INFO {
    Head<MSG_RESP_TRIGGERGIFT_INFO, 1951> head;
    uint8_t active;   // 1: the town shows a button for packs
    uint8_t banner;   // number of a picture
    uint8_t last;     // 1: the list is complete
    uint8_t hasGift;  // 0: `gift` is empty
    TriggerGiftInfo gift;
};
static_assert(offsetof(MSG_RESP_TRIGGERGIFT_INFO, gift) == 8);

// A new pack, or one that has changed.
struct MSG_RESP_TRIGGERGIFT_UPDATE {
    Head<MSG_RESP_TRIGGERGIFT_UPDATE, 1955> head;
    uint8_t banner, spare[3];
    TriggerGiftInfo gift;
};

struct MSG_REQUEST_TRIGGERGIFT_BUY {
    Head<MSG_REQUEST_TRIGGERGIFT_BUY, 1952> head;
    uint32_t sequence;
    uint16_t gift;          // the pack's id
    uint8_t option, spare;  // `option`: its `index`
};
static_assert(sizeof(MSG_REQUEST_TRIGGERGIFT_BUY) == 12);

struct MSG_RESP_TRIGGERGIFT_BUY {
    enum Result : uint8_t { Sold = 0, NotForSale = 1, Bought = 2, TooPoor = 3, MailFull = 4 };
    Head<MSG_RESP_TRIGGERGIFT_BUY, 1953> head;
    uint16_t gift;
    uint8_t option, result;
};

// Reports that the player lacks something for a hero, so that the server may offer a pack for it.
struct MSG_REQUEST_TRIGGERGIFT_LACK {
    enum Kind : uint8_t { Promotion = 0, Inscription = 1 };
    // The ids from which the packs for these kinds begin. Lower ones are for everybody.
    enum FirstPack : uint16_t { FirstForPromotions = 50, FirstForInscriptions = 150 };
    Head<MSG_REQUEST_TRIGGERGIFT_LACK, 1956> head;
    uint32_t sequence;
    uint32_t hero;           // object id
    uint8_t kind, spare[3];  // `kind`: a `Kind`
};
static_assert(sizeof(MSG_REQUEST_TRIGGERGIFT_LACK) == 16);

inline void RequestTriggerGiftInfo() { send(request(1950)); }
// Defined in Classes/Logic/Gifts/LimitedPacks.cpp. `option`: one that costs sparks; the store sells the
// others.
void RequestTriggerGiftBuy(uint16_t gift, uint8_t option);
void RequestTriggerGiftLack(uint32_t hero, uint8_t kind);
