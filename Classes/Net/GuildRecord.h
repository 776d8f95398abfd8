// A guild with the values that its members see. Each owner of a town has this record, for the flag over his
// guild house.
#pragma once

#include "Classes/Net/Message.h"

enum : int32_t { NoGuild = -1, GuildNotKnownYet = -2 };

#pragma pack(push, 1)
struct MSG_RESP_CONSORTIAMYSELF {
    Head<MSG_RESP_CONSORTIAMYSELF, 2207> head;
    int32_t guildId;
    int64_t userId;       // the player
    int64_t leaderId;     // without a guild: seconds until the player may join one
    int64_t battlePower;  // battle power of all members together
    char name[32];
    char notice[256];
    char leaderName[32];
    int32_t rankingPlace;  // among all guilds by wealth, from 1
    int32_t wealth;        // what the guild can spend
    int32_t neededPower;   // battle power that applicants need
    uint16_t members;
    uint16_t maxMembers;
    uint8_t banner;
    uint8_t level;  // counts from 0
    uint8_t job;    // the player's office: a `GuildJob`
    uint8_t buffCount;
    uint8_t buffs[40];  // ids of the buffs that the guild has researched
    uint8_t voting;     // 1: a leader is being elected
    uint8_t unused413;
    uint8_t bossOpen;  // 1: a boss is here, and can be fought
    uint8_t unused415[5];
    int32_t rank;          // among all guilds by battle power, from 1
    int32_t contribution;  // of the player; decides on his title
    uint8_t unused428[4];
    uint32_t flameTime;  // seconds until the player may take part in the flames
    uint8_t unused436[8];
    int32_t renameItems;  // name plates that the guild has for another name
    // The guild's results, as in `GuildSeason`.
    int32_t boss;         // id of the last boss that came; 0: none yet
    int32_t battleScore;  // points
    int32_t territoryScore;
    uint8_t territoryRank;  // 0: no points
    uint8_t battleRank;     // 0: no points
    uint16_t flameRank;
    uint16_t defendLevel;        // the next level of the guild's defence
    uint16_t defendReward;       // the level whose daily reward the player can take; 0: none
    uint16_t defendFights;       // fights of the defence today
    uint16_t defendRecordLevel;  // the highest level that was won, or the one that is being fought now
    int32_t defendRecordTime;    // when that level was won, or when its fight will end: seconds since 1970
    int32_t defendRecordVideo;   // the video of that fight on the server; 0: none
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_CONSORTIAMYSELF) == 480);
