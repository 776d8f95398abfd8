// Messages about the player, his account, and the server's clock.
#pragma once

#include <cstdint>

#include "Classes/Net/Message.h"

// Requests the server's clock, and keeps the connection alive.
void RequestActive();
// Reports that the player accepts the user agreement.
void RequestNoticeVersion();
// Requests how much of the partner's own currency the player has.
void RequestVelmoraCash();

// `clock` and `clock2` are those of RoleInfo.h. Message 1047 has them in the reverse order.
struct MSG_RESP_ACTIVE {
    Head<MSG_RESP_ACTIVE, 1004> head;
    uint32_t spare4;
    uint32_t clock2;
    uint32_t spare12;
    uint32_t clock;
};

// Whether the player may have the name that he has chosen. Other numbers: the name isn't allowed.
enum NameResult : uint8_t { NameAccepted = 0, NoNamePlate = 1, NameTaken = 4, NameTooLong = 5 };

struct MSG_RESP_CREATEROLE {
    Head<MSG_RESP_CREATEROLE, 1001> head;
    uint8_t spare[12];
    uint8_t result;  // a `NameResult`
    uint8_t spare17[3];
    char name[32];
};

struct MSG_RESP_INITDAILYDATA {
    Head<MSG_RESP_INITDAILYDATA, 1047> head;
    uint32_t spare4;
    uint32_t clock;
    uint32_t spare12;
    uint32_t clock2;
};

// What message 1006 updates. The sample server saves amounts by these numbers.
enum AmountKind : uint8_t {
    AmountOfCoins = 0,
    AmountOfRibbons = 1,
    AmountOfDew = 2,
    AmountOfSparks = 3,
    AmountOfPower = 4,  // battle power
    AmountOfKeepsakes = 5,
    AmountOfPledges = 6,
    AmountOfThanks = 8,
    AmountOfBlueInk = 9,
    AmountOfReceipts = 11,
    AmountOfRedInk = 16,
    AmountOfGuildPoints = 17,
};
struct MSG_RESP_UPDATEMONEY {
    Head<MSG_RESP_UPDATEMONEY, 1006> head;
    uint8_t kind;  // an `AmountKind`
    uint8_t spare[3];
    int32_t value;
};

struct MSG_RESP_BUILD_SKIN_INFO {
    Head<MSG_RESP_BUILD_SKIN_INFO, 1351> head;
    uint8_t full;  // 1: `bound`, `selectedMark` and `variant` are valid
    uint8_t boundCount;
    uint16_t ownedCount;
    int64_t userId;
    int64_t spare16;
    uint16_t owned[400];  // ids of `T_BuildSkinLvlInfo`, as is `level` below
    struct {
        uint16_t building, level;
    } bound[25];            // the skin that each kind of building has
    uint16_t selectedMark;  // the set of skins from which the player has chosen a talent
    uint16_t variant;       // which talent: a `BuildSkinSide`
};
static_assert(sizeof(MSG_RESP_BUILD_SKIN_INFO) == 928);

struct MSG_RESP_HALLOWRESRECYCLE {  // answers the return of all relics
    Head<MSG_RESP_HALLOWRESRECYCLE, 2911> head;
    uint32_t first, second;  // `first`: as `recycledMerit` in RoleInfo.h; `second` isn't used
    uint8_t result;
};

struct MSG_RESP_RENAME {
    Head<MSG_RESP_RENAME, 1061> head;
    uint8_t spare[12];
    uint8_t result;  // a `NameResult`
    char name[32];
};

struct MSG_RESP_VERSION_VALID {
    enum Result : uint8_t { VersionIsAccepted = 0, UpdateIsOffered = 1 };  // others: the version is refused

    Head<MSG_RESP_VERSION_VALID, 3001> head;
    uint8_t result;
    char address[MaxMessage - 5];  // of the update
};
static_assert(sizeof(MSG_RESP_VERSION_VALID) == MaxMessage);

// A text from the operators, which runs across the screen.
struct MSG_CHARGESERVER_GMBULLETIN {
    Head<MSG_CHARGESERVER_GMBULLETIN, 600> head;
    char text[1020];
};

// A gift from outside the game has arrived, which a web page explains.
struct MSG_REWARD_MOMENT {
    Head<MSG_REWARD_MOMENT, 6003> head;
    uint8_t unused[13];
    char address[1007];
};

struct MSG_REQUEST_CREATEROLE {
    Head<MSG_REQUEST_CREATEROLE, 1000> head;
    uint32_t sequence;
    int64_t userId;
    char name[32];
    uint64_t zero;
};
static_assert(sizeof(MSG_REQUEST_CREATEROLE) == 56);

struct MSG_REQUEST_RENAME {
    Head<MSG_REQUEST_RENAME, 1060> head;
    uint32_t sequence;
    int64_t userId;
    char name[32];
    uint8_t zero[32];
};
static_assert(sizeof(MSG_REQUEST_RENAME) == 80);

struct MSG_REQUEST_FEEDBACK {
    Head<MSG_REQUEST_FEEDBACK, 1115> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t zero[32];
    char text[256];
};
static_assert(sizeof(MSG_REQUEST_FEEDBACK) == 304);

struct MSG_RESP_BUILDINGBACKTIME {  // when the player last saved his layouts on the server
    Head<MSG_RESP_BUILDINGBACKTIME, 1058> head;
    int32_t date;  // yyyymmdd
    int32_t time;  // seconds since midnight
};

struct MSG_RESP_BANROLE {
    Head<MSG_RESP_BANROLE, 5012> head;
    uint8_t details[284];  // not used
};
static_assert(sizeof(MSG_RESP_BANROLE) == 288);

// The player has bought sparks.
struct MSG_RESP_CHARGESUCCEED {
    Head<MSG_RESP_CHARGESUCCEED, 1007> head;
    int32_t sparks;
    uint8_t spare[8];
    float revenue;  // what he has paid, in US dollars
};
