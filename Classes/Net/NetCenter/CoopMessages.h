// Messages of the coop mode, in which two players attack a dungeon together: the room, the battle with its
// rounds, and the reward cards at the end. `user` is the id of the player whom a message is about, also in
// requests, where it is the sender's own id.
#pragma once

#include <array>
#include <cstddef>
#include <vector>

#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"

constexpr int CoopRounds = 5;  // in a battle
constexpr int CoopCards = 6;   // rewards in a golden chest

#pragma pack(push, 1)

// --- Requests about the room

// The spell and the heroes that a player has chosen; the lowest hero id is first.
struct CoopTeam {
    static constexpr size_t Heroes = 10;
    uint16_t spell;
    uint16_t heroes[Heroes];
    friend bool operator==(const CoopTeam&, const CoopTeam&) = default;
};

struct MSG_REQUEST_MPVE_JOIN {
    Head<MSG_REQUEST_MPVE_JOIN, 4100> head;
    uint32_t sequence;
    int32_t room;  // 0: any teammate
    CoopTeam team;
    uint8_t spare[2];
};
struct MSG_REQUEST_MPVE_CREATE_ROOM {
    Head<MSG_REQUEST_MPVE_CREATE_ROOM, 4141> head;
    uint32_t sequence;
    int64_t user;
    CoopTeam team;
    uint8_t spare[2];
};
struct MSG_REQUEST_MPVE_CHANGE_LINE {
    Head<MSG_REQUEST_MPVE_CHANGE_LINE, 4143> head;
    uint32_t sequence;
    CoopTeam team;
    uint8_t spare[2];
};
struct MSG_REQUEST_MPVE_ROOM_RESTART {
    Head<MSG_REQUEST_MPVE_ROOM_RESTART, 4147> head;
    uint32_t sequence;
    int64_t user;
    int32_t room;
    CoopTeam team;
    uint8_t spare[6];
    int64_t partner;  // the teammate; 0: he has left for good
};
// 4104: the player leaves the room, the search for a teammate, or the battle; 4125: he has loaded the battle;
// 4145: he reminds the teammate.
struct MSG_REQUEST_MPVE_USER {
    Head<MSG_REQUEST_MPVE_USER, 4104, 4125, 4145> head;
    uint32_t sequence;
    int64_t user;
};
struct MSG_REQUEST_MPVE_READY {  // 4106: the player is ready, or no longer ready; 4149: not used
    Head<MSG_REQUEST_MPVE_READY, 4106, 4149> head;
    uint32_t sequence;
    int64_t user;
    uint8_t ready, spare[7];
};
struct MSG_REQUEST_MPVE_KICK {
    Head<MSG_REQUEST_MPVE_KICK, 4108> head;
    uint32_t sequence;
    int64_t user, other;  // `other`: the teammate, who has to leave
};
struct MSG_REQUEST_MPVE_INVITE {
    Head<MSG_REQUEST_MPVE_INVITE, 4121> head;
    uint32_t sequence;
    int64_t user, invitee;
    char name[32];        // the sender's
    int32_t room, power;  // `power`: of the sender's team
    uint8_t fromGuild;    // 1: the invitee was chosen among the guild's members; 0: among friends
    uint8_t spare[7];
};

// --- Requests in the battle

enum CoopChat : uint8_t { CoopEmoji = 0, CoopPhrase = 1 };
struct MSG_REQUEST_MPVE_QUICK_CHAT {
    Head<MSG_REQUEST_MPVE_QUICK_CHAT, 4136> head;
    uint32_t sequence;
    int64_t user;
    uint8_t kind, spare[3];  // a `CoopChat`
    int32_t value;           // the emoji, or the number of the text
};

// A hero is deployed, or a spell is cast, just before the battle calculates the step after `frame`.
struct BattleOperationPlace {
    enum Kind : uint8_t { Hero = 4, Spell = 5 };
    uint16_t frame;
    uint8_t spare2[6];
    int64_t user;
    int32_t hp;       // HP of a hero who goes on to the next round; he enters it at frame 0
    uint16_t object;  // id of the hero or spell
    uint16_t x, y;    // its position on the map
    uint8_t kind;     // a `Kind`
    uint8_t spare27[5];
};
struct MSG_REQUEST_MPVE_PLACE_OBJECT {
    Head<MSG_REQUEST_MPVE_PLACE_OBJECT, 4126> head;
    uint32_t sequence;
    int64_t user;
    uint8_t count, spare[7];
    BattleOperationPlace places[10];
};

