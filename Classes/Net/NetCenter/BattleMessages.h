// What client and server tell each other about battles on bases: who is attacked, who is deployed and lost,
// what is robbed, and how it ends; and the operations from which the server plays a battle again.
#pragma once

#include <cstdint>
#include <map>

#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/CampMessages.h"

// --- The seed of a battle

struct MSG_RESP_BATTLE_OPERATION {
    static constexpr uint16_t Synchronised = 1;  // the mode in which the server hears every operation
    enum : uint8_t { OfBase = 1, OfArena = 2 };

    Head<MSG_RESP_BATTLE_OPERATION, 4602> head;
    uint32_t seed;
    uint16_t mode;
    uint8_t target;
    uint8_t reserved;
};
static_assert(sizeof(MSG_RESP_BATTLE_OPERATION) == 12);

struct MSG_RESP_BATTLEBASEHERO {
    Head<MSG_RESP_BATTLEBASEHERO, 1044> head;
    uint8_t count;
    uint8_t heroes[255];
};

// --- The end

struct MSG_REQUEST_FINISHBATTLE {
    Head<MSG_REQUEST_FINISHBATTLE, 1019> head;
    uint32_t sequence;
    uint8_t reserved[20];
    uint32_t milliseconds;
    uint8_t why;  // 0: by itself
    uint8_t reserved2[7];
};
static_assert(sizeof(MSG_REQUEST_FINISHBATTLE) == 40);

struct MSG_RESP_FINISHBATTLE {
    Head<MSG_RESP_FINISHBATTLE, 1020> head;
    uint8_t result;   // percent in the low seven bits; the highest is a bonus
    uint8_t refused;  // it doesn't count
    uint8_t heroCount;
    uint8_t spare7[5];
    int32_t experience, heroClips, money, crystal, honor;  // won
    char units[512];                                       // whom both sides have lost, and what was cast
    uint8_t heroes[10];
    uint16_t leaguePoints;
    uint32_t heroExp[10];  // what they have now; 0: as before
    uint8_t spare596[3];
    uint8_t campRewardCount;  // of a floor under the Folk Moot
    CampGift campRewards[5];
    uint32_t heroPeakExp[10];
};
static_assert(sizeof(MSG_RESP_FINISHBATTLE) == 680 && offsetof(MSG_RESP_FINISHBATTLE, heroes) == 544 &&
              offsetof(MSG_RESP_FINISHBATTLE, campRewards) == 600 &&
              offsetof(MSG_RESP_FINISHBATTLE, heroPeakExp) == 640);

// --- Operations

struct ClientOperation {
    enum Kind : uint8_t {  // in battles on bases
        LegionWave = 0,
        SoldierDeployed = 3,
        HeroDeployed = 4,
        SpellCast = 5,
        HeroWave = 13,
        SoldierWave = 14,
        SpellMoved = 15,
    };
    static constexpr uint8_t KindBits = 0x0f, LastOfFrame = 0x10;

    uint16_t value, x, y;
    uint8_t kind;
    uint8_t zero;
};

struct MSG_REQUEST_CLIENT_OPERATION {  // ; as long as its operations
    Head<MSG_REQUEST_CLIENT_OPERATION, 4603> head;
    uint32_t sequence;
    uint32_t frames[5];  // a bit for each frame before which the player did something
    uint16_t checkSum;
    uint8_t frameCount;
    uint8_t count;
    ClientOperation operations[50];
};
static_assert(sizeof(MSG_REQUEST_CLIENT_OPERATION) == 432);

// --- Requests

struct MSG_REQUEST_BATTLEPLAYER {
    Head<MSG_REQUEST_BATTLEPLAYER, 1017> head;
    uint32_t sequence;
    uint64_t reserved;
    int64_t user;
    uint64_t reserved2;
    uint8_t flag;
    uint8_t reserved3[7];
};
static_assert(sizeof(MSG_REQUEST_BATTLEPLAYER) == 40);

// -1: somebody whom the server picks.
void RequestBattlePlayer(int64_t user, uint8_t flag);
bool RequestFinishBattle(uint8_t why, uint32_t milliseconds);

enum E_BattleLoss : uint32_t {
    LostSoldier = 0,
    LostHero = 1,
    LostBuilding = 2,  // on the defender's side
    UsedSpell = 2,     // on the attacker's
    UsedBuff = 3,
    UsedGuildSpell = 4,
    UsedWorldBossSpell = 5,
};

struct MSG_REQUEST_BATTLELOSING {
    Head<MSG_REQUEST_BATTLELOSING, 2000> head;
    uint32_t sequence;
    int32_t value;
    uint32_t kind, id;
};
static_assert(sizeof(MSG_REQUEST_BATTLELOSING) == 20);

void RequesBattleLosing(uint32_t kind, uint32_t id, int32_t value = -1);

struct MSG_REQUEST_DEFENDERBATTLELOSING {
    Head<MSG_REQUEST_DEFENDERBATTLELOSING, 2001> head;
    uint32_t sequence;
    int32_t value;
    uint32_t kind, id;
    int8_t percent;
    uint8_t zero[3];
};
static_assert(sizeof(MSG_REQUEST_DEFENDERBATTLELOSING) == 24);

void RequesDefenderBattleLosing(uint32_t kind, uint32_t id, int32_t value, int8_t percent);
void RequesBattleDeathaWard();
void RequesBattleLayHero(uint32_t hero);
void RequesBeginbattle();

struct MSG_REQUEST_GETBATTLERESOURCE {
    Head<MSG_REQUEST_GETBATTLERESOURCE, 2008> head;
    uint32_t sequence;
    uint32_t count;
    struct {
        uint32_t id;  // of the building
        int32_t amount;
    } entries[32];
};
static_assert(sizeof(MSG_REQUEST_GETBATTLERESOURCE) == 268);

// What has been robbed since the last report, and who has been deployed. Long lists go in several messages,
// an empty one in none.
void RequesGetbattleResource(const std::map<uint16_t, int32_t>& money,
                             const std::map<uint16_t, int32_t>& crystal);
void RequesBattleLaySoldier(const std::map<uint16_t, uint16_t>& deployed);

struct MSG_RESP_BATTLEPLAYER {
    enum Result : uint8_t { Found = 0, IsProtected = 1, IsRaided = 2, NobodyFound = 3 };
    Head<MSG_RESP_BATTLEPLAYER, 1018> head;
    uint8_t result;
    uint8_t spare[23];
    uint32_t reportId;
    char guild[32];  // of whoever is raided
    uint8_t banner;
};
static_assert(offsetof(MSG_RESP_BATTLEPLAYER, guild) == 32 && offsetof(MSG_RESP_BATTLEPLAYER, banner) == 64);

struct MSG_REQUEST_CHOOSEPLAYER {
    Head<MSG_REQUEST_CHOOSEPLAYER, 1015> head;
    uint32_t sequence;
    int64_t user;
};
static_assert(sizeof(MSG_REQUEST_CHOOSEPLAYER) == 16);
