// Messages about battles on towns: whom the player attacks, which units are deployed and lost, what is
// robbed, and the result; also the player's operations, from which the server replays the battle.
#pragma once

#include <cstdint>
#include <map>

#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/CampMessages.h"

// --- The seed of a battle

struct MSG_RESP_BATTLE_OPERATION {
    static constexpr uint16_t Synchronised = 1;  // in this mode all operations are sent to the server
    enum : uint8_t { OfBase = 1, OfArena = 2 };

    Head<MSG_RESP_BATTLE_OPERATION, 4602> head;
    uint32_t seed;  // of the battle's random numbers
    uint16_t mode;
    uint8_t target;  // `OfBase` or `OfArena`
    uint8_t reserved;
};
static_assert(sizeof(MSG_RESP_BATTLE_OPERATION) == 12);

// The heroes whom the player may send into the next battle, by id.
struct MSG_RESP_BATTLEBASEHERO {
    Head<MSG_RESP_BATTLEBASEHERO, 1044> head;
    uint8_t count;
    uint8_t heroes[255];
};

// --- The end

enum E_FinishAttack : uint8_t {
    AttackIsOver = 0,
    AttackGivenUp = 1,  // only for matches of the best of three
};

struct MSG_REQUEST_FINISHBATTLE {
    Head<MSG_REQUEST_FINISHBATTLE, 1019> head;
    uint32_t sequence;
    uint8_t reserved[20];
    uint32_t milliseconds;
    uint8_t why;  // an `E_FinishAttack`
    uint8_t reserved2[7];
};
static_assert(sizeof(MSG_REQUEST_FINISHBATTLE) == 40);

struct MSG_RESP_FINISHBATTLE {
    Head<MSG_RESP_FINISHBATTLE, 1020> head;
    uint8_t result;  // see raidResult (SharedRules.h): the destroyed percentage, and a bit for the Great Lamp
    uint8_t refused;  // 1: the battle doesn't count
    uint8_t heroCount;
    uint8_t spare7[5];
    // What the player has won, without what pets and the guild's buffs add. `honor` is negative if he has
    // lost ribbons.
    int32_t experience, heroClips, money, crystal, honor;
    char units[512];  // the losses of both sides, and the spells and buffs that were used
    uint8_t heroes[10];
    uint16_t leaguePoints;
    uint32_t heroExp[10];  // after the battle; 0: unchanged
    uint8_t spare596[3];
    uint8_t campRewardCount;  // after a camp dungeon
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

    uint16_t value, x, y;  // see `OperationBatch`
    uint8_t kind;
    uint8_t zero;
};

struct MSG_REQUEST_CLIENT_OPERATION {  // sent without the unused end of its list
    Head<MSG_REQUEST_CLIENT_OPERATION, 4603> head;
    uint32_t sequence;
    uint32_t frames[5];  // a bit for each frame; 1: operations or new monsters before this frame
    uint16_t checkSum;   // sum of one random number for each frame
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
    uint8_t flag;  // 1: revives the player's dead heroes before
    uint8_t reserved3[7];
};
static_assert(sizeof(MSG_REQUEST_BATTLEPLAYER) == 40);

// `user` is -1 if the server shall choose the opponent. With `flag` 1, the player's dead heroes are revived
// first.
void RequestBattlePlayer(int64_t user, uint8_t flag);
// Returns false if the connection is lost.
bool RequestFinishBattle(E_FinishAttack why, uint32_t milliseconds);

// What a side has lost or used. In the two messages below, `id` and `value` are:
//     LostSoldier   kind of soldier, his barracks
//     LostHero      hero, the building where he has his post
//     LostBuilding  its `fullHp`, the building
//     others        spell or buff, -1
// A `value` of -1 means that the building isn't known, or that there is none.
enum E_BattleLoss : uint32_t {
    LostSoldier = 0,
    LostHero = 1,
    LostBuilding = 2,  // on the defender's side
    UsedSpell = 2,     // on the attacker's side
    UsedBuff = 3,
    UsedGuildSpell = 4,
    UsedWorldBossSpell = 5,
    UsedCampBuff = 6,
};

struct MSG_REQUEST_BATTLELOSING {
    Head<MSG_REQUEST_BATTLELOSING, 2000> head;
    uint32_t sequence;
    int32_t value;
    uint32_t kind, id;
};
static_assert(sizeof(MSG_REQUEST_BATTLELOSING) == 20);

// `kind`: an `E_BattleLoss`.
void RequesBattleLosing(uint32_t kind, uint32_t id, int32_t value = -1);

struct MSG_REQUEST_DEFENDERBATTLELOSING {
    Head<MSG_REQUEST_DEFENDERBATTLELOSING, 2001> head;
    uint32_t sequence;
    int32_t value;
    uint32_t kind, id;
    int8_t percent;  // how much of the town is destroyed; -1: not counted
    uint8_t zero[3];
};
static_assert(sizeof(MSG_REQUEST_DEFENDERBATTLELOSING) == 24);

void RequesDefenderBattleLosing(uint32_t kind, uint32_t id, int32_t value, int8_t percent);
void RequesBattleDeathaWard();  // not used

// The numbers of two requests without a record of their own.
constexpr uint16_t RequestHeroDeployed = 2007, RequestAttackBegins = 2009;
void RequesBattleLayHero(uint32_t hero);  // reports that the hero was deployed
void RequesBeginbattle();                 // reports that the attack begins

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

// Send what was robbed since the last report, and which soldiers were deployed. A long list is sent in
// several messages, an empty one not at all.
void RequesGetbattleResource(const std::map<uint16_t, int32_t>& money,
                             const std::map<uint16_t, int32_t>& crystal);
void RequesBattleLaySoldier(const std::map<uint16_t, uint16_t>& deployed);

struct MSG_RESP_BATTLEPLAYER {
    enum Result : uint8_t { Found = 0, IsProtected = 1, IsRaided = 2, NobodyFound = 3 };
    Head<MSG_RESP_BATTLEPLAYER, 1018> head;
    uint8_t result;
    uint8_t spare[23];
    uint32_t reportId;  // id of the battle's video; 0: none
    char guild[32];     // the guild of the player who is attacked
    uint8_t banner;
};
static_assert(offsetof(MSG_RESP_BATTLEPLAYER, guild) == 32 && offsetof(MSG_RESP_BATTLEPLAYER, banner) == 64);

struct MSG_REQUEST_CHOOSEPLAYER {  // requests a visit to another player's town
    Head<MSG_REQUEST_CHOOSEPLAYER, 1015> head;
    uint32_t sequence;
    int64_t user;
};
static_assert(sizeof(MSG_REQUEST_CHOOSEPLAYER) == 16);
