// Messages about the guilds' flames: heroes steal fire from other guilds, and can be stopped on their way.
// Pages, and ranks of guilds, count from 0. A `result` of 0 means success.
#pragma once

#include "Classes/Net/Message.h"

#pragma pack(push, 4)
struct MSG_RESP_FLAME_INFO {
    Head<MSG_RESP_FLAME_INFO, 2401> head;
    uint8_t unused4[4];
    int64_t userId;
    uint32_t opensIn;      // seconds until the player may take part
    int32_t left;          // seconds until the period ends
    int16_t rank;          // the guild's rank; -1: none
    uint16_t value, most;  // the fire that the guild's flame has, and can have
    uint8_t rewardWaits;   // 1: a reward waits; `rewardValue` and `rewardRow` are about it
    uint8_t unused31;
    uint16_t rewardValue;  // the fire for which the player is rewarded
    uint8_t rewardRow;     // id of a `FlameReward` (GuildTables.h)
    uint8_t unused35;
};

struct FlameRank {
    uint32_t guildId;
    uint16_t rank;
    uint16_t value, most;  // the fire that this guild's flame has, and can have
    uint16_t thieves;      // heroes who are stealing from it
};
struct MSG_RESP_FLAME_RANK {
    Head<MSG_RESP_FLAME_RANK, 2403> head;
    uint8_t unused4[14];
    uint16_t page, total;  // `total`: guilds on all pages
    uint8_t unused22[2];
    uint16_t value, most;  // the fire that the flame of the player's own guild has, and can have
    FlameRank ranks[10];
};

// One of the player's heroes who is stealing fire.
struct FlameTraveller {
    uint32_t hero;             // his id
    int32_t total, travelled;  // seconds that his journey takes, and that have passed
};
struct MSG_RESP_FLAME_GRAB_HERO {
    Head<MSG_RESP_FLAME_GRAB_HERO, 2405> head;
    uint8_t unused4[16];
    uint8_t triesUsed;  // how often the player has sent heroes to steal fire
    uint8_t unused21[3];
    uint32_t restoredIn;  // seconds until he has all tries again
    uint16_t freeCount;
    uint8_t unused30[2];
    uint32_t free[120];  // ids of the heroes who can be sent
    uint16_t travellerCount;
    uint8_t unused514[2];
    FlameTraveller travellers[30];  // the heroes who are on their way to the requested guild
};
struct MSG_RESP_FLAME_GRAB {
    enum Result : uint8_t {
        Goes = 0,  // the hero is on his way
        NoHero = 1,
        Failed = 2,
        NoFlame = 3,      // the other guild has no flame
        FlameIsFull = 4,  // the flame of the player's own guild is full
        NoTry = 5,
        HeroIsAway = 6
    };
    Head<MSG_RESP_FLAME_GRAB, 2407> head;
    uint8_t result;  // a `Result`
    uint8_t unused5[11];
    uint32_t hero;
    uint8_t unused20[4];
    uint8_t triesUsed;  // this and `restoredIn` as in `MSG_RESP_FLAME_GRAB_HERO`
    uint8_t unused25[3];
    uint32_t restoredIn;
};

// A hero of another guild who is stealing fire. Requests name him by `userId` and `number`.
struct FlameThief {
    int64_t userId;  // his owner
    int32_t number;
    uint16_t kind, level;
    char guild[32], player[32];  // names of his owner's guild, and of his owner
    uint8_t banner;              // the guild's banner
    uint8_t unused81[3];
    int32_t left;  // seconds until he has brought the fire home
    uint8_t unused88[8];
};
struct MSG_RESP_FLAME_DEFEND_LIST {
    Head<MSG_RESP_FLAME_DEFEND_LIST, 2409> head;
    uint8_t result;
    uint8_t unused5[11];
    uint16_t value;        // the fire that the flame of the player's guild has
    uint16_t page, total;  // `total`: thieves on all pages
    uint8_t unused22[2];
    FlameThief thieves[10];
};
struct MSG_RESP_FLAME_DEFEND_HERO {
    Head<MSG_RESP_FLAME_DEFEND_HERO, 2411> head;
    uint8_t unused4[12];
    uint8_t triesUsed;  // how often the player has fought thieves
    uint8_t unused17[3];
    uint32_t restoredIn;  // seconds until he has all tries again
    uint16_t freeCount;
    uint8_t unused26[2];
    uint32_t free[120];  // ids of the heroes who can fight
};

// The reward that was paid to the player.
struct MSG_RESP_FLAME_REWARD {
    Head<MSG_RESP_FLAME_REWARD, 2416> head;
    uint8_t result;
    uint8_t unused5[11];
    uint16_t honor, keepsakes, credits;
    uint8_t unused22[2];
};

// What a member of the player's guild has done for its flame.
struct FlameRecord {
    char player[32];
    int32_t battlePower;
    uint16_t points;  // how often he has stolen fire or stopped a thief
    uint8_t unused38[2];
    uint32_t time;  // the last time, in seconds since 1970; 0: never
    uint8_t unused44[12];
};
struct MSG_RESP_FLAME_RECORD {
    Head<MSG_RESP_FLAME_RECORD, 2420> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t page, total;  // `total`: members on all pages
    uint8_t unused19[13];
    FlameRecord records[10];
};

