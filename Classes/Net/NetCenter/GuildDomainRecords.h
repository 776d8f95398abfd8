// Answers and news about a guild's domain: its buildings, the buffs for its members, its welfare house, its
// shop, its heroes, and the nights on which it is attacked. The requests are in GuildDomainMessages.h.
#pragma once

#include <cstddef>
#include <cstdint>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Net/GuildRecords.h"

// --- Buildings. Their `id` is their number in the domain; requests call it `building`

// Messages count the kinds of a domain's buildings from 1. In the tables, these have the ids of `ClubHouses`,
// which follow those of town buildings.
constexpr int domainKind(int baseId) { return baseId - LastHomeBuilding; }
constexpr uint16_t domainBaseId(int kind) { return uint16_t(LastHomeBuilding + kind); }

// A building.
struct MSG_RESP_DOMAIN_BUILDINFO_TEMP {
    int32_t seconds;  // until the work on it is finished; 0: there is none
    uint16_t x, y;
    uint16_t id;
    uint8_t kind;
    uint8_t level;   // counts from 0; 255 during its first construction
    uint16_t value;  // on a porch the id of its hero, or 0; otherwise the amount that the building stores
    uint8_t unused14[2];

    uint16_t baseId() const { return domainBaseId(kind); }
};
static_assert(sizeof(MSG_RESP_DOMAIN_BUILDINFO_TEMP) == 16);

// What was done to buildings. `DomainUpgraded`: also for new ones, and when work on a building begins.
enum DomainOperation : uint8_t { DomainMoved = 0, DomainUpgraded = 2, DomainHeroPlaced = 5 };

// All buildings of the domain, for a member who enters it.
struct MSG_RESP_DOMAIN_BUILDINFO {
    Head<MSG_RESP_DOMAIN_BUILDINFO, 3504> head;
    int16_t last;  // 1: the last part of the list
    int16_t count;
    MSG_RESP_DOMAIN_BUILDINFO_TEMP buildings[60];
    int64_t userId;  // the member
};
static_assert(sizeof(MSG_RESP_DOMAIN_BUILDINFO) == 976);

// Buildings that have changed. The sample servers send the guild's news `DomainBuilding` instead.
struct MSG_RESP_DOMAIN_OPERATEBUILD {
    Head<MSG_RESP_DOMAIN_OPERATEBUILD, 3503> head;
    MSG_RESP_DOMAIN_BUILDINFO_TEMP buildings[60];
    uint8_t unused964;
    uint8_t operation;  // a `DomainOperation`
    uint8_t count;
    uint8_t unused967;
};
static_assert(sizeof(MSG_RESP_DOMAIN_OPERATEBUILD) == 968);

// Buildings that a member has moved or upgraded together, and the guild's wealth afterwards.
struct MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST {
    Head<MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST, 3536> head;
    uint8_t unused4[4];
    int64_t userId;     // the member
    int32_t wealth;     // the guild's wealth after the change
    uint8_t count;      // 0: only the wealth has changed
    uint8_t operation;  // `DomainMoved` or `DomainUpgraded`
    uint8_t unused22[2];
    struct Entry {
        int32_t id;  // this and the others: as in MSG_RESP_DOMAIN_BUILDINFO_TEMP
        uint16_t x, y;
        uint8_t level;
        uint8_t kind;
        uint8_t unused10[2];
    } buildings[60];
};
static_assert(sizeof(MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST) == 744);

// --- Buffs. Each level of a buff has an id of its own: its row of `T_BuffInfo`

// The buffs that the player has bought for himself.
struct MSG_RESP_DOMAIN_BUFFERINFO {
    static constexpr size_t MostBuffs = 2;  // that a member can have at once; the list has more places

    Head<MSG_RESP_DOMAIN_BUFFERINFO, 3514> head;
    struct Buff {
        int32_t id, seconds;  // `seconds`: until the buff ends
    } buffs[4];
    uint8_t count;
    uint8_t unused37[3];
};
static_assert(sizeof(MSG_RESP_DOMAIN_BUFFERINFO) == 40);

// The player has bought or cancelled a buff.
struct MSG_RESP_DOMAIN_BUY_BUFFER {
    enum Result : uint8_t { Done = 0, Refused = 1 };

    Head<MSG_RESP_DOMAIN_BUY_BUFFER, 3513> head;
    uint8_t unused4[12];
    uint8_t silent;  // 1: the player isn't told the result
    uint8_t result;
    uint8_t unused18[2];
};

