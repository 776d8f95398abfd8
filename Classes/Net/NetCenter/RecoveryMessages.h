// Messages about rewards of activities that the player has missed, and can buy back.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

// Activities whose missed rewards the server can offer.
enum MissedActivity : uint8_t {
    MissedDungeons = 0,
    MissedNights = 1,  // on the hedge
    MissedContests = 2,
    MissedLuggage = 3,
    MissedLeague = 4,
};

struct ResourcesBackReward {
    // `activity`: a `MissedActivity`.
    uint8_t activity, missed;  // `missed`: how many missed times the rewards are for
    uint16_t credits;
    ItemInfo item;
    uint32_t money, crystal, honor, keepsakes, merit, blueEssence, redEssence, score;

    // Returns all rewards, or half of each. The item is the last one.
    std::vector<Goods> rewards(bool half) const;
    int price() const;  // the price of all rewards, in sparks
};
static_assert(sizeof(ResourcesBackReward) == 40);

struct MSG_RESP_RESOURCEBACK_INFO {
    Head<MSG_RESP_RESOURCEBACK_INFO, 1671> head;
    uint8_t result, count, spare[2];
    ResourcesBackReward offers[25];
};

struct MSG_RESP_RESOURCEBACK_GET {
    enum Result : int8_t { Given = 0, NoRoom = 1, TooPoor = 2 };  // `NoRoom`: see `bagFull`
    Head<MSG_RESP_RESOURCEBACK_GET, 1673> head;
    int8_t result;
    uint8_t spare[3], activity, more[5];
    uint16_t bagFull;
};
static_assert(sizeof(MSG_RESP_RESOURCEBACK_GET) == 16);

struct MSG_REQUEST_GETRESOURCEBACK {
    Head<MSG_REQUEST_GETRESOURCEBACK, 1672> head;
    uint32_t sequence;
    uint8_t all, activity, spare[2];  // `all` 0: takes half for free
};
