// Messages about buildings, soldiers and spells.
#pragma once

#include "Classes/Net/Message.h"

// --- Work on buildings

struct MSG_REQUEST_BUILD {  // builds or upgrades a building
    Head<MSG_REQUEST_BUILD, 1300> head;
    uint32_t sequence;
    int32_t baseId;    // only set for a new building, as are `x` and `y`
    int32_t building;  // -1: a new building
    uint16_t x, y;
    int32_t credits;  // 1: sparks pay for what is missing, and free a builder
};
static_assert(sizeof(MSG_REQUEST_BUILD) == 24);

// 1321: changes a building's kind to `value`. 1325: removes a building; `value` is like `credits` above.
// 1331: protects the town for some hours; `value` is the shield in the shop.
struct MSG_REQUEST_BUILDING_WITH {
    MsgHead head;
    uint32_t sequence;
    int32_t building;
    int32_t value;
};
static_assert(sizeof(MSG_REQUEST_BUILDING_WITH) == 16);

struct MSG_RESP_CREATEBUILDING {
    Head<MSG_RESP_CREATEBUILDING, 1301> head;
    uint16_t baseId, spare;
    int32_t level;  // counts from 0; -1 during the first construction
    int32_t building;
    int32_t workTime;
    uint16_t x, y;
};

struct MSG_RESP_BUILDCOMPLETED {
    Head<MSG_RESP_BUILDCOMPLETED, 1304> head;
    int32_t building;
};

struct MSG_RESP_CANCELBUILD {
    Head<MSG_RESP_CANCELBUILD, 1306> head;
    int32_t building;
    uint8_t error;  // other than 0: the work goes on
};

struct MSG_RESP_CHANGEBUILDING {
    Head<MSG_RESP_CHANGEBUILDING, 1322> head;
    int32_t building, baseId, level;  // the level counts from 0
};

struct MSG_RESP_DELBUILDING {
    Head<MSG_RESP_DELBUILDING, 1326> head;
    int32_t building, seconds;  // until it is removed; 0: removed at once
};

struct MSG_RESP_DELBUILDINGCOMPLETED {
    Head<MSG_RESP_DELBUILDINGCOMPLETED, 1327> head;
    int32_t building, amount;  // sparks that were found under it
};

struct MSG_RESP_REPAIRBUILDCOMPLETE {
    Head<MSG_RESP_REPAIRBUILDCOMPLETE, 1330> head;
    int32_t building, seconds;  // until the work is finished
};

struct MSG_REQUEST_UPGRADEWALL {
    Head<MSG_REQUEST_UPGRADEWALL, 1333> head;
    uint32_t sequence;
    int32_t count;
    uint16_t walls[100];
};
static_assert(sizeof(MSG_REQUEST_UPGRADEWALL) == 212);

struct MSG_RESP_UPGRADEWALL {
    Head<MSG_RESP_UPGRADEWALL, 1334> head;
    int32_t count;
    uint16_t walls[508];
};
static_assert(sizeof(MSG_RESP_UPGRADEWALL) == 1024);

struct MSG_REQUEST_SPEEDBUILDITEM {
    Head<MSG_REQUEST_SPEEDBUILDITEM, 1340> head;
    uint32_t sequence;
    int32_t building;
    uint16_t item, count;
};

struct MSG_RESP_SPEEDBUILDITEM {
    Head<MSG_RESP_SPEEDBUILDITEM, 1341> head;
    int32_t spare, building, seconds;  // until the work is finished
};

struct MSG_RESP_ADDBUILDINGQUEUE {
    Head<MSG_RESP_ADDBUILDINGQUEUE, 1329> head;
    uint8_t builders;
};

// --- Positions of buildings

struct MSG_REQUEST_MOVEBUILD {
    Head<MSG_REQUEST_MOVEBUILD, 1313> head;
    uint32_t sequence;
    int32_t building;
    uint16_t x, y;
};

struct MSG_RESP_BUILDMOVE {
    Head<MSG_RESP_BUILDMOVE, 1314> head;
    int32_t building;
    uint16_t x, y;
};

struct MSG_REQUEST_CHANGEBUILDINGPOS {  // positions of all buildings except obstacles, in parts
    Head<MSG_REQUEST_CHANGEBUILDINGPOS, 1338> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t part, parts;  // `part`: counts from 1
    int16_t count;
    struct {
        uint16_t building;
        uint8_t x, y;
    } buildings[250];
    uint32_t spare;
};
static_assert(sizeof(MSG_REQUEST_CHANGEBUILDINGPOS) == 1024);

struct MSG_RESP_CHANGEBUILDINGPOS {
    Head<MSG_RESP_CHANGEBUILDINGPOS, 1339> head;
    int32_t error;
};

// --- Coins, dew, and protection

struct MSG_RESP_GAINRESBUILDING {
    Head<MSG_RESP_GAINRESBUILDING, 1320> head;
    int32_t building;
    int32_t left;  // what the building still stores
};

// What `MSG_REQUEST_FILLSTORAGECREDIT` buys.
enum StoreFill : int32_t { FillCoins = 0, FillDew = 1, FillBasket = 2 };