// Answers the leader who has raised a buff's level. All members get the guild's news `BuffRaised`.
struct MSG_RESP_DOMAIN_BUFFER_UPGRADE {
    Head<MSG_RESP_DOMAIN_BUFFER_UPGRADE, 3509> head;
    uint8_t result;  // 0: done
    uint8_t unused5[3];
};

// The player's buffs for a battle that begins.
struct MSG_RESP_DOMAIN_BATTLE_BUFFER {
    Head<MSG_RESP_DOMAIN_BATTLE_BUFFER, 3526> head;
    uint32_t buffs[5];
    int32_t count;
};
static_assert(sizeof(MSG_RESP_DOMAIN_BATTLE_BUFFER) == 28);

// --- Welfare: chests for which all members work, gifts that members leave for each other (here "red
// packets"), and the members' daily pay (here "salary")

enum WelfareKind : uint8_t { WelfareChests = 0, WelfareRedPacket = 1 };

// A chest that waits for a member.
struct DomainChest {
    static constexpr uint8_t Kinds = 3;
    static constexpr size_t MostWaiting = 20;  // most chests that can wait for a member

    uint32_t seconds;  // until it disappears
    uint16_t id;
    uint8_t kind;  // a row of `DomainWelfareChestsInfo`, from 1 to `Kinds`
    uint8_t unused7;
};

// The guild's progress, and the chests that wait for the player.
struct MSG_RESP_DOMAIN_GUILDCHEST {
    Head<MSG_RESP_DOMAIN_GUILDCHEST, 3518> head;
    uint16_t chestsToday;  // how many chests the guild has earned today
    uint16_t progress;     // the members' activity towards the next chest
    uint8_t unused8[8];
    uint32_t coolDown;  // seconds until the player can work for the next chest
    uint8_t level;      // a row of `DomainWelfareChestsInfo`: the activity that the next chest needs
    uint8_t percent;    // `progress` as a share of that activity
    uint8_t count;
    uint8_t unused23;
    DomainChest chests[120];
};
static_assert(offsetof(MSG_RESP_DOMAIN_GUILDCHEST, chests) == 24);

// A gift. Each member can take one share of it.
struct MSG_RESP_DOMAIN_REDPACKET_TEMP {
    int32_t seconds;  // until it disappears
    uint16_t id;
    uint8_t gift;    // its kind: a row of `DomainWelfareGiftsInfo`
    uint8_t shares;  // how many are left
    char sender[32];
    uint8_t taken;  // 1: the player has taken his share
    uint8_t unused41[3];
};
static_assert(sizeof(MSG_RESP_DOMAIN_REDPACKET_TEMP) == 44);

struct MSG_RESP_DOMAIN_REDPACKET {
    Head<MSG_RESP_DOMAIN_REDPACKET, 3519> head;
    uint8_t count;
    uint8_t last;  // 1: the last part of the list
    uint8_t unused6[10];
    MSG_RESP_DOMAIN_REDPACKET_TEMP packets[22];
};
static_assert(offsetof(MSG_RESP_DOMAIN_REDPACKET, packets) == 16);

// The player has taken his chests, or his share of a gift.
struct MSG_RESP_DOMAIN_GAINWELFARE {
    // `Gone` and `AlsoGone` mean the same: others have taken everything.
    enum Result : uint8_t { Done = 0, HadIt = 1, Gone = 2, BagFull = 3, AlsoGone = 4 };

    Head<MSG_RESP_DOMAIN_GAINWELFARE, 3521> head;
    uint16_t amount;  // for a gift: sparks in the player's share
    uint16_t packet;  // for a gift: its id
    uint8_t unused8[8];
    uint8_t kind;  // a `WelfareKind`
    uint8_t result;
    uint8_t unused18[2];
};

// The members who have taken a share of a gift. Its id isn't repeated here.
struct MSG_RESP_DOMAIN_REDPACKET_RECORD {
    Head<MSG_RESP_DOMAIN_REDPACKET_RECORD, 3523> head;
    uint8_t count;
    uint8_t unused5[11];
    struct Taker {
        uint16_t amount;  // sparks
        char name[32];
    } takers[29];
};
static_assert(offsetof(MSG_RESP_DOMAIN_REDPACKET_RECORD, takers) == 16);

// A page of the ranking of members by what they have done for the chests.
struct MSG_RESP_DOMAIN_CHEST_RANK {
    Head<MSG_RESP_DOMAIN_CHEST_RANK, 3525> head;
    int32_t page;  // from 0
    uint8_t unused8[8];
    uint8_t valid;      // 0: there is no ranking
    uint8_t total;      // how many members are ranked, on all pages
    uint16_t ownValue;  // the player's activity
    uint16_t ownRank;   // from 1; 0: the player isn't ranked
    uint8_t unused22[6];
    struct Entry {
        uint16_t value;  // the member's activity
        char name[32];
    } entries[10];
};
static_assert(sizeof(MSG_RESP_DOMAIN_CHEST_RANK) == 368);

