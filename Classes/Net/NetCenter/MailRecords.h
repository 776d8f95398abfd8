// Messages about mail: reports of battles, parcels, and announcements.
#pragma once

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/Message.h"

struct MSG_RESP_EMAILINFO_TEMP {  // a report of an attack on the player's town
    static constexpr uint8_t Friendly = 10;

    char unused0[32];
    char name[32];   // of the other player
    int64_t age;     // seconds
    int64_t userId;  // of the other player
    int32_t id;
    int32_t money;  // robbed from the player
    uint8_t unused88[12];
    int32_t crystal;  // robbed from the player
    uint32_t video;   // its id on the server; 0: none
    uint8_t kind;     // `Friendly`, or another number for an attack
    uint8_t seen;     // 0: new
    uint8_t result;   // the attacker's stars and percentage; see `starsOf` (SharedRules.h)
    uint8_t spare;
};
static_assert(sizeof(MSG_RESP_EMAILINFO_TEMP) == 112);

struct MSG_RESP_GOODSEMAILINFO_TEMP {  // a parcel
    enum Kind : uint8_t { Resources = 4, HeroItself = 5, Item = 6, HeroChips = 8, Pet = 9 };
    static constexpr E_RewardType ResourceTypes[] = {RewardMoney, RewardCrystal, RewardHonor, RewardKeepsakes,
                                                     RewardCredits};

    // The text of the mail. In a parcel with an item, it can be a single byte from 1 to 3 instead, which
    // stands for a text of the game (see `commentOf` in ParcelPage.cpp).
    char comment[256];
    uint32_t time;  // when it was sent, in seconds since 1970
    int32_t id;
    // For resources: an amount of each of `ResourceTypes`. Otherwise `values[0]` is the id of the item, hero
    // or pet in the tables, and `values[4]` the count.
    int32_t values[5];
    uint8_t kind;
    uint8_t spare[3];

    uint16_t goodsId() const { return uint16_t(values[0]); }
    int32_t count() const { return values[4]; }
    void setGoods(int32_t id, int32_t amount) { values[0] = id, values[4] = amount; }
    // Returns the first resource of a parcel that contains some; its type is 0 if it is empty.
    Goods resource() const {
        for (size_t i = 0; i < std::size(values); ++i)
            if (values[i] > 0) return {ResourceTypes[i], 0, values[i]};
        return {};
    }
};
static_assert(sizeof(MSG_RESP_GOODSEMAILINFO_TEMP) == 288);

struct MSG_RESP_NOTICEEMAIL_TEMP {  // an announcement
    char text[256];
    int32_t id;
    uint8_t unused[8];
};
static_assert(sizeof(MSG_RESP_NOTICEEMAIL_TEMP) == 268);

// What was in a parcel.
struct MailReward {
    enum Type : uint8_t {  // other numbers of `E_RewardType` are resources
        Item = RewardItem,
        HeroSoul = RewardHeroSoul,
        AwakenedHero = RewardHero,
        Pet = RewardPet
    };

    int32_t count;
    uint16_t id;
    uint8_t type;
    uint8_t spare;
};
static_assert(sizeof(MailReward) == 8);

struct MSG_RESP_EMAILINFO {
    Head<MSG_RESP_EMAILINFO, 1103> head;
    uint8_t page, count;
    uint16_t total;  // of all pages
    MSG_RESP_EMAILINFO_TEMP mails[9];
};
static_assert(sizeof(MSG_RESP_EMAILINFO) == 1016);

struct MSG_RESP_READEMAIL {
    Head<MSG_RESP_READEMAIL, 1106> head;
    int32_t id;
    char units[1016];  // the losses of both sides; FallenList.h describes the format
};

struct MSG_RESP_EMAILGOODS {
    enum Result : uint32_t { Taken = 0, NoHeroPlace = 1, Gone = 2, NotNow = 3, BagFull = 4 };
    Head<MSG_RESP_EMAILGOODS, 1108> head;
    uint32_t result;
    int32_t id;
};

struct MSG_RESP_NEWEMAILNOTICE {
    Head<MSG_RESP_NEWEMAILNOTICE, 1112> head;
    uint32_t count;  // how many reports are new
};

struct MSG_RESP_BATTLEEMAILNOTICE {  // attacks about which the player hasn't been told yet
    Head<MSG_RESP_BATTLEEMAILNOTICE, 1114> head;
    int32_t count;
    struct {
        char name[32];
        int32_t battlePower;
        int32_t age;  // seconds
    } attacks[10];
};
static_assert(sizeof(MSG_RESP_BATTLEEMAILNOTICE) == 408);

struct MSG_RESP_NOTICEEMAIL {
    Head<MSG_RESP_NOTICEEMAIL, 1116> head;
    int32_t count;
    MSG_RESP_NOTICEEMAIL_TEMP notices[3];
};

struct MSG_RESP_GOODSEMAILINFO {
    Head<MSG_RESP_GOODSEMAILINFO, 1118> head;
    uint8_t unused, count;
    uint16_t total;  // the player's parcels, also those in other messages
    MSG_RESP_GOODSEMAILINFO_TEMP mails[3];
};
static_assert(sizeof(MSG_RESP_GOODSEMAILINFO) == 872);

#pragma pack(push, 1)
struct MSG_RESP_AUTO_EMAILGOODS {
    enum Result : uint8_t { Taken = 0, NothingTaken = 1 };
    Head<MSG_RESP_AUTO_EMAILGOODS, 1133> head;
    int32_t taken[60];  // ids of the parcels
    MailReward rewards[60];
    uint8_t rewardCount, takenCount;
    uint8_t result;
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_AUTO_EMAILGOODS) == 727);
