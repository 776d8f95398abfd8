// Messages about line-ups of heroes.
#pragma once

#include <cstddef>
#include <cstdint>

#include "Classes/Net/Message.h"

constexpr size_t LineupCells = 9;
constexpr uint8_t HomeTeam = 1;  // the number of the line-up for the sand table

struct LineupPlace {
    uint8_t hero;
    uint8_t position;  // the cell, from 0
    uint16_t spare;
};

struct MSG_REQUEST_SETHEROLINEUP {
    Head<MSG_REQUEST_SETHEROLINEUP, 1526> head;
    uint32_t sequence;
    uint8_t team, count;  // `team`: `HomeTeam`
    LineupPlace places[20];
    uint16_t spare90;
};
static_assert(sizeof(MSG_REQUEST_SETHEROLINEUP) == 92);

struct MSG_RESP_SETHEROLINEUP {
    enum Result : uint8_t { Saved = 0 };  // all other values are refusals
    Head<MSG_RESP_SETHEROLINEUP, 1527> head;
    uint8_t result;
    uint8_t team, count, spare;
    LineupPlace places[20];
};
static_assert(sizeof(MSG_RESP_SETHEROLINEUP) == 88);

struct MSG_REQUEST_UNCHARTED_SAVE_LINEUP {
    Head<MSG_REQUEST_UNCHARTED_SAVE_LINEUP, 3805> head;
    uint32_t sequence;
    int64_t userId;
    uint8_t count, spare17;
    struct {
        uint16_t hero, position;  // `position`: the cell, from 1
    } places[LineupCells];
    uint16_t spare54;
};
static_assert(sizeof(MSG_REQUEST_UNCHARTED_SAVE_LINEUP) == 56);

struct MSG_RESP_UNCHARTED_SYNC_LINEUP {
    Head<MSG_RESP_UNCHARTED_SYNC_LINEUP, 3806> head;
    uint8_t spare4[44];
    struct {
        uint8_t spare[8];
        int16_t hero;
        uint8_t spare10[3];
        uint8_t position;  // the cell, from 1
        uint8_t spare14[62];
    } places[LineupCells];
    uint8_t count, spare733[3];
};
static_assert(sizeof(MSG_RESP_UNCHARTED_SYNC_LINEUP) == 736);

// Further values of heroes, for the league, line-ups and verses. 1535: for the heroes of `ChoosePlayer`, the
// player who is visited or attacked; 1560: for the player's own heroes.
struct MSG_RESP_EXTENDHEROINFOEX {
    Head<MSG_RESP_EXTENDHEROINFOEX, 1535, 1560> head;
    uint8_t withLineups;  // 1: all line-ups have arrived, and can be read from the heroes
    uint8_t spare5[10];
    uint8_t count;
    struct {
        // `fallen`: 1 if the hero is dead in the league. `lineup`: his cell in the line-up for the sand
        // table, from 1; 0: none.
        uint8_t hero, fallen, lineup, inscriptionLevel;
        uint16_t inscriptions[4];  // if the hero has a rune, it is the first entry
    } heroes[80];
    int64_t userId;  // read only from message 1560
};
static_assert(offsetof(MSG_RESP_EXTENDHEROINFOEX, userId) == 976);
