// Messages about the hearts that friends send each other, and the dial with prizes that hearts pay for. Each
// heart that the player collects gives him points for turns of the dial.
#pragma once

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/Message.h"

// --- The dial

struct DialReward {
    // A new kind needs a case in `goods`; if it takes up space in the bag,
    // `FriendLove::MyRequestFriendLoveTurnDial` has to check for that space, too.
    enum Kind : uint16_t { HeroSoul = 1, Item = 2 };
    uint16_t kind, id, amount;
    bool operator==(const DialReward&) const = default;

    // The prize as the screen shows it and the sample servers grant it. An unknown kind is shown as an item.
    Goods goods() const {
        switch (Kind(kind)) {
            case HeroSoul: return {RewardHeroSoul, id, amount};
            case Item: break;
        }
        return {RewardItem, id, amount};
    }
};

struct MSG_REQUEST_DIAL {  // 1234: requests the prizes on the dial; 1238: turns it
    Head<MSG_REQUEST_DIAL, 1234, 1238> head;
    uint32_t sequence;
    uint8_t rerolls, spare[3];  // `rerolls` 1: buys other prizes
};
static_assert(sizeof(MSG_REQUEST_DIAL) == 12);

struct MSG_RESP_FRDLOVE_DIAL_INFO {
    Head<MSG_RESP_FRDLOVE_DIAL_INFO, 1235> head;
    uint16_t rerolls;   // how often the player has bought other prizes today
    uint8_t points;     // to spend on turns
    uint8_t collected;  // hearts that he has collected today
    uint8_t turns;      // how often the dial was turned so far
    uint8_t rewardCount;
    DialReward rewards[10];
};
static_assert(sizeof(MSG_RESP_FRDLOVE_DIAL_INFO) == 70);

struct MSG_RESP_FRIEND_LOVE_TURN_DIAL {
    Head<MSG_RESP_FRIEND_LOVE_TURN_DIAL, 1239> head;
    uint8_t result, spare5;  // `result` 0: the dial was turned
    DialReward won;
    uint8_t slot;           // index of `won` in the last `rewards`
    uint8_t points, turns;  // as in `MSG_RESP_FRDLOVE_DIAL_INFO`
    uint8_t spare15;
};
static_assert(sizeof(MSG_RESP_FRIEND_LOVE_TURN_DIAL) == 16);

// --- Hearts

enum class FriendLoveOperate : uint8_t { Send = 0, Collect = 1, SendToAll = 2 };

struct MSG_RESP_FRIEND_LOVE_OPERATE {
    enum Code : uint8_t { DoneForAll = 0, DoneForSome = 1 };  // of the friends in the request
    Head<MSG_RESP_FRIEND_LOVE_OPERATE, 1237> head;
    uint8_t result;  // 0: done, for the friends in `users`
    FriendLoveOperate operation;
    uint8_t points, collected;  // as in `MSG_RESP_FRDLOVE_DIAL_INFO`
    uint8_t spare8[8];
    int64_t users[30];    // the friends for whom the operation succeeded
    uint8_t count, code;  // `code`: a `Code`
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