// --- Answers about the room. `NoPlace`: the server has no room for the player; `NoTeam`: his team isn't
// complete

struct MSG_RESP_MPVE_JOIN {
    enum Result : uint8_t {
        Joined = 0,
        NoPlace = 1,
        InBattle = 2,
        Gone = 3,  // the room no longer exists
        NoTeam = 4,
        Closed = 5,  // the mode is closed
        Full = 6     // the room is full
    };
    Head<MSG_RESP_MPVE_JOIN, 4101> head;
    uint8_t result, leads, spare[2];  // `leads` 1: the player leads the room
    int64_t user;
    int32_t room;
};
struct MSG_RESP_MPVE_ROOM {  // 4142: created; 4148: opened again after a battle
    enum Result : uint8_t {
        Opened = 0,
        NoPlace = 1,
        InBattle = 2,
        NoTeam = 3,
        WithoutPartner = 5  // only in message 4148: opened without the teammate
    };
    Head<MSG_RESP_MPVE_ROOM, 4142, 4148> head;
    uint8_t result, leads, spare[10];  // `leads`: as in MSG_RESP_MPVE_JOIN
    int32_t room;
};
struct MSG_RESP_MPVE_OTHER_JOIN {  // the teammate has entered
    Head<MSG_RESP_MPVE_OTHER_JOIN, 4102> head;
    uint8_t spare[12];
    int64_t user;
    int32_t power;
    char name[32];
};
struct MSG_RESP_MPVE_MEMBER {  // 4103: a member has left; 4109: he was removed
    Head<MSG_RESP_MPVE_MEMBER, 4103, 4109> head;
    uint8_t spare[12];
    int64_t user;
    uint8_t isGone;  // 1: he won't come back
    uint8_t spare25[3];
};
struct MSG_RESP_MPVE_INVITE {  // the answer to the player who invites
    enum Result : uint8_t { Sent = 0, RoomGone = 1, RoomGoneToo = 2, RoomFull = 3 };
    Head<MSG_RESP_MPVE_INVITE, 4122> head;
    uint8_t result;
    uint8_t spare[11];
    int64_t user;
    uint8_t spare24[4];
};
struct MSG_RESP_MPVE_READY {
    enum Result : uint8_t {
        Done = 0,
        NoPartner = 1,  // the player is alone in the room
        Gone = 2,       // the room no longer exists
        NoPlace = 3,
        PartnerNotReady = 4,
        PartnerGone = 5,
        NoTeam = 6
    };
    Head<MSG_RESP_MPVE_READY, 4107> head;
    uint8_t spare[12];
    int64_t user;
    uint8_t result, ready, spare26[2];  // `ready` 1: `user` is ready
};
struct MSG_RESP_MPVE_BATTLE_START_FAILED {
    Head<MSG_RESP_MPVE_BATTLE_START_FAILED, 4112> head;
    uint8_t spare[12];
    int32_t reason;  // the game has a text for 1, and another one for all other numbers
};
struct MSG_RESP_MPVE_CHANGE_LINE {
    Head<MSG_RESP_MPVE_CHANGE_LINE, 4144> head;
    uint8_t spare[12];
    int32_t user, power;  // `user`: the lower 32 bits of his id
};
// 4139: how many golden chests the player has won today, or -1 if he can't play now; 4140: 0 if the mode is
// closed.
struct MSG_RESP_MPVE_VALUE {
    Head<MSG_RESP_MPVE_VALUE, 4139, 4140> head;
    int32_t value;
};

// --- Both teams, sent before the battle

