// Messages of the partner's edition: friends from the partner's network, their ranking, and what they send
// each other.
#pragma once

#include <cstddef>
#include <string>

#include "Classes/Net/Message.h"

struct MSG_RESP_FRIENDRANK {
    Head<MSG_RESP_FRIENDRANK, 1027> head;
    uint8_t page, pages, count, spare7[9];  // `page` counts from 0; `count`: of friends on this page
    struct T_SocialFriend {
        int64_t userId;
        char identity[40];  // the game doesn't use it
        char name[32];
        int32_t battlePower;
        uint16_t value;  // only the server knows its meaning: `MSG_REQUEST_RACINGNUM` returns it
        uint8_t vip, spare;
    } friends[10];
    uint8_t spare896[4];
    int32_t ownRank;  // the player's own place, from 1
    uint8_t spare904[80];
    enum Platform : uint8_t { FirstAndroid = 1, LastAndroid = 2, FirstIos = 3, LastIos = 4 };
    uint8_t platforms[10];  // the phone of each friend; 0: unknown
};
static_assert(offsetof(MSG_RESP_FRIENDRANK, ownRank) == 900 &&
              offsetof(MSG_RESP_FRIENDRANK, platforms) == 984);

struct MSG_RESP_VELMORAFRIENDINFO {
    Head<MSG_RESP_VELMORAFRIENDINFO, 1216> head;
    uint8_t result, spare5;  // 0: found
    uint16_t value;          // as `T_SocialFriend::value`
    uint8_t spare8[8];
    int64_t userId;
    uint8_t spare24[40];
    char name[32];
    char picture[384];  // address of the friend's picture, to which its size is added
};
static_assert(sizeof(MSG_RESP_VELMORAFRIENDINFO) == 480 &&
              offsetof(MSG_RESP_VELMORAFRIENDINFO, picture) == 96);

struct MSG_RESP_BROADCASTRACINGTIME {  // a friend offers races
    Head<MSG_RESP_BROADCASTRACINGTIME, 1722> head;
    uint8_t spare4[12];
    int64_t friendId;
    uint8_t count;  // of races
};
static_assert(offsetof(MSG_RESP_BROADCASTRACINGTIME, count) == 24);

struct MSG_REQUEST_BETWEEN {  // 1212: praises a friend; 1766: requests his racing line-up
    MsgHead head;
    uint32_t sequence;
    int64_t userId, friendId;
};
static_assert(sizeof(MSG_REQUEST_BETWEEN) == 24);

struct MSG_REQUEST_RACINGNUM {  // 1718: asks a friend for races; 1720: accepts those that he offers
    MsgHead head;
    uint32_t sequence;
    int64_t userId, friendId;
    uint32_t value, spare28;  // the friend's `value`, from the ranking or from the message about him
};
static_assert(sizeof(MSG_REQUEST_RACINGNUM) == 32);

struct MSG_REQUEST_NOTIFYFRIEND {
    enum Flag : uint8_t { Likes = 1, AsksForRaces = 2, HasRaces = 3 };
    Head<MSG_REQUEST_NOTIFYFRIEND, 1723> head;
    uint32_t sequence;
    int64_t userId;
    char title[64];
    char text[256];
    uint8_t flag, spare[7];
};
static_assert(sizeof(MSG_REQUEST_NOTIFYFRIEND) == 344 && offsetof(MSG_REQUEST_NOTIFYFRIEND, flag) == 336);

struct MSG_REQUEST_FRIENDRANK {
    Head<MSG_REQUEST_FRIENDRANK, 1026> head;
    uint32_t sequence;
    uint8_t page, spare[7];
};
static_assert(sizeof(MSG_REQUEST_FRIENDRANK) == 16);

void RequestVelmoraFriendRank(uint8_t page);
void RequestVelmoraFriendInfo(int64_t userId);
void RequestAddFriendPraise(int64_t userId);
// Requests the friend's line-up, against which the player then races.
void RequestFriendRacingInfo(int64_t friendId);
// Ask a friend for races, and accept races that he offers. `value`: the friend's, from one of his records.
void RequestBlagRacingNum(int64_t friendId, uint16_t value);
void RequestAcceptRacingNum(int64_t friendId, uint16_t value);
// Notifies a friend in the partner's app, with a message of this title and text.
void RequestNotifyFriendRacingTime(int64_t userId, const std::string& title, const std::string& text,
                                   MSG_REQUEST_NOTIFYFRIEND::Flag flag);
void RequestRefuseGiftFlag(bool refuse);  // reports whether the player refuses gifts from these friends
