// Requests about the Sand Table. SandTableRecords.h has the answers.
#pragma once

#include "Classes/Net/NetCenter/SandTableRecords.h"

// Numbers of requests that share their record with others.
namespace SandTableRequests {
enum : uint16_t {
    CollectShared = 2103,
    FightOwner = 2107,
    BuyStamina = 2114,
    GoBack = 2115,
    GatherInk = 2119,
    FightGuards = 2120,
    SnatchGuards = 2123,  // wins the battle for sparks
    OpenFind = 2125,
    UpgradeField = 2129,
    OpenChest = 2141,
    BuyGoods = 2143,
    ReportBoss = 2145,
    AttackBoss = 2150,
    AskForHelper = 2151,
    UpgradeShared = 2154,
};
}  // namespace SandTableRequests

// Why the game requests the fields that players take from each other.
enum SharedFieldsWanted : uint8_t { TableOpens = 0, LevelRevealsOne = 1 };
struct MSG_REQUEST_SANDTABLEPVPFIELD {
    Head<MSG_REQUEST_SANDTABLEPVPFIELD, 2101> head;
    uint32_t sequence;
    SharedFieldsWanted reason;
    uint8_t spare9[7];
    int64_t user;
    uint8_t spare24[128];
};
static_assert(sizeof(MSG_REQUEST_SANDTABLEPVPFIELD) == 152);
// For `CollectShared`, `FightOwner` and `UpgradeShared`. `CollectShared` and `FightOwner` are sent without
// the record's last bytes.
struct MSG_REQUEST_SHAREDFIELD {
    MsgHead head;
    uint32_t sequence;
    int64_t user, field;
    int32_t cell;
    uint8_t spare28[12];
};
static_assert(sizeof(MSG_REQUEST_SHAREDFIELD) == 40);
struct MSG_REQUEST_MOVEPLOTPOINT {
    Head<MSG_REQUEST_MOVEPLOTPOINT, 2127> head;
    uint32_t sequence;
    int32_t cell;
    uint32_t steps;
};
struct MSG_REQUEST_SANDTABLEOWNERINFO {
    Head<MSG_REQUEST_SANDTABLEOWNERINFO, 2134> head;
    uint32_t sequence;
    int64_t user;
    uint8_t cell, spare17[7];
};
static_assert(sizeof(MSG_REQUEST_SANDTABLEOWNERINFO) == 24);
enum SandTableTrigger : uint8_t {
    TriggerHere = 0,       // the surprise on the hero's cell
    TriggerNewChest = 1,   // takes the new chest instead of the old one
    TriggerKeepChest = 2,  // keeps the old chest
    TriggerNewShop = 4,    // takes the new shop instead of the old one
};
struct MSG_REQUEST_ADVANCEDEVENTTRIGGER {
    Head<MSG_REQUEST_ADVANCEDEVENTTRIGGER, 2136> head;
    uint32_t sequence;
    uint8_t kind, spare9;  // `kind`: a `SandTableTrigger`
    int16_t cell;
};
static_assert(sizeof(MSG_REQUEST_ADVANCEDEVENTTRIGGER) == 12);
struct MSG_REQUEST_BOSSINVITEFRIEND {
    Head<MSG_REQUEST_BOSSINVITEFRIEND, 2148> head;
    uint32_t sequence;
    uint8_t spare8[264];
};
static_assert(sizeof(MSG_REQUEST_BOSSINVITEFRIEND) == 272);
enum BossAttack : bool { FreeAttack, PaidAttack };  // `PaidAttack`: for sparks
// `AttackBoss`: attacks, with a friend if `helper` is set. `AskForHelper`: requests the friend's line-up.
struct MSG_REQUEST_STBOSSATTACK {
    Head<MSG_REQUEST_STBOSSATTACK, 2150, 2151> head;
    uint32_t sequence;
    uint8_t paid, spare9[15];  // `paid`: 1 for a `PaidAttack`
    int64_t helper;
};
static_assert(sizeof(MSG_REQUEST_STBOSSATTACK) == 32);
struct MSG_REQUEST_SANDTABLEINFO {
    Head<MSG_REQUEST_SANDTABLEINFO, 2153> head;
    uint32_t sequence;
    int64_t user;
    uint16_t bossVersion;
    uint8_t spare18[6];
};
static_assert(sizeof(MSG_REQUEST_SANDTABLEINFO) == 24);

// In these functions, `field` is the `id` of a field that players take from each other.
void RequestSandTableInfo(uint16_t bossVersion);  // the player's progress, his fields and all surprises
void RequestSandTablePvpField(SharedFieldsWanted reason);
void RequestCollectPvpField(int64_t field);
void RequestSandTablePlayer(int64_t field);               // attacks the owner
void RequestUpdatePvpField(int64_t field, int32_t cell);  // upgrades the field
void RequestMovePlotPoint(int32_t cell, int steps);       // `steps`: stamina that the path takes
void RequestSandTableOwnerInfo(int cell);
// `cell`: for `TriggerHere` the hero's cell, for `TriggerNewChest` that of the old chest. Other kinds need no
// cell.
void RequestAdvancedEventTrigger(SandTableTrigger kind, int cell = -1);
void RequestBossInviteFriend();  // requests the friends who can help against the boss
// `helper`: a friend whose heroes help; 0: none.
void RequestSTBossAttack(BossAttack attack, int64_t helper);
void RequestBossFriendLineUp(int64_t user);
inline void RequestAddSpNum() {
    sendOnce(request(SandTableRequests::BuyStamina), {.answer = numberOf<MSG_RESP_SP_INFO>});
}
// Returns the hero to the field where he began.
inline void RequestBackToStartPoint() { send(request(SandTableRequests::GoBack)); }
inline void RequestGainSandTableBuildRes(int32_t cell) {
    sendOnce(request(SandTableRequests::GatherInk, cell),
             {.answer = numberOf<MSG_RESP_GAINSANDTABLEBUILDRES>});
}
// Attacks the guards on the hero's field. `lineup`: what `CHeroTeamMgr::GetEnableHeroTeamId` returns.
inline void RequestSandTableBattle(uint8_t lineup) {
    send(request(SandTableRequests::FightGuards, int32_t(lineup)));
}
inline void RequestSandTableBattleSnatch() { send(request(SandTableRequests::SnatchGuards)); }
inline void RequestGetSandTableEvent() {
    sendOnce(request(SandTableRequests::OpenFind), {.answer = numberOf<MSG_RESP_GETCURRENTEVENT>});
}
inline void RequestUpgradeSandTableBuilding(int32_t cell) {
    sendOnce(request(SandTableRequests::UpgradeField, cell));
}
// `box`: from 0. Returns false if the request wasn't sent, for example since an equal one still waits for its
// answer.
inline bool RequestChestOpen(uint8_t box) {
    return sendOnce(request(SandTableRequests::OpenChest, int32_t(box)));
}
// `goods`: the `id` of a `SandTableGoods`.
inline void RequestRandomShopBuyItem(int32_t goods) {
    sendOnce(request(SandTableRequests::BuyGoods, goods),
             {.answer = numberOf<MSG_RESP_UPDATERANDOMSHOPINFO>});
}
