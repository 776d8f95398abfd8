// Messages about training and dismissing soldiers.
#pragma once

#include "Classes/Net/Message.h"

// 1404 training, 1406 cancelled, 1407 trained, 1417 removed; only 1404 has `seconds` and `count`
struct MSG_RESP_SOLDIER {
    Head<MSG_RESP_SOLDIER, 1404, 1406, 1407, 1417> head;
    int32_t barracks, soldier, seconds;
    uint8_t count;
};

struct MSG_RESP_BUILDSOLDIERINFO {
    Head<MSG_RESP_BUILDSOLDIERINFO, 1409> head;
    int32_t barracks, count;
    struct {
        uint16_t soldier, count;
        int32_t seconds;
    } soldiers[126];
};
static_assert(sizeof(MSG_RESP_BUILDSOLDIERINFO) == 1020);

// The soldiers for one barracks in a batch.
struct SoldierBatchCreate {
    struct Entry {
        uint16_t soldier, count, seconds;
    } soldiers[20];
    uint16_t barracks;
    uint8_t count, spare;
};
static_assert(sizeof(SoldierBatchCreate) == 124);

enum BatchMode : uint8_t { BatchTrains = 0, BatchFinishes = 1 };
constexpr size_t BatchSize = 8;

struct MSG_REQUEST_CREATESOLDIER_BATCH {
    Head<MSG_REQUEST_CREATESOLDIER_BATCH, 1420> head;
    uint32_t sequence;
    SoldierBatchCreate barracks[BatchSize];
    uint8_t count, credits, mode, spare;  // `credits` 1: sparks pay for missing dew; `mode`: a `BatchMode`
};
static_assert(sizeof(MSG_REQUEST_CREATESOLDIER_BATCH) == 1004);

struct MSG_RESP_CREATESOLDIER_BATCH {
    Head<MSG_RESP_CREATESOLDIER_BATCH, 1421> head;
    SoldierBatchCreate barracks[BatchSize];
    int32_t credits;
    uint8_t count, failed, spare, mode;  // `failed` 1: the whole order was refused
};
static_assert(sizeof(MSG_RESP_CREATESOLDIER_BATCH) == 1004);
