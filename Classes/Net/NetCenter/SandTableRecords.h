// What the servers send about the Sand Table. The fighters of its battles are in BossRecords.h, requests in
// SandTableMessages.h.
#pragma once

#include <cstddef>

#include "Classes/Net/Message.h"

// Limits and prices for the game and its servers.
namespace SandTableRules {
constexpr int32_t MostInk = 50'000'000;      // of each colour
constexpr int ProtectionSeconds = 4 * 3600;  // in which a shared field's new owner can't be attacked
constexpr int BossAttacks = 5;               // the most free attacks on the boss that a player can have
constexpr int BossAttackSeconds = 20 * 60;   // until he gets one more
constexpr int BossAttackPrice = 5;           // price of any other attack, in sparks
constexpr int HelperRestSeconds = 30 * 60;   // until a friend can help against the boss again
}  // namespace SandTableRules

// --- The player, and fields that belong only to him

struct MSG_RESP_SP_INFO {
    Head<MSG_RESP_SP_INFO, 2113> head;
    uint32_t recovery;  // seconds until the player gets more stamina
    int32_t purchases;  // of stamina, today
    uint16_t stamina, spare14;
    int32_t exp;
    uint16_t cell, spare22;  // where the hero stands
    uint32_t blueEssence, redEssence;
};
static_assert(sizeof(MSG_RESP_SP_INFO) == 32);

// A field on which the player produces blue ink.
struct MSG_RESP_SANDTABLEBUILDINFO_TEMP {
    int16_t cell;
    uint8_t level, spare3;
    uint32_t spare4;
    uint32_t stored;  // what he can gather now
};
struct MSG_RESP_SANDTABLEBUILDINFO {
    Head<MSG_RESP_SANDTABLEBUILDINFO, 2116> head;
    int16_t count;
    uint8_t spare[10];
    MSG_RESP_SANDTABLEBUILDINFO_TEMP fields[16];
};
static_assert(sizeof(MSG_RESP_SANDTABLEBUILDINFO) == 208);

// A find or guards on a cell.
struct MSG_RESP_SANDTABLEVENT_TEMP {
    int16_t cell;
    uint16_t id;                        // of the find, or of the team of monsters
    uint8_t state, spare5;              // `Over`, or 0 while it is there
    static constexpr uint8_t Over = 1;  // opened or beaten
    bool operator==(const MSG_RESP_SANDTABLEVENT_TEMP&) const = default;
};
struct MSG_RESP_SANDTABLEVENT {  // all finds
    Head<MSG_RESP_SANDTABLEVENT, 2117> head;
    uint8_t spare4[4];
    int16_t count;
    uint8_t spare10[14];
    MSG_RESP_SANDTABLEVENT_TEMP events[16];
};
static_assert(sizeof(MSG_RESP_SANDTABLEVENT) == 120);
struct MSG_RESP_SANDTABLEECTYPE {  // all guards
    Head<MSG_RESP_SANDTABLEECTYPE, 2118> head;
    int16_t count;
    uint8_t spare[10];
    MSG_RESP_SANDTABLEVENT_TEMP teams[16];
};
static_assert(sizeof(MSG_RESP_SANDTABLEECTYPE) == 112);

struct MSG_RESP_GAINSANDTABLEBUILDRES {  // the answer when the player gathers ink
    Head<MSG_RESP_GAINSANDTABLEBUILDRES, 2128> head;
    int32_t cell;
    uint32_t stored;  // what is left in the field
};
struct MSG_RESP_UPGRADESANDTABLERESBUILD {  // a field of the player is being upgraded
    Head<MSG_RESP_UPGRADESANDTABLERESBUILD, 2130> head;
    int16_t cell, spare6;
    uint32_t stored;
    uint8_t level, spare13[3];  // the new level
};
static_assert(sizeof(MSG_RESP_UPGRADESANDTABLERESBUILD) == 16);

struct MSG_RESP_GETCURRENTEVENT {  // the items that the player has found on his cell
    Head<MSG_RESP_GETCURRENTEVENT, 2131> head;
    uint8_t count, spare5[3];
    struct {
        uint16_t id, count;
    } items[10];
};

