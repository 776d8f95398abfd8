// Messages about rewards of activities that the player has missed. He gets half of them for free, or all for
// sparks. Request 1670, which has no values, asks for the list.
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

enum MissedShare { HalfForFree, AllForSparks };

struct ResourcesBackReward {
    uint8_t activity;  // a `MissedActivity`
    uint8_t missed;    // for how many missed times the player gets the rewards
    uint16_t credits;
    ItemInfo item;
    uint32_t money, crystal, honor, keepsakes, merit, blueEssence, redEssence, score;

    // These functions are defined in Classes/Logic/Recovery. `rewards` returns all rewards, or half of each,
    // with the item at the end.
    std::vector<Goods> rewards(MissedShare share) const;
    int price() const;  // the price of all rewards, in sparks
};
static_assert(sizeof(ResourcesBackReward) == 40);

struct MSG_RESP_RESOURCEBACK_INFO {
    Head<MSG_RESP_RESOURCEBACK_INFO, 1671> head;
    uint8_t result, count, spare[2];  // a `result` other than 0: there is no list
    ResourcesBackReward offers[25];
};

struct MSG_RESP_RESOURCEBACK_GET {
    enum Result : int8_t { Given = 0, NoRoom = 1, TooPoor = 2 };
    Head<MSG_RESP_RESOURCEBACK_GET, 1673> head;
    int8_t result;
    uint8_t spare5[3], activity, spare9[5];
    uint16_t bagFull;  // only for `NoRoom`; 0: the stores are full, not the bag
};
static_assert(sizeof(MSG_RESP_RESOURCEBACK_GET) == 16);

struct MSG_REQUEST_GETRESOURCEBACK {
    Head<MSG_REQUEST_GETRESOURCEBACK, 1672> head;
    uint32_t sequence;
    uint8_t all, activity, spare[2];  // `all`: a `MissedShare`
};
