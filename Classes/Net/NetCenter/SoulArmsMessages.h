// Messages about soul arms.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

struct MSG_RESP_SOULARMS_INFO {
    Head<MSG_RESP_SOULARMS_INFO, 3751> head;
    uint32_t points;
    int64_t userId;
    uint8_t spare16[8];
    SoulArmsInfoNode arms[30];
    int16_t count, spare926;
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
    uint16_t candidate, second, spare42;  // `OwnedSoulArms` explains these values
    uint32_t devoured;
    uint8_t kind, spare[3];
};
static_assert(sizeof(MSG_UPDATE_SOULARMS_INFO) == 52);

// 3754: activated; 3756: equipped; 3758: upgraded; 3764: a skill was drawn or accepted. The changed values
// arrive before it, in message 3752.
struct MSG_RESP_SOULARMS_RESULT {
    enum Result : uint8_t { Done = 0, Refused = 1 };  // all other values are refusals, too
    Head<MSG_RESP_SOULARMS_RESULT, 3754, 3756, 3758, 3764> head;
    SoulArmsInfoNode arms;
    uint8_t result;
    uint8_t taken;  // an `E_SoulArmsSkillStep`; only in message 3764
};
static_assert(sizeof(MSG_RESP_SOULARMS_RESULT) == 36);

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

struct MSG_RESP_USE_ITEM_SOULARMS {
    Head<MSG_RESP_USE_ITEM_SOULARMS, 3765> head;
    uint8_t spare[24];
    uint32_t points;  // what the used books are worth
};

struct MSG_REQUEST_ADVANCE_SOULARMS {
    Head<MSG_REQUEST_ADVANCE_SOULARMS, 3759> head;
    uint32_t sequence;
    uint16_t id;
    uint8_t replaced;  // heroes replaced by items
    uint8_t heroCount, cardCount, spare13;
    uint8_t heroes[10];
    ItemInfo cards[4];
    uint32_t spare40;
};
static_assert(sizeof(MSG_REQUEST_ADVANCE_SOULARMS) == 44);

void RequestSoulArmsInfo();
bool RequestActivateSoulArms(uint16_t id);
// Equips the awakened heroes of the family `mark` with the soul arm `id`.
void RequestEquipSoulArms(uint16_t mark, uint16_t id);
void RequestUpgradeSoulArms(int id);
void RequestAdvanceSoulArms(MSG_REQUEST_ADVANCE_SOULARMS& message);
// How the player pays for new refinements. Locked ones stay.
enum E_RefineSoulArms { RefineForMerit = 0, RefineForCredits = 1 };

struct MSG_REQUEST_SOULARMS_REFRESH_ATTRIBUTE {
    Head<MSG_REQUEST_SOULARMS_REFRESH_ATTRIBUTE, 3761> head;
    uint32_t sequence;
    uint16_t id;
    uint8_t kind;  // an E_RefineSoulArms
    uint8_t lockedCount;
    uint8_t locked[8];
};
static_assert(sizeof(MSG_REQUEST_SOULARMS_REFRESH_ATTRIBUTE) == 20);

bool RequestSoulArmsRefreshAttribute(int id, E_RefineSoulArms payment, const std::vector<int>& locked);
enum E_SoulArmsSkillStep { DrawSoulArmsSkill = 0, TakeSoulArmsSkill = 1 };
bool RequestSoulArmsResetSkill(int id, int step);