struct MSG_REQUEST_FILLSTORAGECREDIT {
    Head<MSG_REQUEST_FILLSTORAGECREDIT, 1323> head;
    uint32_t sequence;
    int32_t kind;    // a `StoreFill`
    int32_t amount;  // coins or dew; for `FillBasket` the basket's id
};

constexpr int MostBaskets = 8;  // their ids count from 1

struct MSG_RESP_FILLSTORAGECREDIT {
    Head<MSG_RESP_FILLSTORAGECREDIT, 1324> head;
    uint8_t status;  // a bit for each basket that the player has bought
};

struct MSG_RESP_BUILDINGSHOPING {
    Head<MSG_RESP_BUILDINGSHOPING, 1332> head;
    int32_t error, article, seconds;  // `seconds`: until the town's protection ends
};

// --- Skins of buildings

struct MSG_REQUEST_BUILD_SKIN {  // 1352: buys a skin; 1356: raises its level
    Head<MSG_REQUEST_BUILD_SKIN, 1352, 1356> head;
    uint32_t sequence;
    uint16_t level;  // id of the skin's level
    uint16_t spare;
};
struct MSG_REQUEST_BUILD_SKIN_SWITCH {  // gives a skin to all buildings of a kind
    Head<MSG_REQUEST_BUILD_SKIN_SWITCH, 1354> head;
    uint32_t sequence;
    uint16_t building, level;
};
struct MSG_REQUEST_BUILD_SKIN_SELECT {  // chooses one of the two talents of a mark
    Head<MSG_REQUEST_BUILD_SKIN_SELECT, 1358> head;
    uint32_t sequence;
    uint16_t mark, side;
};
static_assert(sizeof(MSG_REQUEST_BUILD_SKIN) == 12 && sizeof(MSG_REQUEST_BUILD_SKIN_SWITCH) == 12 &&
              sizeof(MSG_REQUEST_BUILD_SKIN_SELECT) == 12);

// `value`: the level of a skin that the player has bought (1353) or reached (1357). In message 1359 he has
// chosen a talent: `value` is the mark of its skins, and `side` 1 stands for the second talent of its row.
struct MSG_BUILD_SKIN {
    Head<MSG_BUILD_SKIN, 1353, 1357, 1359> head;
    uint16_t result, value, side;
};

struct MSG_RESP_BUILD_SKIN_SWITCH {
    Head<MSG_RESP_BUILD_SKIN_SWITCH, 1355> head;
    uint16_t spare, building, level;
};

// --- Soldiers. SoldierRecords.h has the answers about training

struct MSG_REQUEST_CREATESOLDIER {
    Head<MSG_REQUEST_CREATESOLDIER, 1403> head;
    uint32_t sequence;
    int32_t barracks, soldier;
    uint8_t count, credits;  // `credits` 1: sparks pay for missing dew
    uint16_t spare;
};
static_assert(sizeof(MSG_REQUEST_CREATESOLDIER) == 20);

struct MSG_REQUEST_SOLDIER {  // 1405: cancels training; 1416: dismisses a trained soldier
    Head<MSG_REQUEST_SOLDIER, 1405, 1416> head;
    uint32_t sequence;
    int32_t barracks, soldier;
};
static_assert(sizeof(MSG_REQUEST_SOLDIER) == 16);

struct MSG_RESP_UPGRADESOLDIER {  // 1412: begun; 1413: finished
    Head<MSG_RESP_UPGRADESOLDIER, 1412, 1413> head;
    int32_t soldier;
    int32_t seconds;  // until the upgrade is finished; only in message 1412
};

#pragma pack(push, 1)
struct MSG_RESP_DONATESOLDIERTASK {  // soldiers who were given for a task
    Head<MSG_RESP_DONATESOLDIERTASK, 1925> head;
    int16_t count;
    struct {
        uint16_t barracks, soldier, count;
    } given[169];
};
#pragma pack(pop)

// --- Spells

struct MSG_RESP_MAGICINFO {
    Head<MSG_RESP_MAGICINFO, 1604> head;
    uint32_t spare[3];
    int32_t seconds;
    int32_t refining;  // the spell that is being improved; below 0: none
    int32_t heldCount;
    int32_t held[10];  // kinds of the spells in stock
    int32_t levelCount;
    struct {
        uint16_t level, spell;  // the level counts from 0
    } levels[238];
};
static_assert(offsetof(MSG_RESP_MAGICINFO, levels) == 72 && sizeof(MSG_RESP_MAGICINFO) == 1024);

struct MSG_RESP_MAGIC {  // 1601: is being refined; 1606: was cooked; 1609: was sold
    Head<MSG_RESP_MAGIC, 1601, 1606, 1609> head;
    int32_t spell;
    int32_t seconds;  // until the spell is refined; only in message 1601
};

inline void RequestUpgradeMagic(int spell) { sendOnce(request(1600, spell)); }
inline void RequestMagicInfo() { send(request(1603)); }
inline void RequestBuyMagicProps(int spell) { sendOnce(request(1605, spell)); }
inline void RequestSpeedUpgradeMagic() { sendOnce(request(1607), {1602}); }
inline void RequestSoldMagicProps(int spell) { send(request(1608, spell)); }