// --- Requests

// 2400 requests the state of the flame, 2415 the reward.
struct MSG_REQUEST_FLAME_PLAIN {
    Head<MSG_REQUEST_FLAME_PLAIN, 2400, 2415> head;
    uint32_t sequence;
    uint8_t unused8[8];
};
struct MSG_REQUEST_FLAME_RANK {
    Head<MSG_REQUEST_FLAME_RANK, 2402> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint8_t onlyHigh;  // 1: only guilds with high flames; 0: all
    uint8_t unused17;
    uint16_t page;
    uint8_t unused20[4];
};
// 2404 requests the heroes who can steal fire, 2410 those who can fight thieves.
struct MSG_REQUEST_FLAME_GRAB_HERO {
    Head<MSG_REQUEST_FLAME_GRAB_HERO, 2404, 2410> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint32_t guildId;  // the guild from which the heroes can steal; only in 2404
    uint8_t unused20[484];
};
struct MSG_REQUEST_FLAME_GRAB {
    Head<MSG_REQUEST_FLAME_GRAB, 2406> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint32_t hero, guildId;
    uint8_t unused24[56];
};
// 2408 requests a page of thieves, 2419 one of members who have helped.
struct MSG_REQUEST_FLAME_PAGE {
    Head<MSG_REQUEST_FLAME_PAGE, 2408, 2419> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint16_t page;
    uint8_t unused18[6];
};
// The server answers with `MSG_RESP_FLAME_DEFEND`, which is in SceneBattleBridge.h.
struct MSG_REQUEST_FLAME_DEFEND {
    Head<MSG_REQUEST_FLAME_DEFEND, 2412> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint32_t hero;  // id of the player's hero
    uint8_t unused20[4];
    int64_t userId;  // this and `number` are those of the `FlameThief`
    int32_t number;
    uint8_t unused36[4];
};
struct MSG_REQUEST_FLAME_DEFEND_RESULT {
    Head<MSG_REQUEST_FLAME_DEFEND_RESULT, 2414> head;
    uint32_t sequence;
    uint8_t won;
    uint8_t unused9[3];
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_FLAME_INFO) == 36 && sizeof(MSG_RESP_FLAME_RANK) == 148 &&
              sizeof(MSG_RESP_FLAME_GRAB_HERO) == 876 && sizeof(MSG_RESP_FLAME_GRAB) == 32 &&
              sizeof(FlameThief) == 96 && sizeof(MSG_RESP_FLAME_DEFEND_LIST) == 984 &&
              offsetof(MSG_RESP_FLAME_DEFEND_HERO, free) == 28 && sizeof(FlameRecord) == 56 &&
              offsetof(MSG_RESP_FLAME_RECORD, records) == 32);
static_assert(sizeof(MSG_REQUEST_FLAME_PLAIN) == 16 && sizeof(MSG_REQUEST_FLAME_RANK) == 24 &&
              sizeof(MSG_REQUEST_FLAME_GRAB_HERO) == 504 && sizeof(MSG_REQUEST_FLAME_GRAB) == 80 &&
              sizeof(MSG_REQUEST_FLAME_PAGE) == 24 && sizeof(MSG_REQUEST_FLAME_DEFEND) == 40 &&
              sizeof(MSG_REQUEST_FLAME_DEFEND_RESULT) == 12);

inline void RequestFlameInfo() { send(request<MSG_REQUEST_FLAME_PLAIN>(2400)); }
inline void RequestFlameReward() { sendOnce(request<MSG_REQUEST_FLAME_PLAIN>(2415)); }
inline void RequestFlameDefendHero() { send(request<MSG_REQUEST_FLAME_GRAB_HERO>(2410)); }

inline void RequestFlameRank(uint16_t page, bool onlyHigh) {
    auto m = request<MSG_REQUEST_FLAME_RANK>();
    m.onlyHigh = onlyHigh;
    m.page = page;
    send(m);
}
inline void RequestFlameGrabHero(uint32_t guildId) {
    auto m = request<MSG_REQUEST_FLAME_GRAB_HERO>(2404);
    m.guildId = guildId;
    send(m);
}
inline void RequestFlameGrab(uint32_t hero, uint32_t guildId) {
    auto m = request<MSG_REQUEST_FLAME_GRAB>();
    m.hero = hero;
    m.guildId = guildId;
    send(m);
}
inline void RequestFlameDefendList(uint16_t page) {
    auto m = request<MSG_REQUEST_FLAME_PAGE>(2408);
    m.page = page;
    send(m);
}
inline void RequestFlameRecord(uint8_t page) {
    auto m = request<MSG_REQUEST_FLAME_PAGE>(2419);
    m.page = page;
    send(m);
}
inline void RequestFlameDefend(uint32_t hero, const FlameThief& thief) {
    auto m = request<MSG_REQUEST_FLAME_DEFEND>();
    m.hero = hero;
    m.userId = thief.userId;
    m.number = thief.number;
    send(m);
}
inline void RequestFlameDefendResult(bool won) {
    auto m = request<MSG_REQUEST_FLAME_DEFEND_RESULT>();
    m.won = won;
    send(m);
}
