// Messages about heroes who invade the town: three normal and three hard ones. The record of the army with
// which a hero attacks is in DefenceMessages.h.
#pragma once

#include "Classes/Net/Message.h"
#include "Classes/Net/RoleInfo.h"

struct MSG_REQUEST_HERO_INVADE_START {
    Head<MSG_REQUEST_HERO_INVADE_START, 1842> head;
    uint32_t sequence;
    uint16_t level, hero;
};
static_assert(sizeof(MSG_REQUEST_HERO_INVADE_START) == 12);

struct MSG_REQUEST_HERO_INVADE_RANK {
    Head<MSG_REQUEST_HERO_INVADE_RANK, 1844> head;
    uint32_t sequence;
    int64_t userId;
    uint16_t level, hero;
    uint32_t spare;
};
static_assert(sizeof(MSG_REQUEST_HERO_INVADE_RANK) == 24);

struct MSG_REQUEST_HERO_INVADE_REFRESH {
    Head<MSG_REQUEST_HERO_INVADE_REFRESH, 1861> head;
    uint32_t sequence;
    uint8_t paid;  // 1: for sparks; 0: uses up a free refresh
    uint8_t hard;  // 1: replaces the three hard invaders; 0: the normal ones
    uint16_t spare;
};
static_assert(sizeof(MSG_REQUEST_HERO_INVADE_REFRESH) == 12);

struct MSG_RESP_HERO_INVADE_INFO {
    Head<MSG_RESP_HERO_INVADE_INFO, 1841> head;
    uint16_t attempts, spare;  // `attempts`: how many are left
    uint32_t seconds;          // until the next attempt
    uint16_t cleared;          // the highest level that was won
    uint16_t refreshes;        // how often the invaders can still be replaced for free
    uint32_t refreshSeconds;   // until the player gets free refreshes again
    HeroInvadeData offers[2];  // normal, hard
};
static_assert(sizeof(MSG_RESP_HERO_INVADE_INFO) == 40);

struct MSG_RESP_HERO_INVADE_START {
    Head<MSG_RESP_HERO_INVADE_START, 1843> head;
    uint8_t refused, spare;
    uint16_t level, hero;
};

struct MSG_RESP_HERO_INVADE_RESULT {
    Head<MSG_RESP_HERO_INVADE_RESULT, 1848> head;
    uint8_t won;  // 0 or 1
};

struct MSG_RESP_HERO_INVADE_REWARD {
    Head<MSG_RESP_HERO_INVADE_REWARD, 1850> head;
    uint8_t refused;
    uint8_t kind;  // an `E_NightReward`, which explains `amount`
    uint16_t spare;
    int32_t amount;
    uint16_t kind2, id2, amount2;  // a second reward; only `NightHeroSoul` is shown, with `id2` for the hero
    uint16_t spare2;
};
static_assert(sizeof(MSG_RESP_HERO_INVADE_REWARD) == 20);

struct MSG_RESP_HERO_INVADE_RANK {
    Head<MSG_RESP_HERO_INVADE_RANK, 1845> head;
    uint8_t refused;
    uint8_t spare[13];
    uint16_t hero;
    uint16_t count;
    uint16_t spare2;
    struct {
        int64_t userId;
        char name[32];
        uint32_t milliseconds;
        uint32_t spare;
    } entries[20];
};
static_assert(sizeof(MSG_RESP_HERO_INVADE_RANK) == 984 && offsetof(MSG_RESP_HERO_INVADE_RANK, hero) == 18);

struct MSG_RESP_HERO_INVADE_REFRESH {
    // All other values are refusals, too. For those above `LastWithText`, the game shows no text.
    enum Result : uint8_t { Done = 0, Refused = 1, LastWithText = 3 };
    Head<MSG_RESP_HERO_INVADE_REFRESH, 1862> head;
    uint8_t result;
};

// --- Requests

inline void RequestHeroBattleInfo() { send(request(1840)); }
bool RequestStartHeroBattle(uint16_t level, uint16_t hero);  // false: an equal request still waits
void RequestHeroBattleHero();  // requests the army of the battle that was started
inline void RequestHeroBattleReward() { sendOnce(request(1849)); }
// The parameters have another order than those of RequestStartHeroBattle.
void RequestHeroBattleRank(uint16_t hero, uint16_t level);
void RequestHeroInvadeRefresh(bool paid, bool hard);  // see MSG_REQUEST_HERO_INVADE_REFRESH
