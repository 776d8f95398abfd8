// Messages about the slot machine with three reels, and about its coins.
#pragma once

#include <cstddef>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

#pragma pack(push, 1)
// The machine, its prizes, and the player's coins and pulls.
struct MSG_RESP_SLOTMACHINE_INFO {
    Head<MSG_RESP_SLOTMACHINE_INFO, 3851> head;
    uint32_t seconds;  // until the machine closes
    int64_t user;
    uint8_t isOpen, spare17, symbolCount;
    struct Symbol {
        uint8_t symbol, picture;  // `picture`: the number of its picture
    } symbols[6];
    uint8_t prizeCount;
    struct Prize {
        ItemInfo item;
        uint8_t symbols[3], spare;  // the symbols that win this prize, one on each reel
    } prizes[10];
    ItemInfo others[6];               // a pull that wins no prize brings one of these
    ItemInfo box[26];                 // what a box may contain; there is one after each `pullsPerBox` pulls
    uint16_t pullsPerBox, coinPrice;  // `coinPrice`: in sparks
    uint8_t spare244, boxCount;       // `boxCount`: of `box`
    uint16_t coins;
    uint8_t spare248[4];
    uint32_t pulls;     // how often the player has pulled
    uint16_t readyBox;  // number of the box that the player can open, from 1; 0: none
    uint8_t freePulls, otherCount, theme, spare261[3];  // `theme`: number of a picture; 0: none
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_SLOTMACHINE_INFO) == 264 && offsetof(MSG_RESP_SLOTMACHINE_INFO, coins) == 246);

// `coins`, `pulls`, `readyBox` and `freePulls` of the following answers replace those above.
struct MSG_RESP_SLOTMACHINE_BUYCOINS {
    enum Result : uint8_t { Bought = 0, Closed = 1 };
    Head<MSG_RESP_SLOTMACHINE_BUYCOINS, 3853> head;
    uint8_t spare4[12];
    uint16_t coins;
    uint8_t spare18, result;
};

struct MSG_RESP_SLOTMACHINE_PULL {
    enum Result : uint8_t { Pulled = 0, Closed = 1, MailFull = 4 };
    Head<MSG_RESP_SLOTMACHINE_PULL, 3855> head;
    uint32_t pulls;
    uint8_t spare8[8];
    uint16_t item, spare18, readyBox;  // `item`: what the player has won
    uint8_t result, spare23;
    uint16_t coins;
    uint8_t symbols[3], spare29[128], freePulls;
};
static_assert(offsetof(MSG_RESP_SLOTMACHINE_PULL, freePulls) == 157);

// The answer to opening a box.
struct MSG_RESP_SLOTMACHINE_REWARD {
    enum Result : uint8_t { Opened = 0, Closed = 1 };
    Head<MSG_RESP_SLOTMACHINE_REWARD, 3857> head;
    uint16_t readyBox;
    uint8_t result, spare7[9];
    ItemInfo reward;
};

struct MSG_REQUEST_SLOTMACHINE_BUYCOINS {
    Head<MSG_REQUEST_SLOTMACHINE_BUYCOINS, 3852> head;
    uint32_t sequence;
    uint8_t spare8[8];
    uint16_t count;
    uint16_t one;  // always 1
    uint8_t spare20[4];
};
struct MSG_REQUEST_SLOTMACHINE_PULL {
    Head<MSG_REQUEST_SLOTMACHINE_PULL, 3854> head;
    uint32_t sequence;
    uint8_t spare8[8];
    uint16_t paid;  // 0: uses a free pull
    uint8_t spare18[6];
};
struct MSG_REQUEST_SLOTMACHINE_REWARD {
    Head<MSG_REQUEST_SLOTMACHINE_REWARD, 3856> head;
    uint32_t sequence;
    uint8_t spare8[10];
    uint16_t box;  // the box that is opened
    uint8_t spare20[4];
};
static_assert(sizeof(MSG_REQUEST_SLOTMACHINE_BUYCOINS) == 24 && sizeof(MSG_REQUEST_SLOTMACHINE_PULL) == 24 &&
              sizeof(MSG_REQUEST_SLOTMACHINE_REWARD) == 24);

inline void RequestSlotMachineInfo() {
    struct MSG_REQUEST_SLOTMACHINE_INFO {
        Head<MSG_REQUEST_SLOTMACHINE_INFO, 3850> head;
        uint32_t sequence;
        uint8_t spare8[8];
    };
    send(request<MSG_REQUEST_SLOTMACHINE_INFO>());
}
inline void RequestSlotMachineBuyCoins(uint16_t count) {
    auto m = request<MSG_REQUEST_SLOTMACHINE_BUYCOINS>();
    m.count = count;
    m.one = 1;
    sendOnce(m);
}
// `paid`: with a coin, else with a free pull. The next pull waits for the answer.
inline void RequestSlotMachinePull(bool paid) {
    auto m = request<MSG_REQUEST_SLOTMACHINE_PULL>();
    m.paid = paid;
    sendOnce(m, {.alone = true});
}
inline void RequestSlotMachineReward(uint16_t box) {  // `box`: `readyBox`
    auto m = request<MSG_REQUEST_SLOTMACHINE_REWARD>();
    m.box = box;
    sendOnce(m);
}
