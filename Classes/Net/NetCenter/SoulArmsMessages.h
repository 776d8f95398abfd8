// Messages about soul arms. Functions that return false haven't sent the request, since an equal one was sent
// just before: see Changes.h.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

// --- What a player has. `OwnedSoulArms` in Classes/Logic/Player stores and explains these values

struct MSG_RESP_SOULARMS_INFO {
    Head<MSG_RESP_SOULARMS_INFO, 3751> head;
    uint32_t points;
    int64_t userId;
    uint8_t spare16[8];
    SoulArmsInfoNode arms[30];
    int16_t count, spare926;     // `count`: of `arms`
    uint16_t candidate, second;  // `candidate`: a skill that was drawn, but not accepted yet; 0: none
    uint32_t devoured;           // points from battles today
};
static_assert(sizeof(MSG_RESP_SOULARMS_INFO) == 936);

// What has changed. Only for `SoulArmsNew` and `SoulArmsChanged` the record contains soul arms.
enum E_SoulArmsUpdate : uint8_t {
    SoulArmsPoints = 0,
    SoulArmsNew = 1,
    SoulArmsCandidate = 2,
    SoulArmsChanged = 3
};

struct MSG_UPDATE_SOULARMS_INFO {
    Head<MSG_UPDATE_SOULARMS_INFO, 3752> head;
    uint32_t points;
    SoulArmsInfoNode arms;
    uint16_t candidate, second, spare42;
    uint32_t devoured;
    uint8_t kind, spare[3];  // `kind`: an `E_SoulArmsUpdate`
};
static_assert(sizeof(MSG_UPDATE_SOULARMS_INFO) == 52);

void RequestSoulArmsInfo();

// --- Getting, wearing and upgrading them

bool RequestActivateSoulArms(uint16_t id);  // gets the soul arm for the player
// Equips the awakened heroes of the family `mark` with the soul arm `id`.
void RequestEquipSoulArms(uint16_t mark, uint16_t id);
void RequestUpgradeSoulArms(int id);

// The answer to several requests. The changed values arrive before it, in `MSG_UPDATE_SOULARMS_INFO`.
struct MSG_RESP_SOULARMS_RESULT {
    enum Result : uint8_t { Done = 0, Refused = 1 };  // all other values are refusals, too
    Head<MSG_RESP_SOULARMS_RESULT, 3754, 3756, 3758, 3764> head;
    SoulArmsInfoNode arms;
    uint8_t result;
    uint8_t step;  // an `E_SoulArmsSkillStep`; only for `SoulArmsSkillReset`
};
static_assert(sizeof(MSG_RESP_SOULARMS_RESULT) == 36);
// `SoulArmsSkillReset`: a skill was drawn or taken.
constexpr Number<MSG_RESP_SOULARMS_RESULT> SoulArmsActivated = 3754, SoulArmsEquipped = 3756,
                                           SoulArmsUpgraded = 3758, SoulArmsSkillReset = 3764;

// The answer after books were used for soul arms, with the points that they gave. The request is in
// BagMessages.h, with `FeedSoulArms`.
struct MSG_RESP_USE_ITEM_SOULARMS {
    Head<MSG_RESP_USE_ITEM_SOULARMS, 3765> head;
    uint8_t spare[24];
    uint32_t points;
};

// --- The promotion, which finishes a soul arm

struct MSG_REQUEST_ADVANCE_SOULARMS {
    Head<MSG_REQUEST_ADVANCE_SOULARMS, 3759> head;
    uint32_t sequence;
    uint16_t id;
    uint8_t replaced;  // how many heroes are replaced by the item `SoulArmsBaseInfo::ItemNeed`
    uint8_t heroCount, cardCount, spare13;
    uint8_t heroes[10];  // object ids of the heroes who are used up
    ItemInfo cards[4];   // keepsakes; each counts as a hero
    uint32_t spare40;
};
static_assert(sizeof(MSG_REQUEST_ADVANCE_SOULARMS) == 44);

void RequestAdvanceSoulArms(MSG_REQUEST_ADVANCE_SOULARMS& message);  // sets its `sequence`, and sends it

struct MSG_RESP_ADVANCE_SOULARMS {
    enum Result : uint8_t { Done = 0, Refused = 1 };  // all other values are refusals, too
    Head<MSG_RESP_ADVANCE_SOULARMS, 3760> head;
    SoulArmsInfoNode arms;
    uint16_t spare34;
    uint32_t count;
    uint32_t heroes[10];  // the heroes who were used up
    uint8_t result, spare[3];
};
static_assert(sizeof(MSG_RESP_ADVANCE_SOULARMS) == 84);

// --- Refining: new values for a finished soul arm

// How the player pays for new values.
enum E_RefineSoulArms { RefineForMerit = 0, RefineForCredits = 1 };

struct MSG_REQUEST_SOULARMS_REFRESH_ATTRIBUTE {
    Head<MSG_REQUEST_SOULARMS_REFRESH_ATTRIBUTE, 3761> head;
    uint32_t sequence;
    uint16_t id;
    uint8_t kind;  // an `E_RefineSoulArms`
    uint8_t lockedCount;
    uint8_t locked[8];  // places of the values that stay, from 0
};
static_assert(sizeof(MSG_REQUEST_SOULARMS_REFRESH_ATTRIBUTE) == 20);

// `locked`: places of the values that stay, from 0.
bool RequestSoulArmsRefreshAttribute(int id, E_RefineSoulArms payment, const std::vector<int>& locked);

// --- Skills of finished soul arms

// The player draws a skill, and may then take it in place of the soul arm's old one.
enum E_SoulArmsSkillStep : uint8_t { DrawSoulArmsSkill = 0, TakeSoulArmsSkill = 1 };
bool RequestSoulArmsResetSkill(int id, E_SoulArmsSkillStep step);