// The guild has earned another chest, and the player gets one.
struct MSG_RESP_DOMAIN_BROADCAST {
    static constexpr uint8_t ChestCame = 1;

    Head<MSG_RESP_DOMAIN_BROADCAST, 3527> head;
    uint8_t unused4[4];
    uint16_t progress;  // this, `percent` and `level`: as in MSG_RESP_DOMAIN_GUILDCHEST
    uint8_t kind;       // `ChestCame`; the game ignores others
    uint8_t unused11;
    uint8_t percent;
    uint8_t level;
    uint8_t unused14[2];
    DomainChest chest;
};
static_assert(sizeof(MSG_RESP_DOMAIN_BROADCAST) == 24);

// The salary that the player can collect, and the next one.
struct MSG_RESP_GUILD_SALARY_INFO {
    enum Currency : uint8_t { Thanks = 1, Receipts = 2, Ribbons = 3, Sparks = 4 };

    Head<MSG_RESP_GUILD_SALARY_INFO, 2352> head;
    int32_t seconds;  // until the next salary
    uint8_t unused8[8];
    int32_t amount;      // the amount that can be collected now; 0: none
    int32_t nextAmount;  // the next salary, without bonuses
    uint8_t unused24[2];
    uint16_t activePercent;  // added to the salary for the guild's activity
    uint8_t unused28[2];
    uint16_t personalPercent;  // added to the salary for the player's own activity
    uint8_t open;              // 1: there are salaries, and `seconds` is valid
    uint8_t finished;          // 1: no further salary today
    uint8_t unused34;
    uint8_t reward, nextReward;  // the `Currency` of `amount` and of `nextAmount`
    uint8_t unused37;
    uint16_t activePercentNow, personalPercentNow;  // the two bonuses that `amount` contains
    uint8_t unused42[14];
};
static_assert(sizeof(MSG_RESP_GUILD_SALARY_INFO) == 56);

struct MSG_RESP_GUILD_SALARY_REWARD {
    Head<MSG_RESP_GUILD_SALARY_REWARD, 2354> head;
    uint8_t unused4[12];
    uint8_t result;  // 0: done
    uint8_t unused17[3];
};

// --- The shop

// What the player has bought today.
struct MSG_RESP_GUILD_SHOP_DB {
    Head<MSG_RESP_GUILD_SHOP_DB, 3531> head;
    uint8_t unused4[2];
    int16_t count;
    uint8_t unused8[8];
    struct Bought {
        uint16_t good;   // a row of `T_Consortia_Good_Info`
        uint16_t times;  // how many he has bought
    } goods[252];
};
static_assert(offsetof(MSG_RESP_GUILD_SHOP_DB, goods) == 16);

struct MSG_RESP_GUILD_SHOP_BUY {
    enum Result : uint16_t { Done = 0, TooPoor = 3 };

    Head<MSG_RESP_GUILD_SHOP_BUY, 3532> head;
    uint16_t result;
    uint16_t good;
    uint8_t unused8[10];
    uint16_t times;  // how many of this good the player has bought today, including this purchase
};
static_assert(sizeof(MSG_RESP_GUILD_SHOP_BUY) == 20);

// --- Heroes of the guild, and the donations with which members make them stronger

// What a member can donate today.
struct MSG_RESP_GUILD_DONATE_LIST {
    Head<MSG_RESP_GUILD_DONATE_LIST, 3537> head;
    uint8_t unused4[15];
    uint8_t count;
    uint16_t choices[3];  // rows of `GuildDonateSingleConfig`
    uint8_t unused26[6];
};
static_assert(sizeof(MSG_RESP_GUILD_DONATE_LIST) == 32 &&
              offsetof(MSG_RESP_GUILD_DONATE_LIST, choices) == 20);

// What a donation raises: the hero's level, his skill, or his points for the next star.
enum GuildDonation : uint8_t { DonateExp = 0, DonateSkill = 1, DonateStar = 2 };

struct MSG_RESP_GUILD_DONATE {
    Head<MSG_RESP_GUILD_DONATE, 3539> head;
    uint8_t result;  // 0: done
    uint8_t kind;    // a `GuildDonation`
    uint8_t unused6;
    uint8_t times;  // how many times the donation was counted
};

