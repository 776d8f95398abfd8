// Requests of members about their guild's domain. The answers are in GuildDomainRecords.h.
#pragma once

#include <vector>

#include "Classes/Net/NetCenter/GuildDomainRecords.h"

// --- Records of the requests. `userId` and `guildId` are the player and his guild. `building`, `hero` and
// `buff` are ids, as in the answers

struct DomainRequest {
    // 2351: requests the state of the daily pay; 2353: collects it; 3501: requests the buildings; 3508:
    // raises a buff's level; 3517: requests the gifts; 3534: asks whether the work on a building is finished.
    Head<DomainRequest, 2351, 2353, 3501, 3508, 3517, 3534> head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    int32_t target;  // 3508: the buff; 3534: the building; others: 0
};
struct DomainChoice {
    // 3512: buys or cancels a buff; 3520: takes the chests, or a share of a gift; 3522: requests who has
    // taken shares of a gift; 3542: gives a hero his next star; 3544: recruits a hero.
    Head<DomainChoice, 3512, 3520, 3522, 3542, 3544> head;
    uint32_t sequence;
    int64_t userId;  // this and `guildId` are 0 in 3542 and 3544
    int32_t guildId;
    uint16_t target;  // the buff, gift or hero; 0 for chests; 3544: the hero's `T_HeroInfo::Mark`
    uint8_t kind;     // 3512: a `DomainBuffAction`; 3520: a `WelfareKind`
    uint8_t unused23;
};
struct DomainLongRequest {
    // 3516: requests the chests; 3533: finishes the work on a building at once; 3551: begins a defence.
    Head<DomainLongRequest, 3516, 3533, 3551> head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    uint8_t unused20[4];
    int32_t value;  // 3533: the building; 3551: the level of the defence
    uint8_t unused28[4];
};
static_assert(sizeof(DomainRequest) == 24 && sizeof(DomainChoice) == 24 && sizeof(DomainLongRequest) == 32);

struct MSG_REQUEST_DOMAIN_MOVEBUILD {
    Head<MSG_REQUEST_DOMAIN_MOVEBUILD, 3502> head;
    uint32_t sequence;
    int32_t guildId;
    uint8_t unused12[4];
    int32_t building;
    uint16_t x, y;
    int64_t userId;
};
struct MSG_REQUEST_DOMAIN_CREATEBUILD {  // also upgrades a building
    static constexpr int32_t New = -1;

    Head<MSG_REQUEST_DOMAIN_CREATEBUILD, 3505> head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    uint8_t unused20[4];
    int32_t kind;      // as `domainKind` returns it
    int32_t building;  // the one to upgrade, or `New`
    uint16_t x, y;
    uint8_t unused36[4];
};
static_assert(sizeof(MSG_REQUEST_DOMAIN_MOVEBUILD) == 32 && sizeof(MSG_REQUEST_DOMAIN_CREATEBUILD) == 40);

struct DomainPlace {
    int32_t building;
    uint16_t x, y;  // its new position; not used for upgrades
    uint8_t unused8[4];
};
struct MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE {  // moves or upgrades several buildings
    Head<MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE, 3535> head;
    uint32_t sequence;
    uint8_t unused8[16];
    uint8_t kind;  // `DomainMoved` or `DomainUpgraded`
    uint8_t count;
    uint8_t page, pages;  // `page` counts from 1
    DomainPlace buildings[60];
    uint8_t unused748[4];
};
static_assert(sizeof(MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE) == 752);

struct MSG_REQUEST_DOMAIN_CHEST_RANK {
    Head<MSG_REQUEST_DOMAIN_CHEST_RANK, 3524> head;
    uint32_t sequence;
    int64_t userId;
    int32_t page;
    int32_t guildId;
};
static_assert(sizeof(MSG_REQUEST_DOMAIN_CHEST_RANK) == 24);

