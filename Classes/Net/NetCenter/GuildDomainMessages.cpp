#include "Classes/Net/NetCenter/GuildDomainMessages.h"

#include "Classes/Net/GuildRecords.h"
#include "Classes/Platform/base/NetHooks.h"

namespace {

// The guild's news about a building, which also answers requests for work on it.
constexpr uint16_t BuildingNews = numberOf<MSG_RESP_CONSORTIACHATBRO>;

template <MessageRecord Record>
Record ask(Number<Record> id = {}) {
    auto m = request<Record>(id);
    m.userId = me();
    m.guildId = myGuild();
    return m;
}

DomainRequest about(uint16_t id, int32_t target = 0) {
    auto m = ask<DomainRequest>(id);
    m.target = target;
    return m;
}

DomainChoice choice(uint16_t id, uint16_t target, uint8_t kind) {
    auto m = ask<DomainChoice>(id);
    m.target = target;
    m.kind = kind;
    return m;
}

// Returns a request without the ids of the player and his guild, which the server knows.
DomainChoice ownChoice(uint16_t id, uint16_t target) {
    auto m = request<DomainChoice>(id);
    m.target = target;
    return m;
}

}  // namespace

void RequestDomainBuildingInfo(int32_t guildId) {
    auto m = request<DomainRequest>(3501);
    m.userId = me();
    m.guildId = guildId;
    send(m);
}

void RequestDomainMovebuild(int32_t building, uint16_t x, uint16_t y) {
    auto m = ask<MSG_REQUEST_DOMAIN_MOVEBUILD>();
    m.building = building;
    m.x = x;
    m.y = y;
    send(m);
}

void RequestDomainCreateBuild(int32_t kind, int32_t building, uint16_t x, uint16_t y) {
    auto m = ask<MSG_REQUEST_DOMAIN_CREATEBUILD>();
    m.kind = kind;
    m.building = building;
    m.x = x;
    m.y = y;
    sendOnce(m, {BuildingNews});
}

void RequestDomainSpeedBuilding(int32_t building) {
    auto m = ask<DomainLongRequest>(3533);
    m.value = building;
    sendOnce(m, {BuildingNews});
}

void RequestDomainBuildBatchUpdate(DomainOperation kind, const std::vector<DomainPlace>& buildings) {
    constexpr size_t most = std::size(MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE{}.buildings);
    for (size_t begin = 0; begin < buildings.size(); begin += most) {
        auto m = request<MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE>();
        m.kind = kind;
        m.count = uint8_t(std::min(most, buildings.size() - begin));
        m.page = uint8_t(begin / most + 1);
        m.pages = uint8_t((buildings.size() + most - 1) / most);
        std::copy_n(buildings.begin() + ptrdiff_t(begin), m.count, m.buildings);
        send(m);
    }
}

void RequestDomainCheckBuilding(int32_t building) { send(about(3534, building)); }
void RequestDomainBuffUpgrade(int32_t buff) { sendOnce(about(3508, buff)); }
void RequestDomainBuyBuffer(int32_t buff, DomainBuffAction action) {
    sendOnce(choice(3512, uint16_t(buff), action));
}

void RequestDomainWelfareInfo() { send(ask<DomainLongRequest>(3516)); }
void RequestDomainRedPacketInfo() { send(about(3517)); }
void RequestDomainGainWelfare(uint16_t target, WelfareKind kind) { sendOnce(choice(3520, target, kind)); }
void RequestDomainRedPacketRecord(uint16_t packet) { send(choice(3522, packet, 0)); }
void RequestDomainGuildSalaryInfo() { send(about(2351)); }
void RequestDomainGuildSalaryReward() { sendOnce(about(2353)); }

void RequestDomainChestRank(int32_t page) {
    auto m = ask<MSG_REQUEST_DOMAIN_CHEST_RANK>();
    m.page = page;
    send(m);
}

void RequestGuildShopBuy(int32_t guildId, uint16_t good, uint16_t count) {
    auto m = request<MSG_REQUEST_GUILD_SHOP_BUY>();
    m.userId = me();
    m.guildId = guildId;
    m.good = good;
    m.count = count;
    sendOnce(m, {numberOf<MSG_RESP_GUILD_SHOP_BUY>});
}

bool RequestGuildDonate(GuildDonation kind, uint16_t hero, uint16_t value) {
    auto m = request<MSG_REQUEST_GUILD_DONATE>();
    m.hero = hero;
    m.value = value;
    m.one = 1;
    m.kind = kind;
    return sendOnce(m);
}

void RequestGuildHeroStar(uint16_t hero) {
    sendOnce(ownChoice(3542, hero), {numberOf<MSG_RESP_GUILD_HERO_INFO>});
}
void RequestGuildHeroChange(uint16_t family) {
    sendOnce(ownChoice(3544, family), {numberOf<MSG_RESP_GUILD_HERO_INFO>});
}

void RequestSetGuildHeroBase(int32_t building, int32_t hero) {
    auto m = request<MSG_REQUEST_SET_GUILD_HERO_BASE>();
    m.building = building;
    m.hero = hero;
    send(m);
}

void RequestGuildDefend(int32_t level) {
    auto m = request<DomainLongRequest>(3551);
    m.value = level;
    send(m);
}

void RequestGuildDefendGetReward(int32_t level, GuildDefendReward kind) {
    auto m = request<MSG_REQUEST_GUILD_DEFEND_GET_REWARD>();
    m.level = level;
    m.kind = kind;
    sendOnce(m);
}
