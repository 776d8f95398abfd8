// Messages about training and dismissing soldiers.
#pragma once

#include "Classes/Net/Message.h"

// In all these records, `barracks` is the id of a building, and `soldier` a kind of soldier.

// 1404: new soldiers are in training; 1406: the training of one is cancelled; 1407: one is trained; 1417: a
// trained one is dismissed.
struct MSG_RESP_SOLDIER {
    Head<MSG_RESP_SOLDIER, 1404, 1406, 1407, 1417> head;
    int32_t barracks, soldier;
    // Only in message 1404: how many soldiers, and how long the training of all of them takes.
    int32_t seconds;
    uint8_t count;
};

// The soldiers who are in training in one barracks.
struct MSG_RESP_BUILDSOLDIERINFO {
    Head<MSG_RESP_BUILDSOLDIERINFO, 1409> head;
    int32_t barracks;
    int32_t count;  // of entries in `soldiers`
    struct {
        uint16_t soldier, count;
        int32_t seconds;  // to train all `count` soldiers
    } soldiers[126];
};
static_assert(sizeof(MSG_RESP_BUILDSOLDIERINFO) == 1020);

// The soldiers for one barracks in a batch. A request with `BatchFinishes` names only the barracks.
struct SoldierBatchCreate {
    struct Entry {
        uint16_t soldier, count;
        uint16_t seconds;  // in answers with `BatchTrains`: to train all `count` soldiers
    } soldiers[20];
    uint16_t barracks;
    uint8_t count;  // of entries in `soldiers`
    uint8_t spare;
};
static_assert(sizeof(SoldierBatchCreate) == 124);

// A batch trains soldiers, or finishes the training in its barracks for sparks.
enum BatchMode : uint8_t { BatchTrains = 0, BatchFinishes = 1 };
constexpr size_t BatchSize = 8;  // barracks in one message

struct MSG_REQUEST_CREATESOLDIER_BATCH {
    Head<MSG_REQUEST_CREATESOLDIER_BATCH, 1420> head;
    uint32_t sequence;
    SoldierBatchCreate barracks[BatchSize];
    uint8_t count;    // of entries in `barracks`
    uint8_t credits;  // 1: sparks pay for missing dew
    uint8_t mode;     // a `BatchMode`
    uint8_t spare;
};
static_assert(sizeof(MSG_REQUEST_CREATESOLDIER_BATCH) == 1004);

struct MSG_RESP_CREATESOLDIER_BATCH {
    Head<MSG_RESP_CREATESOLDIER_BATCH, 1421> head;
    SoldierBatchCreate barracks[BatchSize];
    int32_t credits;  // with `BatchFinishes`: its price in sparks
    uint8_t count;    // of entries in `barracks`
    uint8_t failed;   // 1: the whole order was refused
    uint8_t spare;
    uint8_t mode;  // a `BatchMode`
};
static_assert(sizeof(MSG_RESP_CREATESOLDIER_BATCH) == 1004);
