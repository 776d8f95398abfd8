// Messages about the guilds' flames: heroes steal fire from other guilds, and can be stopped on their way.
#pragma once

#include "Classes/Net/Message.h"

#pragma pack(push, 4)
struct MSG_RESP_FLAME_INFO {
    Head<MSG_RESP_FLAME_INFO, 2401> head;
    uint8_t unused4[4];
    int64_t userId;
    uint32_t opensIn;      // seconds until the player may take part
    int32_t left;          // seconds until the period ends
    int16_t rank;          // of the guild, from 0; -1: it has none
    uint16_t value, most;  // the fire that the guild's flame has, and can have
    uint8_t rewardWaits;   // 1: a reward waits; `rewardValue` and `rewardRow` are about it
    uint8_t unused31;
    uint16_t rewardValue;
    uint8_t rewardRow;  // a `FlameReward`
    uint8_t unused35;
};

struct FlameRank {
    uint32_t guildId;
    uint16_t rank;  // from 0
    uint16_t value, most;
    uint16_t number;  // heroes who are stealing from this guild
};
struct MSG_RESP_FLAME_RANK {
    Head<MSG_RESP_FLAME_RANK, 2403> head;
    uint8_t unused4[14];
    uint16_t page, total;
    uint8_t unused22[2];
    uint16_t value, most;  // of the player's guild
    FlameRank ranks[10];
};

struct FlameTraveller {
    uint32_t hero;
    int32_t total, travelled;  // seconds
};
struct MSG_RESP_FLAME_GRAB_HERO {
    Head<MSG_RESP_FLAME_GRAB_HERO, 2405> head;
    uint8_t unused4[16];
    uint8_t used;  // attempts
    uint8_t unused21[3];
    uint32_t restoredIn;  // seconds until all attempts are back
    uint16_t freeCount;
    uint8_t unused30[2];
    uint32_t free[120];  // heroes who can be sent
    uint16_t travellerCount;
    uint8_t unused514[2];
    FlameTraveller travellers[30];
};
struct MSG_RESP_FLAME_GRAB {
    enum Result : uint8_t {
        Goes = 0,
        NoHero = 1,
        Failed = 2,
        NoFlame = 3,
        FlameIsFull = 4,
        NoTry = 5,
        HeroIsAway = 6
    };
    Head<MSG_RESP_FLAME_GRAB, 2407> head;
    uint8_t result;
    uint8_t unused5[11];
    uint32_t hero;
    uint8_t unused20[4];
    uint8_t used;
    uint8_t unused25[3];
    uint32_t restoredIn;
};

struct FlameThief {
    int64_t id;
    int32_t number;  // requests name the thief by `id` and `number`
    uint16_t hero, level;
    char guild[32], player[32];
    uint8_t banner;
    uint8_t unused81[3];
    int32_t left;  // seconds until the thief has brought the fire home
    uint8_t unused88[8];
};
struct MSG_RESP_FLAME_DEFEND_LIST {
    Head<MSG_RESP_FLAME_DEFEND_LIST, 2409> head;
    uint8_t result;
    uint8_t unused5[11];
    uint16_t value, page, total;
    uint8_t unused22[2];
    FlameThief thieves[10];
};
struct MSG_RESP_FLAME_DEFEND_HERO {
    Head<MSG_RESP_FLAME_DEFEND_HERO, 2411> head;
    uint8_t unused4[12];
    uint8_t used;
    uint8_t unused17[3];
    uint32_t restoredIn;
    uint16_t freeCount;
    uint8_t unused26[2];
    uint32_t free[120];
};

struct MSG_RESP_FLAME_REWARD {
    Head<MSG_RESP_FLAME_REWARD, 2416> head;
    uint8_t result;
    uint8_t unused5[11];
    uint16_t honor, keepsakes, credits;
    uint8_t unused22[2];
};
struct FlameRecord {
    char player[32];
    int32_t battlePower;
    uint16_t points;
    uint8_t unused38[2];
    uint32_t time;  // since 1970; 0: never
    uint8_t unused44[12];
};
struct MSG_RESP_FLAME_RECORD {
    Head<MSG_RESP_FLAME_RECORD, 2420> head;
    uint8_t unused4[12];
    uint8_t result;
    uint8_t page, total;
    uint8_t unused19[13];
    FlameRecord records[10];
};

// --- Requests

struct MSG_REQUEST_FLAME_PLAIN {
    Head<MSG_REQUEST_FLAME_PLAIN, 2400, 2415> head;
    uint32_t sequence;
    uint8_t unused8[8];
};
struct MSG_REQUEST_FLAME_RANK {
    Head<MSG_REQUEST_FLAME_RANK, 2402> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint8_t kind;  // 1: only guilds with high flames; 0: all
    uint8_t unused17;
    uint16_t page;
    uint8_t unused20[4];
};
struct MSG_REQUEST_FLAME_GRAB_HERO {
    Head<MSG_REQUEST_FLAME_GRAB_HERO, 2404, 2410> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint32_t guildId;
    uint8_t unused20[484];
};
struct MSG_REQUEST_FLAME_GRAB {
    Head<MSG_REQUEST_FLAME_GRAB, 2406> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint32_t hero, guildId;
    uint8_t unused24[56];
};
struct MSG_REQUEST_FLAME_PAGE {
    Head<MSG_REQUEST_FLAME_PAGE, 2408, 2419> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint16_t page;
    uint8_t unused18[6];
};
struct MSG_REQUEST_FLAME_DEFEND {
    Head<MSG_REQUEST_FLAME_DEFEND, 2412> head;
    uint32_t sequence;
    uint8_t unused8[8];
    uint32_t hero;
    uint8_t unused20[4];
    int64_t id;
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

inline void RequestFlameRank(uint16_t page, uint8_t kind) {
    auto m = request<MSG_REQUEST_FLAME_RANK>();
    m.kind = kind;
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
    m.id = thief.id;
    m.number = thief.number;
    send(m);
}
inline void RequestFlameDefendResult(bool won) {
    auto m = request<MSG_REQUEST_FLAME_DEFEND_RESULT>();
    m.won = won;
    send(m);
}