struct MSG_RESP_GUILD_DONATE_NUM {
    Head<MSG_RESP_GUILD_DONATE_NUM, 3541> head;
    uint16_t left;  // how often the player can still donate
    uint8_t unused6[2];
    int32_t seconds;  // until the player has all donations again
};
static_assert(sizeof(MSG_RESP_GUILD_DONATE_NUM) == 12);

// All heroes of the guild.
struct MSG_RESP_GUILD_HERO_INFO {
    Head<MSG_RESP_GUILD_HERO_INFO, 3550> head;
    int16_t count;
    uint8_t unused6[10];
    MSG_RESP_GUILD_HERO_INFO_TEMP heroes[42];
};
static_assert(sizeof(MSG_RESP_GUILD_HERO_INFO) == 1024);

// --- The defence. Its levels are the nights on which the domain is attacked, from 1. All data of a battle
// arrive before `MSG_RESP_GUILD_DEFEND`, which starts it, and its video contains the same messages.

struct MSG_RESP_GUILD_DEFEND {
    Head<MSG_RESP_GUILD_DEFEND, 3552> head;
    uint8_t unused4[16];
    uint32_t seed;   // of the battle's random numbers
    uint32_t video;  // the video's id on the server
    uint8_t unused28[4];
    uint8_t result;  // 0: the battle begins
    uint8_t unused33[7];
};

struct MSG_RESP_GUILD_DEFEND_BUILD {
    Head<MSG_RESP_GUILD_DEFEND_BUILD, 3553> head;
    uint8_t unused4[2];
    int16_t count;
    uint8_t unused8[8];
    MSG_RESP_DOMAIN_BUILDINFO_TEMP buildings[60];
};

struct MSG_GUILD_HERO_BATTLE_INFO {  // a hero of the guild who defends the domain
    uint16_t id, kind, talent;
    uint8_t unused6[2];
    uint8_t level, skillLevel;
};
struct MSG_RESP_GUILD_DEFEND_HERO {
    Head<MSG_RESP_GUILD_DEFEND_HERO, 3554> head;
    int16_t count;
    uint8_t unused6[10];
    MSG_GUILD_HERO_BATTLE_INFO heroes[10];
    uint8_t unused116[4];
};

struct GuildDefendMonsterSoldier {
    uint16_t id;  // the kind of soldier
    uint8_t level, count;
};
struct MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER {
    Head<MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER, 3555> head;
    uint8_t count;
    uint8_t unused5;
    struct Group {
        uint16_t frame;  // when these monsters enter, in frames since the beginning (30 a second)
        uint8_t count;
        uint8_t unused3;
        GuildDefendMonsterSoldier monsters[10];
    } groups[8];
};

struct GuildDefendMonsterHero {
    uint16_t kind, talent;
    uint16_t firstId;  // id of the first of `count` heroes; the others have the next numbers
    uint8_t level, skillLevel, count;
    uint8_t unused9;
};
struct MSG_RESP_GUILD_DEFEND_MONSTER_HERO {
    Head<MSG_RESP_GUILD_DEFEND_MONSTER_HERO, 3556> head;
    uint8_t count;
    uint8_t unused5;
    struct Group {
        uint16_t frame;  // as in MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER
        uint8_t count;
        uint8_t unused3;
        GuildDefendMonsterHero monsters[10];
    } groups[8];
};

struct MSG_RESP_GUILD_DEFEND_RESULT {
    Head<MSG_RESP_GUILD_DEFEND_RESULT, 3559> head;
    uint8_t unused4[28];
    uint8_t win;  // 1: the guild has won
    uint8_t unused33[7];
};
static_assert(sizeof(MSG_RESP_GUILD_DEFEND) == 40 && sizeof(MSG_RESP_GUILD_DEFEND_BUILD) == 976 &&
              sizeof(MSG_RESP_GUILD_DEFEND_HERO) == 120 &&
              sizeof(MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER) == 358 &&
              sizeof(MSG_RESP_GUILD_DEFEND_MONSTER_HERO) == 838 &&
              sizeof(MSG_RESP_GUILD_DEFEND_RESULT) == 40);

// The rewards of a level: one a day, and one for the guild's first victory.
enum GuildDefendReward : uint8_t { DefendDaily = 0, DefendFirstPass = 1 };

struct MSG_RESP_GUILD_DEFEND_GET_REWARD {
    Head<MSG_RESP_GUILD_DEFEND_GET_REWARD, 3558> head;
    int32_t level;
    uint8_t unused8[32];
    uint8_t kind;    // a `GuildDefendReward`
    uint8_t result;  // 0: done
    uint8_t unused42[2];
};
static_assert(sizeof(MSG_RESP_GUILD_DEFEND_GET_REWARD) == 44);