struct MSG_RESP_MPVE_PLAYER_MAGIC {
    Head<MSG_RESP_MPVE_PLAYER_MAGIC, 4113> head;
    uint8_t spare[12];
    int32_t users[2], spells[2];  // `users`: the lower 32 bits of their ids
};
struct RoomPlayerHero {  // HeroSpec.h explains the values of heroes
    int64_t owner;       // 0: this entry is empty
    uint16_t id, spare10, kind, level;
    uint32_t skillExp;
    uint16_t talent;
    uint8_t posyLevel, spare23;
    std::array<uint16_t, 4> posys;
    uint8_t hallow, fateLevel, protectorLevel, spare35[9];
    uint16_t peakLevel, spare46;
};
struct MSG_RESP_MPVE_HERO {
    Head<MSG_RESP_MPVE_HERO, 4114> head;
    uint8_t spare[12];
    RoomPlayerHero heroes[20];
};
struct MSG_RESP_MPVE_SOULARMS {
    Head<MSG_RESP_MPVE_SOULARMS, 4115> head;
    uint8_t spare[12];
    uint8_t count, spare17[15];
    struct {
        EctypeSoulArms arms;
        uint16_t hero;
        uint8_t spare[10];
    } entries[20];
};
struct MSG_RESP_MPVE_PET {
    Head<MSG_RESP_MPVE_PET, 4116> head;
    uint8_t spare[12];
    uint8_t count, spare17[15];
    struct {
        uint32_t skillExp;
        uint16_t kind, level, hero;
        uint8_t spare[22];
    } entries[20];
};
struct MSG_RESP_MPVE_HEROADDATTR {
    Head<MSG_RESP_MPVE_HEROADDATTR, 4117> head;
    uint8_t spare[12];
    uint8_t count, spare17[7];
    RoomPlayerHeroAddAttr entries[20];
};

// --- The battle

struct MSG_RESP_MPVE_PLACE_OBJECT {  // operations of both players
    Head<MSG_RESP_MPVE_PLACE_OBJECT, 4127> head;
    uint8_t spare[12];
    uint8_t count, spare17[7];
    BattleOperationPlace places[31];
};
struct MSG_RESP_MPVE_STEP_NEXT {
    Head<MSG_RESP_MPVE_STEP_NEXT, 4128> head;
    uint8_t spare[14];
    uint16_t frame;  // the first frame that may not run yet
};
struct MSG_RESP_MPVE_BATTLE_END {
    enum Kind : uint8_t { RoundWon = 0, Lost = 1, Broken = 2 };  // `Broken`: the battle was broken off
    Head<MSG_RESP_MPVE_BATTLE_END, 4129> head;
    uint8_t spare[12];
    uint8_t kind, rounds, spare18[2];  // `rounds`: those that were won
};
struct MSG_RESP_MPVE_QUICK_CHAT {
    Head<MSG_RESP_MPVE_QUICK_CHAT, 4137> head;
    uint8_t spare[12];
    int64_t user;
    int32_t value;
    uint8_t kind, spare29[3];  // as in the request
};

// --- A round: its values, the waves of defenders, and the heroes who have fought in earlier rounds

struct MSG_RESP_MPVE_INFO {
    Head<MSG_RESP_MPVE_INFO, 4131> head;
    uint8_t spare[12];
    uint32_t seed;
    uint8_t round, spare21;  // from 0
    uint16_t map;
    // HP and attack of the defenders, in percent of the usual values.
    uint16_t heroHP, heroAttack, buildingHP, buildingAttack;
};
struct PveTeamTower {
    // `bonus`: levels of the tower's bonus, for each quality of heroes.
    uint8_t bonus[3], x, y, kind, level, id;
};
struct PveTeamHeroBase {
    uint8_t x, y, kind, level, id;
};
struct PveTeamHero {
    uint8_t id, building;
    uint16_t kind, level, skillLevel, talent;
    uint8_t posyLevel, spare11;
    std::array<uint16_t, 4> posys;
    uint8_t hallow, spare21;
    EctypeSoulArms soulArms;
    uint16_t pet, petLevel, spare46;
    uint32_t petSkillExp;
};
// A wave of enemies arrives in three messages: towers, porches, and the heroes on the porches.
template <uint16_t Number, class Entry, size_t Most>
struct MSG_RESP_MPVE_WAVE {
    Head<MSG_RESP_MPVE_WAVE, Number> head;
    uint8_t spare[15], count;
    Entry entries[Most];
};
using MSG_RESP_MPVE_DUNGEON_TOWERS = MSG_RESP_MPVE_WAVE<4133, PveTeamTower, 125>;
using MSG_RESP_MPVE_DUNGEON_BASES = MSG_RESP_MPVE_WAVE<4134, PveTeamHeroBase, 200>;
using MSG_RESP_MPVE_DUNGEON_HEROS = MSG_RESP_MPVE_WAVE<4135, PveTeamHero, 19>;
struct MSG_RESP_MPVE_HERO_STATE {
    enum State : uint8_t { Settled = 1, Dead = 2 };  // `Settled`: the hero was sent in an earlier round
    Head<MSG_RESP_MPVE_HERO_STATE, 4166> head;
    uint8_t spare[12];
    uint16_t count, heroes[10];
    uint8_t states[10];
};

