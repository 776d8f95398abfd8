// Messages of the defence mode, in which monsters attack the player's town in several nights, and the heroes
// of an invasion. `battle` is the number of a night. GameInstanceManager reads the attackers.
#pragma once

#include <vector>

#include "Classes/Net/Message.h"

struct MSG_REQUEST_INSTANCE {  // 1852: starts a series of nights; 1830: requests the attackers of a night
    Head<MSG_REQUEST_INSTANCE, 1830, 1852> head;
    uint32_t sequence;
    uint16_t battle;
    uint8_t spare;
    uint8_t continued;  // only in message 1830; 1: not the first night of the series
};
static_assert(sizeof(MSG_REQUEST_INSTANCE) == 12);

struct MSG_REQUEST_INSTANCE_RANK {
    Head<MSG_REQUEST_INSTANCE_RANK, 1838> head;
    uint32_t sequence;
    int64_t userId;
    uint32_t sequenceAgain;  // the same as `sequence`
    uint16_t battle;         // 0 if the type is `Best`
    uint8_t spare;
    uint8_t type;  // `Best` or `Fastest` of `MSG_RESP_INSTANCE_RANK`
};
static_assert(sizeof(MSG_REQUEST_INSTANCE_RANK) == 24);

struct MSG_REQUEST_INSTANCE_CLEAN {  // sweeps a level
    Head<MSG_REQUEST_INSTANCE_CLEAN, 1856> head;
    uint32_t sequence;
    uint16_t battle;  // the first night of the level
    uint8_t count;
    uint8_t heroes[13];  // ids of the heroes who get the experience
};
static_assert(sizeof(MSG_REQUEST_INSTANCE_CLEAN) == 24);

struct MSG_RESP_INSTANCE_INFO {
    Head<MSG_RESP_INSTANCE_INFO, 1831> head;
    uint32_t seconds;   // until the player gets another attempt
    uint16_t attempts;  // how many the player has left
    uint16_t cleared;   // the highest night that was won
    uint8_t refused;
    uint8_t spare[3];
};
static_assert(sizeof(MSG_RESP_INSTANCE_INFO) == 16);

struct MSG_RESP_INSTANCE_STATUS {  // a night is over
    Head<MSG_RESP_INSTANCE_STATUS, 1834> head;
    uint8_t spare[3];
    uint8_t won;
    uint8_t box;  // 1: a reward box can be opened
};

struct MSG_RESP_INSTANCE_REWARD {  // what was in a box: one or two rewards
    Head<MSG_RESP_INSTANCE_REWARD, 1836> head;
    uint16_t spare;
    uint16_t kind;            // an `E_NightReward`
    int32_t amount, amount2;  // `amount2` 0: there is no second reward
    uint16_t kind2;
    uint16_t spare2;
};
static_assert(sizeof(MSG_RESP_INSTANCE_REWARD) == 20);

struct MSG_RESP_INSTANCE_CLEAN {
    Head<MSG_RESP_INSTANCE_CLEAN, 1855> head;
    uint8_t refused, spare;
    uint16_t battle;
    struct {
        uint16_t kind, spare;  // `kind`: an `E_NightReward`
        int32_t amount;
    } rewards[10];
};
static_assert(sizeof(MSG_RESP_INSTANCE_CLEAN) == 88);

struct MSG_RESP_INSTANCE_RANK {
    enum : uint8_t { Best = 1, Fastest = 2 };  // ranked by the highest night, or by the time for one night
    static constexpr int EntriesAPage = 20;

    Head<MSG_RESP_INSTANCE_RANK, 1839> head;
    uint8_t spare[12];
    uint16_t battle;  // for `Fastest`: the night that is ranked
    uint8_t type;
    uint8_t count;
    uint8_t page;
    uint8_t spare2[3];
    struct Entry {
        char name[32];
        int64_t userId;
        int32_t value;          // for `Best` the highest night, for `Fastest` milliseconds
        uint32_t milliseconds;  // for `Best` the time for that night
    } entries[EntriesAPage];
};
static_assert(sizeof(MSG_RESP_INSTANCE_RANK) == 984 && offsetof(MSG_RESP_INSTANCE_RANK, entries) == 24);

struct MSG_RESP_INSTANCE_START {
    Head<MSG_RESP_INSTANCE_START, 1853> head;
    uint8_t refused;
};

struct MSG_RESP_INSTANCE_HERO {  // the heroes of one wave
    Head<MSG_RESP_INSTANCE_HERO, 1833> head;
    uint8_t reserved, wave, continues, count;  // `continues` 0: the first part of the list
    struct {
        uint16_t kind, talent;
        uint8_t skillLevel, level, id, reserved;
    } entries[127];
};
static_assert(sizeof(MSG_RESP_INSTANCE_HERO) == MaxMessage);

struct MSG_RESP_INSTANCE_SOLDIER {
    Head<MSG_RESP_INSTANCE_SOLDIER, 1832> head;
    uint8_t reserved, wave, more, count;  // `more` 0: the last part of the list
    struct {
        uint8_t kind, level;
        uint16_t count;
    } entries[254];
};
static_assert(sizeof(MSG_RESP_INSTANCE_SOLDIER) == MaxMessage);

struct MSG_RESP_INSTANCE_PET {  // the pets of the attacking heroes
    Head<MSG_RESP_INSTANCE_PET, 1858> head;
    uint8_t reserved, count;
    struct {
        uint8_t skillLevel, reserved;
        uint16_t kind;
        uint8_t level, reserved2;
        uint16_t owner, reserved3[2];  // `owner`: id of the pet's hero in `MSG_RESP_INSTANCE_HERO`
    } entries[84];
};

struct MSG_RESP_HERO_INVADE_HERO {  // the heroes of an invasion
    Head<MSG_RESP_HERO_INVADE_HERO, 1847> head;
    uint8_t refused, reserved;
    uint16_t count;
    struct {
        uint8_t id, group;  // heroes of one group enter from the same edge
        uint16_t kind;
        uint8_t level, reserved, skillLevel, reserved2;
        uint16_t talent;
    } entries[101];
};

// --- Requests, whose records explain the parameters

bool RequestInstanceStart(uint16_t battle);                  // false: an equal request still waits
void ResquestInstanceInfo(uint16_t battle, bool continued);  // requests the attackers
void RequestInstanceReward(uint8_t box);                     // opens one of three boxes: 0 to 2
void RequestInstanceRank(uint8_t type, uint16_t battle);
void RequestInstanceClean(uint16_t battle, const std::vector<int32_t>& heroes);
