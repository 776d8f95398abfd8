// A guild with all values that its members see. Each owner of a town has this record, for the flag over his
// guild house.
#pragma once

#include "Classes/Net/Message.h"

enum : int32_t { NoGuild = -1, GuildNotKnownYet = -2 };

#pragma pack(push, 1)
struct MSG_RESP_CONSORTIAMYSELF {
    Head<MSG_RESP_CONSORTIAMYSELF, 2207> head;
    int32_t guildId;
    int64_t userId;
    int64_t leaderId;  // without a guild: seconds until the player may join one
    int64_t battlePower;
    char name[32];
    char notice[256];
    char leaderName[32];
    int32_t rankingPlace;
    int32_t wealth;
    int32_t neededPower;
    uint16_t members;
    uint16_t maxMembers;
    uint8_t banner;
    uint8_t level;  // counts from 0
    uint8_t job;    // 1 leader, 2 vice leader
    uint8_t buffCount;
    uint8_t buffs[40];
    uint8_t voting;
    uint8_t spare413;
    uint8_t bossOpen;
    uint8_t spare415[5];
    int32_t rank;
    int32_t contribution;
    uint8_t spare428[4];
    uint32_t flameTime;
    uint8_t spare436[8];
    int32_t renameItems;
    int32_t boss;
    int32_t battleScore;
    int32_t territoryScore;
    uint8_t territoryRank;
    uint8_t battleRank;
    uint16_t flameRank;
    uint16_t defendLevel;
    uint16_t defendReward;
    uint16_t defendFights;
    uint16_t defendRecordLevel;
    int32_t defendRecordTime;
    int32_t defendRecordVideo;
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_CONSORTIAMYSELF) == 480);