// --- Fields that players take from each other

struct MSG_RESP_SANDTABLEPVPFIELD_TEMP {
    int64_t id, owner;  // `id`: the field's own number, which requests contain
    int32_t seconds;    // since the owner has taken the field
    uint32_t stored;    // what the owner can gather
    int32_t exp;        // determines the field's level
    int32_t toGather;   // above 0: what this player can gather, in place of `stored`
    uint8_t spare32[2], cell, spare35[13];
};
static_assert(sizeof(MSG_RESP_SANDTABLEPVPFIELD_TEMP) == 48);
struct MSG_RESP_SANDTABLEPVPFIELD {
    Head<MSG_RESP_SANDTABLEPVPFIELD, 2102> head;
    uint8_t spare4, count, spare6[10];
    MSG_RESP_SANDTABLEPVPFIELD_TEMP fields[21];
};
static_assert(offsetof(MSG_RESP_SANDTABLEPVPFIELD, fields) == 16);

struct MSG_RESP_COLLECTPVPFIELD {  // the answer when the player gathers ink on such a field
    Head<MSG_RESP_COLLECTPVPFIELD, 2104> head;
    int32_t result;  // not 0: there is nothing to gather
    uint8_t spare8[24];
    MSG_RESP_SANDTABLEPVPFIELD_TEMP field;  // the game reads only `owner` and `cell`
};
static_assert(sizeof(MSG_RESP_COLLECTPVPFIELD) == 80);

struct MSG_RESP_SANDTABLEOWNERINFO {  // a player who owns a field
    Head<MSG_RESP_SANDTABLEOWNERINFO, 2106> head;
    uint8_t spare4[12];
    int64_t user;
    char name[32], guild[32];
    uint8_t spare88[8];
};
static_assert(sizeof(MSG_RESP_SANDTABLEOWNERINFO) == 96);

struct MSG_RESP_SANDTABLEPLAYER {  // whether the field's owner can be attacked
    enum Result : int32_t { May = 0, NotTheirs = 1, IsProtected = 2 };
    Head<MSG_RESP_SANDTABLEPLAYER, 2108> head;
    Result result;
    int64_t user;
};
static_assert(sizeof(MSG_RESP_SANDTABLEPLAYER) == 16);

struct MSG_RESP_FINISHPVPFIELD {  // a field has got a new owner
    Head<MSG_RESP_FINISHPVPFIELD, 2111> head;
    uint8_t spare4[12];
    MSG_RESP_SANDTABLEPVPFIELD_TEMP field;
};
static_assert(sizeof(MSG_RESP_FINISHPVPFIELD) == 64);

// A field has a new owner. The message contains only his id, and what the receiver can gather there.
struct MSG_RESP_UPDATESANDTABLEESSENCE {
    Head<MSG_RESP_UPDATESANDTABLEESSENCE, 2112> head;
    int32_t toGather;
    uint8_t spare8[8];
    int64_t field, owner;  // `field`: its `id`
};
static_assert(sizeof(MSG_RESP_UPDATESANDTABLEESSENCE) == 32);

struct MSG_RESP_UPDATESANDTABLEOWNERINFO {  // who owns a field now, and its experience
    Head<MSG_RESP_UPDATESANDTABLEOWNERINFO, 2133> head;
    uint8_t spare4[12];
    int32_t result;
    static constexpr int32_t Nothing = 1;  // the game ignores the message
    uint8_t spare20[4];
    MSG_RESP_SANDTABLEPVPFIELD_TEMP field;  // the game reads only `owner`, `seconds`, `exp` and `cell`
};
static_assert(sizeof(MSG_RESP_UPDATESANDTABLEOWNERINFO) == 72);

struct MSG_RESP_UPDATE_PVPFIELD {  // the answer when the player upgrades a field
    Head<MSG_RESP_UPDATE_PVPFIELD, 2155> head;
    enum Result : int32_t { Done = 0, TooPoor = 1, NotYours = 2 };
    Result result;
    uint8_t spare8[32];
    MSG_RESP_SANDTABLEPVPFIELD_TEMP field;
};
static_assert(sizeof(MSG_RESP_UPDATE_PVPFIELD) == 88);

