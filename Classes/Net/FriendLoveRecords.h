// Messages about the hearts that friends send each other, and the dial with rewards that hearts pay for.
#pragma once

#include "Classes/Net/Message.h"

enum class FriendLoveOperate : uint8_t { Send = 0, Collect = 1, SendToAll = 2 };

struct DialReward {
    enum Kind : uint16_t { HeroSoul = 1, Item = 2 };
    uint16_t kind, id, amount;
    bool operator==(const DialReward&) const = default;
};

struct MSG_RESP_FRDLOVE_DIAL_INFO {
    Head<MSG_RESP_FRDLOVE_DIAL_INFO, 1235> head;
    uint16_t rerolls;  // used today
    // `points`: hearts to spend; `collected`: hearts collected today; `turns`: turns of the dial.
    uint8_t points, collected, turns, rewardCount;
    DialReward rewards[10];
};
static_assert(sizeof(MSG_RESP_FRDLOVE_DIAL_INFO) == 70);

struct MSG_RESP_FRIEND_LOVE_TURN_DIAL {
    Head<MSG_RESP_FRIEND_LOVE_TURN_DIAL, 1239> head;
    uint8_t result, spare5;
    DialReward won;
    uint8_t slot, points, turns, spare15;  // `slot`: index in the last list of rewards
};
static_assert(sizeof(MSG_RESP_FRIEND_LOVE_TURN_DIAL) == 16);

struct MSG_RESP_FRIEND_LOVE_OPERATE {
    enum Code : uint8_t { DoneForAll = 0, DoneForSome = 1 };  // of the friends in the request
    Head<MSG_RESP_FRIEND_LOVE_OPERATE, 1237> head;
    uint8_t result;
    FriendLoveOperate operation;
    uint8_t points, collected;
    uint8_t spare8[8];
    int64_t users[30];    // the friends for whom the operation succeeded
    uint8_t count, code;  // `code` 1: some friends in the request got no heart
};
static_assert(offsetof(MSG_RESP_FRIEND_LOVE_OPERATE, code) == 257);

struct MSG_REQUEST_FRIENDLOVE {
    Head<MSG_REQUEST_FRIENDLOVE, 1236> head;
    uint32_t sequence;
    int64_t target;  // for `Collect` the friend; otherwise the friends are in `users`
    int64_t users[30];
    uint8_t count;
    FriendLoveOperate operation;
    uint8_t spare[6];
};
static_assert(sizeof(MSG_REQUEST_FRIENDLOVE) == 264 && offsetof(MSG_REQUEST_FRIENDLOVE, count) == 256);
