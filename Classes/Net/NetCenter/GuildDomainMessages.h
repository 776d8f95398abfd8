// Requests of members about their guild's domain.
#pragma once

#include <vector>

#include "Classes/Net/GuildDomainRecords.h"

// --- Records of the requests

struct DomainRequest {  // messages 2351, 2353, 3501, 3508, 3517, 3534
    MsgHead head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    int32_t target;  // 3508: a buff; 3534: a building; others: 0
};
struct DomainChoice {  // messages 3512, 3520, 3522, 3542, 3544
    MsgHead head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    uint16_t target;  // a buff, a present or a hero; 0 for chests
    uint8_t kind;     // 3512: a `DomainBuffAction`; 3520: a `WelfareKind`
    uint8_t unused23;
};
// `value`: the building that is finished at once (3533), or the level of the defence (3551).
struct DomainLongRequest {
    Head<DomainLongRequest, 3516, 3533, 3551> head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    uint8_t unused20[4];
    int32_t value;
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
struct MSG_REQUEST_DOMAIN_CREATEBUILD {
    static constexpr int32_t New = -1;

    Head<MSG_REQUEST_DOMAIN_CREATEBUILD, 3505> head;
    uint32_t sequence;
    int64_t userId;
    int32_t guildId;
    uint8_t unused20[4];
    int32_t kind;
    int32_t building;  // id of the building, or `New`
    uint16_t x, y;
    uint8_t unused36[4];
};
static_assert(sizeof(MSG_REQUEST_DOMAIN_MOVEBUILD) == 32 && sizeof(MSG_REQUEST_DOMAIN_CREATEBUILD) == 40);

struct DomainPlace {
    int32_t building;
    uint16_t x, y;
    uint8_t unused8[4];
};
struct MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE {
    Head<MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE, 3535> head;
    uint32_t sequence;
    uint8_t unused8[16];
    uint8_t kind;  // DomainMoved or DomainUpgraded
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
    uint16_t value;  // the chosen donation; for stars the hero's level
    uint8_t one;
    uint8_t kind;  // GuildDonation
    uint8_t unused26[6];
};
struct MSG_REQUEST_SET_GUILD_HERO_BASE {
    Head<MSG_REQUEST_SET_GUILD_HERO_BASE, 3560> head;
    uint32_t sequence;
    uint8_t unused8[12];
    int32_t building;
    int32_t hero;  // -1: none
    uint8_t unused28[4];
};
static_assert(sizeof(MSG_REQUEST_GUILD_SHOP_BUY) == 32 && sizeof(MSG_REQUEST_GUILD_DONATE) == 32 &&
              sizeof(MSG_REQUEST_SET_GUILD_HERO_BASE) == 32);

struct MSG_REQUEST_GUILD_DEFEND_GET_REWARD {
    Head<MSG_REQUEST_GUILD_DEFEND_GET_REWARD, 3557> head;
    uint32_t sequence;
    int32_t level;
    uint8_t kind;  // GuildDefendReward
    uint8_t unused13[3];
};
static_assert(sizeof(MSG_REQUEST_GUILD_DEFEND_GET_REWARD) == 16);

// --- Buildings and buffs
void RequestDomainBuildingInfo(int32_t guildId);
void RequestDomainMovebuild(int32_t building, uint16_t x, uint16_t y);
void RequestDomainCreateBuild(int32_t kind, int32_t building, uint16_t x, uint16_t y);
void RequestDomainSpeedBuilding(int32_t building);
void RequestDomainCheckBuilding(int32_t building);  // sent when the building's time has run out
// Sends the list in as many messages as it needs.
void RequestDomainBuildBatchUpdate(DomainOperation kind, const std::vector<DomainPlace>& buildings);
void RequestDomainBuffUpgrade(int32_t buff);
enum DomainBuffAction : uint8_t { BuyDomainBuff = 0, CancelDomainBuff = 1 };
void RequestDomainBuyBuffer(int32_t buff, DomainBuffAction action);

// --- Welfare
void RequestDomainWelfareInfo();
void RequestDomainRedPacketInfo();
void RequestDomainGainWelfare(uint16_t target, WelfareKind kind);
void RequestDomainRedPacketRecord(uint16_t packet);
void RequestDomainChestRank(int32_t page);
void RequestDomainGuildSalaryInfo();
void RequestDomainGuildSalaryReward();

// --- Shop, heroes and defence
void RequestGuildShopBuy(int32_t guildId, uint16_t good, uint16_t count);
bool RequestGuildDonate(GuildDonation kind, uint16_t hero, uint16_t value);
void RequestGuildHeroStar(uint16_t hero);
void RequestGuildHeroChange(uint16_t family);  // adds this hero to the guild
void RequestSetGuildHeroBase(int32_t building, int32_t hero);
void RequestGuildDefend(int32_t level);
void RequestGuildDefendGetReward(int32_t level, GuildDefendReward kind);