// --- Surprises: a chest, a shop, a boss. They begin when the hero reaches a marked field

struct ChestInfo {
    int16_t cell;  // -1: there is none
    enum : uint8_t {
        Offered = 1,
        Replaced = 2,  // the player has found another chest, and prefers that
        Empty = 3
    };
    uint8_t status, spare3;
    static constexpr int Boxes = 3;
    uint32_t prices[Boxes];     // in blue ink, for the first, second and third box that is opened
    uint32_t seconds, spare20;  // until the chest disappears
    struct Box {
        uint8_t spare, opened;
        int16_t item, count;  // what was in the box, once it is open
    } boxes[Boxes];
    // Returns how many boxes are open.
    int opened() const { return boxes[0].opened + boxes[1].opened + boxes[2].opened; }
};
static_assert(sizeof(ChestInfo) == 44 && offsetof(ChestInfo, boxes) == 24);

struct SandTableGoods {
    uint16_t id, item, count;  // `id`: the number by which they are bought
    enum Currency : uint16_t { RedInk = 1, BlueInk = 2, Coins = 4, Dew = 5, Sparks = 6 };
    Currency priceType;
    uint32_t unitPrice;
    uint8_t sold, spare13[3];
    bool isThere() const { return item && count; }
    int64_t price() const { return int64_t(count) * unitPrice; }
};
static_assert(sizeof(SandTableGoods) == 16);

struct SandTableFriend {
    char name[32];
    int64_t user;
    int32_t power;
    uint32_t wait;  // seconds until the friend can help again
    int16_t spare48;
    uint8_t spare50[6];
};
static_assert(sizeof(SandTableFriend) == 56);

struct MSG_RESP_SANDTABLEADVANCEDEVENT {  // all surprises; the messages below update them
    Head<MSG_RESP_SANDTABLEADVANCEDEVENT, 2135> head;
    uint8_t spare4[12];
    int16_t cell;  // the marked field, where the next surprise begins
    uint8_t done;  // 1: no field is marked any more
    uint8_t spare19[5];
    int32_t hasChest;
    ChestInfo chests[3];  // only the first is used
    struct Boss {
        uint32_t seconds;  // until the boss leaves
        int32_t id;        // 0: no boss
        int32_t maxHP, hp;
        uint32_t attackSeconds;  // until the player gets another free attack
        uint8_t attacks;         // how many free attacks he has
    } boss;
    uint8_t spare184[8];
    SandTableFriend friends[10];
    uint32_t shopSeconds, goodsCount;  // `shopSeconds`: until the shop closes
    SandTableGoods goods[6];
};
static_assert(sizeof(MSG_RESP_SANDTABLEADVANCEDEVENT) == 856 &&
              offsetof(MSG_RESP_SANDTABLEADVANCEDEVENT, boss) == 160 &&
              offsetof(MSG_RESP_SANDTABLEADVANCEDEVENT, shopSeconds) == 752);

struct MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER {  // the surprises that the hero has found
    Head<MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER, 2137> head;
    enum : uint8_t { Chest = 1, Shop = 2, Boss = 4 };
    uint8_t kinds, result;
    // The player has to choose between the new surprise and an older one.
    static constexpr uint8_t HasOne = 1;
};
static_assert(sizeof(MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER) == 6);

