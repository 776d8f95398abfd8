// Messages of the coop mode, in which two players attack a dungeon together: the room, both teams, rounds,
// operations and frames, and the reward cards at the end.
#pragma once

#include <array>
#include <cstddef>
#include <vector>

#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"

#pragma pack(push, 1)

constexpr int CoopRounds = 5;  // in a battle

// A spell and ten heroes, from the lowest id.
struct CoopTeam {
    static constexpr size_t Heroes = 10;
    uint16_t spell;
    uint16_t heroes[Heroes];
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
struct MSG_REQUEST_MPVE_USER {  // 4104: leaves; 4125: is ready for the battle; 4145: reminds the teammate
    Head<MSG_REQUEST_MPVE_USER, 4104, 4125, 4145> head;
    uint32_t sequence;
    int64_t user;
};
struct MSG_REQUEST_MPVE_READY {
    Head<MSG_REQUEST_MPVE_READY, 4106, 4149> head;
    uint32_t sequence;
    int64_t user;
    uint8_t ready, spare[7];
};
struct MSG_REQUEST_MPVE_KICK {
    Head<MSG_REQUEST_MPVE_KICK, 4108> head;
    uint32_t sequence;
    int64_t user, other;
};
struct MSG_REQUEST_MPVE_INVITE {
    Head<MSG_REQUEST_MPVE_INVITE, 4121> head;
    uint32_t sequence;
    int64_t user, invitee;
    char name[32];
    int32_t room, power;
    uint8_t fromGuild, spare[7];
};
struct MSG_REQUEST_MPVE_QUICK_CHAT {
    Head<MSG_REQUEST_MPVE_QUICK_CHAT, 4136> head;
    uint32_t sequence;
    int64_t user;
    uint8_t kind, spare[3];  // a `CoopChat`; `value`: the emoji or text
    int32_t value;
};

// A hero is deployed, or a spell is cast, just before the battle calculates the step after `frame`.
struct BattleOperationPlace {
    uint16_t frame;
    uint8_t spare2[6];
    int64_t user;
    int32_t hp;             // of a hero who goes on to the next round
    uint16_t object, x, y;  // id of the hero or spell, and its position
    uint8_t kind, spare27[5];
    enum Kind : uint8_t { Hero = 4, Spell = 5 };
};
struct MSG_REQUEST_MPVE_PLACE_OBJECT {
    Head<MSG_REQUEST_MPVE_PLACE_OBJECT, 4126> head;
    uint32_t sequence;
    int64_t user;
    uint8_t count, spare[7];
    BattleOperationPlace places[10];
};

struct MSG_RESP_MPVE_JOIN {
    enum Result : uint8_t {
        Joined = 0,
        NoPlace = 1,
        InBattle = 2,
        Gone = 3,
        NoTeam = 4,
        Closed = 5,
        Full = 6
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
    uint8_t result, leads, spare[10];
    int32_t room;
};
struct MSG_RESP_MPVE_OTHER_JOIN {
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
        NoPartner = 1,
        Gone = 2,
        NoPlace = 3,
        PartnerNotReady = 4,
        PartnerGone = 5,
        NoTeam = 6
    };
    Head<MSG_RESP_MPVE_READY, 4107> head;
    uint8_t spare[12];
    int64_t user;
    uint8_t result, ready, spare26[2];
};
struct MSG_RESP_MPVE_BATTLE_START_FAILED {
    Head<MSG_RESP_MPVE_BATTLE_START_FAILED, 4112> head;
    uint8_t spare[12];
    int32_t reason;
};
struct MSG_RESP_MPVE_CHANGE_LINE {
    Head<MSG_RESP_MPVE_CHANGE_LINE, 4144> head;
    uint8_t spare[12];
    int32_t user, power;
};
struct MSG_RESP_MPVE_VALUE {  // 4139: golden chests; 4140: whether the mode is open
    Head<MSG_RESP_MPVE_VALUE, 4139, 4140> head;
    int32_t value;
};
struct MSG_RESP_MPVE_QUICK_CHAT {
    Head<MSG_RESP_MPVE_QUICK_CHAT, 4137> head;
    uint8_t spare[12];
    int64_t user;
    int32_t value;
    uint8_t kind, spare29[3];
};

struct MSG_RESP_MPVE_PLAYER_MAGIC {
    Head<MSG_RESP_MPVE_PLAYER_MAGIC, 4113> head;
    uint8_t spare[12];
    int32_t users[2], spells[2];
};
struct RoomPlayerHero {
    int64_t owner;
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

struct CoopReward {
    static constexpr int Rare = 1;  // for `rarity`, also in the table of rewards
    uint16_t amount, id;
    uint8_t kind, rarity;  // `kind`: an `E_RewardType`
};
struct MSG_RESP_MPVE_REWARD_LIST {
    Head<MSG_RESP_MPVE_REWARD_LIST, 4118> head;
    uint8_t spare[12];
    int16_t count;
    CoopReward rewards[6];
};
struct MSG_RESP_MPVE_REWARD {
    Head<MSG_RESP_MPVE_REWARD, 4120> head;
    int8_t index;  // of the reward in the last list
    uint8_t spare[3];
};

struct MSG_RESP_MPVE_PLACE_OBJECT {
    Head<MSG_RESP_MPVE_PLACE_OBJECT, 4127> head;
    uint8_t spare[12];
    uint8_t count, spare17[7];
    BattleOperationPlace places[31];
};
struct MSG_RESP_MPVE_STEP_NEXT {
    Head<MSG_RESP_MPVE_STEP_NEXT, 4128> head;
    uint8_t spare[14];
    uint16_t frame;  // the battle may go on up to this frame
};
struct MSG_RESP_MPVE_BATTLE_END {
    enum Kind : uint8_t { RoundWon = 0, Lost = 1, Broken = 2 };
    Head<MSG_RESP_MPVE_BATTLE_END, 4129> head;
    uint8_t spare[12];
    uint8_t kind, rounds, spare18[2];  // `rounds`: those that were won
};
struct MSG_RESP_MPVE_INFO {
    Head<MSG_RESP_MPVE_INFO, 4131> head;
    uint8_t spare[12];
    uint32_t seed;
    uint8_t round, spare21;  // from 0
    uint16_t map;
    uint16_t heroHP, heroAttack, buildingHP, buildingAttack;  // per cent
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
    Head<MSG_RESP_MPVE_HERO_STATE, 4166> head;
    uint8_t spare[12];
    uint16_t count, heroes[10];
    uint8_t states[10];
    enum State : uint8_t { Settled = 1, Dead = 2 };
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

void MultiPve_RequestJoinBattleRoom(int32_t room, const CoopTeam& team);
void MultiPve_RequestCreateRoom(const CoopTeam& team);
void MultiPve_RequestChangeLine(const CoopTeam& team);
void MultiPve_RequsetRoomRestart(int32_t room, const CoopTeam& team, int64_t partner);
void MultiPve_RequestRoomBattleExit();
void MultiPve_RequestRoomBattleReady(bool ready);
void MultiPve_RequestKick(int64_t user);
void MultiPve_RequestPleaseReady();
void MultiPve_RequestInviteFriend(int32_t room, int64_t invitee, int64_t power, bool fromGuild);
void MultiPve_RequestBattleStart();
void MultiPve_RequestBattlePlaceObject(const BattleOperationPlace& place);
enum CoopChat : uint8_t { CoopEmoji = 0, CoopPhrase = 1 };
void MultiPve_RequestQuickChat(CoopChat kind, int32_t value);
bool MultiPve_RequestReward();
// The game doesn't send these requests.
void MultiPve_RequestBattleInfo(int64_t, int32_t);
void MultiPve_RequestRewardInfo();
void MultiPve_RequestRoomRestartExit();
