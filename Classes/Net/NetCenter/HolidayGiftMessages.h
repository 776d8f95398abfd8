// Messages about holiday presents, each of which can be collected for a limited time.
#pragma once

#include "Classes/Net/Message.h"

#pragma pack(push, 1)
struct HolidayReward {
    int32_t amount;
    uint16_t id;
    uint8_t kind, spare;  // `kind`: an `E_RewardType`
};

// A present. The server sends a batch of them, each in a message of its own.
struct MSG_RESP_HOLIDAYGIFT_INFO {
    Head<MSG_RESP_HOLIDAYGIFT_INFO, 6106> head;
    uint32_t seconds;     // until it can no longer be collected; 0: it has expired, or was taken
    uint8_t gift;         // its id
    uint8_t icon, theme;  // numbers of pictures, in the town and in the window
    uint8_t count;        // of `rewards`
    char title[128], text[512];
    HolidayReward rewards[6];
    uint8_t spare700, isLast;  // `isLast` 1: the batch is complete
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_HOLIDAYGIFT_INFO) == 702);

struct MSG_RESP_HOLIDAYGIFT_GET {
    enum Result : uint8_t { Taken = 0, Gone = 1, MailFull = 2 };
    Head<MSG_RESP_HOLIDAYGIFT_GET, 6108> head;
    uint8_t spare4[4], result, gift;
};

struct MSG_REQUEST_HOLIDAYGIFT_GET {
    Head<MSG_REQUEST_HOLIDAYGIFT_GET, 6107> head;
    uint32_t sequence;
    uint8_t gift, spare9[3];
};
static_assert(sizeof(MSG_REQUEST_HOLIDAYGIFT_GET) == 12);
// Returns false if nothing was sent, since an equal request hasn't been answered yet.
inline bool RequestHolidayGiftGet(uint8_t gift) {
    auto m = request<MSG_REQUEST_HOLIDAYGIFT_GET>();
    m.gift = gift;
    return sendOnce(m);
}