struct MSG_RESP_UPDATECHESTINFO {
    Head<MSG_RESP_UPDATECHESTINFO, 2138> head;
    ChestInfo chest;
};
struct MSG_RESP_UPDATEADVANCEDEVENT {  // another field is marked
    Head<MSG_RESP_UPDATEADVANCEDEVENT, 2139> head;
    int16_t cell;  // this and `done` are those of MSG_RESP_SANDTABLEADVANCEDEVENT
    uint8_t done, spare7;
};
struct MSG_RESP_UPDATERANDOMSHOPINFO {
    Head<MSG_RESP_UPDATERANDOMSHOPINFO, 2140> head;
    uint32_t count;
    SandTableGoods goods[6];
    uint32_t seconds;  // until the shop closes
};
static_assert(sizeof(MSG_RESP_UPDATERANDOMSHOPINFO) == 108);
struct MSG_RESP_CHESTOPEN {
    Head<MSG_RESP_CHESTOPEN, 2142> head;
    enum : int32_t { Opened = 0, Refused = 1 };
    int32_t result;
    uint8_t box, spare9;
    int16_t item, count, spare14;
};
static_assert(sizeof(MSG_RESP_CHESTOPEN) == 16);
struct MSG_RESP_ADDATTACKBOSSNUM {
    Head<MSG_RESP_ADDATTACKBOSSNUM, 2146> head;
    uint8_t attacks, spare5[3];  // how many free attacks on the boss the player has now
    uint32_t seconds;            // until he gets another free attack
};
struct MSG_RESP_UPDATESANDTABLEBOSSINFO {
    Head<MSG_RESP_UPDATESANDTABLEBOSSINFO, 2147> head;
    uint32_t seconds;         // until the boss leaves
    int32_t boss, maxHP, hp;  // `boss`: his id; 0: none
};
struct MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO {  // friends who can help against the boss
    Head<MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO, 2149> head;
    uint8_t spare4[12];
    uint32_t count, spare20;
    SandTableFriend friends[10];
};
static_assert(sizeof(MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO) == 584);

// The heroes of a friend who can help. Bonuses from skins, fates and guardians are in message 2158.
struct MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO {
    Head<MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO, 2152> head;
    uint8_t spare4[12];
    int64_t user;
    uint8_t heroCount, petCount, spare26[2];
    struct {
        uint16_t kind, id;
        uint32_t exp, skillExp;
        uint16_t talent;
        uint8_t lineup;  // the hero's position from 1, plus 20 for each line-up after the first
        uint8_t spare[25];
    } heroes[9];
    struct {
        uint16_t hero, kind;
        uint8_t spare[8];
    } pets[9];
    uint8_t spare496[8];
};
static_assert(sizeof(MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO) == 504);
struct MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX {
    Head<MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX, 2158> head;
    uint8_t spare4[12];
    int64_t user;
    uint8_t count, spare25[3];
    struct {
        uint16_t hero;
        uint8_t fateLevel, protectorLevel;
        uint32_t skin[7];
        uint8_t spare[28];
    } heroes[9];
    uint8_t spare568[8];
};
static_assert(sizeof(MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX) == 576);

// --- Results of battles

struct SandTableRewardResource {
    enum Kind : uint8_t { RedInk = 1, BlueInk = 2, Experience = 3, Coins = 4, Dew = 5 };
    Kind type;
    uint8_t spare;
    uint16_t amount;
};
struct MSG_RESP_SAND_TABLE_BATTLE_RESULT {
    Head<MSG_RESP_SAND_TABLE_BATTLE_RESULT, 2122> head;
    uint16_t monster;        // the team of monsters
    uint8_t won, spare7;     // `won`: 1 or 0
    uint16_t item, spare10;  // 0: no item
    uint16_t count;          // of the item
    uint8_t resourceCount, spare15;
    SandTableRewardResource resources[6];
    uint8_t kind, spare41[3];  // `Boss`, or another number for any other battle
    static constexpr uint8_t Boss = 2;
};
static_assert(sizeof(MSG_RESP_SAND_TABLE_BATTLE_RESULT) == 44);
// The rewards of a battle that the player has won by paying sparks.
struct MSG_RESP_SAND_TABLE_BATTLE_SNATCH {
    Head<MSG_RESP_SAND_TABLE_BATTLE_SNATCH, 2124> head;
    uint8_t result, spare5[3];  // not 0: refused
    uint16_t item, spare10;
    uint16_t count;
    uint8_t resourceCount, spare15;
    SandTableRewardResource resources[6];
};
static_assert(sizeof(MSG_RESP_SAND_TABLE_BATTLE_SNATCH) == 40);
