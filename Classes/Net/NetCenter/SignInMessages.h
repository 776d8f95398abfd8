// Messages about the rewards for signing in on seven days.
#pragma once

#include <cstddef>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

constexpr int SignInDays = 7;

#pragma pack(push, 1)
// A reward.
struct SignItemInfo {
    uint16_t count;
    ItemInfo items[5];
};

// A cycle of seven days. Requested by 1650, and sent when a new day begins.
struct MSG_RESP_SIGN_INFO {
    Head<MSG_RESP_SIGN_INFO, 1651> head;
    uint8_t spare[8];
    uint32_t seconds;  // until a new day begins
    int64_t cycle;     // isn't 0, since 0 in the game's copy means that no such message has arrived yet
    // `today` counts from 0. After `neededDays` signed days there is an extra reward. `paidDays` determines
    // the price of the next missed day.
    uint8_t today, signedDays, neededDays, extraTaken, paidDays;
    uint8_t isSigned[SignInDays];
    SignItemInfo rewards[SignInDays];
    SignItemInfo extra;
};

// The player has signed a day or taken the extra reward.
struct MSG_RESP_SIGN_INFO_UPDATE {
    Head<MSG_RESP_SIGN_INFO_UPDATE, 1652> head;
    uint8_t today, signedDays, extraTaken, paidDays, isSigned[SignInDays];
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_SIGN_INFO) == 212);
static_assert(offsetof(MSG_RESP_SIGN_INFO, today) == 24 && offsetof(MSG_RESP_SIGN_INFO, rewards) == 36);

// 1653: signs in for a day. 1655: takes the extra reward, without `day` and `paid`.
struct MSG_REQUEST_SIGN {
    MsgHead head;
    uint32_t sequence;
    int64_t userId;
    uint32_t zero;
    uint8_t day, paid, spare[2];  // `paid` 1: for sparks, a day that was missed
};
static_assert(sizeof(MSG_REQUEST_SIGN) == 24);

struct MSG_RESP_SIGN_UP {
    enum Result : uint8_t { Done = 0 };  // all other values are refusals
    Head<MSG_RESP_SIGN_UP, 1654> head;
    uint8_t result, spare, late;  // `late` 1: a day that had passed was signed
};

struct MSG_RESP_SIGN_REWARD {
    enum Result : uint8_t { Done = 0 };  // all other values are refusals
    Head<MSG_RESP_SIGN_REWARD, 1656> head;
    uint8_t result;
};

struct MSG_REQUEST_SIGN_INFO {
    Head<MSG_REQUEST_SIGN_INFO, 1650> head;
    uint32_t sequence;
    int64_t userId;
};