// --- Rewards

struct CoopReward {
    static constexpr int Rare = 1;  // for `rarity`, also in the table of rewards
    uint16_t amount, id;
    uint8_t kind, rarity;  // `kind`: an `E_RewardType`
};
struct MSG_RESP_MPVE_REWARD_LIST {
    Head<MSG_RESP_MPVE_REWARD_LIST, 4118> head;
    uint8_t spare[12];
    int16_t count;
    CoopReward rewards[CoopCards];
};
struct MSG_RESP_MPVE_REWARD {  // what the player gets for the card that he turns over
    Head<MSG_RESP_MPVE_REWARD, 4120> head;
    int8_t index;  // of the reward in the last list
    uint8_t spare[3];
};

#pragma pack(pop)

static_assert(sizeof(EctypeSoulArms) == 20 && sizeof(CoopTeam) == 22);
static_assert(sizeof(MSG_REQUEST_MPVE_JOIN) == 36 && sizeof(MSG_REQUEST_MPVE_CREATE_ROOM) == 40);
static_assert(sizeof(MSG_REQUEST_MPVE_CHANGE_LINE) == 32 && sizeof(MSG_REQUEST_MPVE_ROOM_RESTART) == 56);
static_assert(sizeof(MSG_REQUEST_MPVE_READY) == 24 && sizeof(MSG_REQUEST_MPVE_KICK) == 24);
static_assert(sizeof(MSG_REQUEST_MPVE_INVITE) == 72 && sizeof(MSG_REQUEST_MPVE_QUICK_CHAT) == 24);
static_assert(sizeof(BattleOperationPlace) == 32 && sizeof(MSG_REQUEST_MPVE_PLACE_OBJECT) == 344);
static_assert(offsetof(MSG_RESP_MPVE_OTHER_JOIN, name) == 28 && offsetof(MSG_RESP_MPVE_READY, result) == 24);
static_assert(sizeof(RoomPlayerHero) == 48 && offsetof(RoomPlayerHero, peakLevel) == 44);
static_assert(sizeof(MSG_RESP_MPVE_HERO) == 976 && offsetof(MSG_RESP_MPVE_SOULARMS, entries) == 32);
static_assert(offsetof(MSG_RESP_MPVE_REWARD_LIST, rewards) == 18 &&
              offsetof(MSG_RESP_MPVE_STEP_NEXT, frame) == 18);
static_assert(sizeof(PveTeamHero) == 52 && offsetof(MSG_RESP_MPVE_DUNGEON_HEROS, entries) == 20);
static_assert(sizeof(MSG_RESP_MPVE_INFO) == 32 && offsetof(MSG_RESP_MPVE_HERO_STATE, states) == 38);

// --- Functions that send the requests

void MultiPve_RequestJoinBattleRoom(int32_t room, const CoopTeam& team);  // `room` 0: any teammate
void MultiPve_RequestCreateRoom(const CoopTeam& team);
void MultiPve_RequestChangeLine(const CoopTeam& team);
// Opens the room again after a battle. `partner`: the teammate; 0: he has left for good.
void MultiPve_RequsetRoomRestart(int32_t room, const CoopTeam& team, int64_t partner);
void MultiPve_RequestRoomBattleExit();  // leaves the room, the search for a teammate, or the battle
void MultiPve_RequestRoomBattleReady(bool ready);
void MultiPve_RequestKick(int64_t user);
void MultiPve_RequestPleaseReady();  // reminds the teammate
void MultiPve_RequestInviteFriend(int32_t room, int64_t invitee, int64_t power, bool fromGuild);
void MultiPve_RequestBattleStart();  // reports that the player has loaded the battle
void MultiPve_RequestBattlePlaceObject(const BattleOperationPlace& place);
void MultiPve_RequestQuickChat(CoopChat kind, int32_t value);
bool MultiPve_RequestReward();  // turns over a card; false: this was requested already
// The game doesn't send these requests.
void MultiPve_RequestBattleInfo(int64_t, int32_t);
void MultiPve_RequestRewardInfo();
void MultiPve_RequestRoomRestartExit();