struct MSG_REQUEST_GUILD_SHOP_BUY {
    Head<MSG_REQUEST_GUILD_SHOP_BUY, 3530> head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    uint16_t good;
    uint8_t unused22[2];
    uint16_t count;
    uint8_t unused26[6];
};
struct MSG_REQUEST_GUILD_DONATE {
    Head<MSG_REQUEST_GUILD_DONATE, 3538> head;
    uint32_t sequence;
    uint8_t unused8[12];
    uint16_t hero;
    uint16_t value;  // a row of `GuildDonateSingleConfig`; for `DonateStar` the hero's level
    uint8_t one;     // always 1
    uint8_t kind;    // a `GuildDonation`
    uint8_t unused26[6];
};
struct MSG_REQUEST_SET_GUILD_HERO_BASE {
    static constexpr int32_t Nobody = -1;

    Head<MSG_REQUEST_SET_GUILD_HERO_BASE, 3560> head;
    uint32_t sequence;
    uint8_t unused8[12];
    int32_t building;
    int32_t hero;  // id of the hero, or `Nobody`
    uint8_t unused28[4];
};
static_assert(sizeof(MSG_REQUEST_GUILD_SHOP_BUY) == 32 && sizeof(MSG_REQUEST_GUILD_DONATE) == 32 &&
              sizeof(MSG_REQUEST_SET_GUILD_HERO_BASE) == 32);

struct MSG_REQUEST_GUILD_DEFEND_GET_REWARD {
    Head<MSG_REQUEST_GUILD_DEFEND_GET_REWARD, 3557> head;
    uint32_t sequence;
    int32_t level;
    uint8_t kind;  // a `GuildDefendReward`
    uint8_t unused13[3];
};
static_assert(sizeof(MSG_REQUEST_GUILD_DEFEND_GET_REWARD) == 16);

// --- Buildings and buffs

void RequestDomainBuildingInfo(int32_t guildId);
void RequestDomainMovebuild(int32_t building, uint16_t x, uint16_t y);
// Upgrades a building, or builds a new one if `building` is `MSG_REQUEST_DOMAIN_CREATEBUILD::New`. `kind`: as
// `domainKind` returns it.
void RequestDomainCreateBuild(int32_t kind, int32_t building, uint16_t x, uint16_t y);
void RequestDomainSpeedBuilding(int32_t building);  // finishes the work on the building at once
void RequestDomainCheckBuilding(int32_t building);  // asks whether the work on the building is finished
// Moves or upgrades buildings. Sends the list in as many messages as it needs.
void RequestDomainBuildBatchUpdate(DomainOperation operation, const std::vector<DomainPlace>& buildings);

void RequestDomainBuffUpgrade(int32_t buff);  // raises the buff to the next level, for all members
enum DomainBuffAction : uint8_t { BuyDomainBuff = 0, CancelDomainBuff = 1 };
// Buys or cancels a buff for the player himself.
void RequestDomainBuyBuffer(int32_t buff, DomainBuffAction action);

// --- Welfare

void RequestDomainWelfareInfo();                                   // requests the chests
void RequestDomainRedPacketInfo();                                 // requests the gifts
void RequestDomainGainWelfare(uint16_t target, WelfareKind kind);  // `target`: a gift's id; 0 for the chests
void RequestDomainRedPacketRecord(uint16_t packet);                // requests who has taken shares of a gift
void RequestDomainChestRank(int32_t page);                         // from 0
void RequestDomainGuildSalaryInfo();
void RequestDomainGuildSalaryReward();  // collects the pay

// --- Shop, heroes and defence

void RequestGuildShopBuy(int32_t guildId, uint16_t good, uint16_t count);
// `value`: a row of `GuildDonateSingleConfig`; for `DonateStar` the hero's level. Returns false if the
// request was refused, mostly because an equal one still waits for its answer.
bool RequestGuildDonate(GuildDonation kind, uint16_t hero, uint16_t value);
void RequestGuildHeroStar(uint16_t hero);      // gives the hero his next star
void RequestGuildHeroChange(uint16_t family);  // recruits the hero with this `T_HeroInfo::Mark`
// Posts a hero on a porch. `MSG_REQUEST_SET_GUILD_HERO_BASE::Nobody` leaves it empty.
void RequestSetGuildHeroBase(int32_t building, int32_t hero);
void RequestGuildDefend(int32_t level);
void RequestGuildDefendGetReward(int32_t level, GuildDefendReward kind);
