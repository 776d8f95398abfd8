#include "Classes/Net/NetCenter/GuildDomainMessages.h"

#include <algorithm>

#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"

namespace {

// The guild's news about a building, which also answers requests for work on it.
constexpr uint16_t BuildingNews = numberOf<MSG_RESP_CONSORTIACHATBRO>;

// Returns a request with the ids of the player and his guild.
template <MessageRecord Record>
Record memberRequest(Number<Record> id = {}) {
    auto m = request<Record>(id);
    m.userId = me();
    m.guildId = myGuild();
    return m;
}

DomainRequest domainRequest(Number<DomainRequest> id, int32_t target = 0) {
    auto m = memberRequest<DomainRequest>(id);
    m.target = target;
    return m;
}

DomainChoice domainChoice(Number<DomainChoice> id, uint16_t target, uint8_t kind = 0) {
    auto m = memberRequest<DomainChoice>(id);
    m.target = target;
    m.kind = kind;
    return m;
}

// Requests about the guild's heroes have no ids of the player and his guild.
DomainChoice heroRequest(Number<DomainChoice> id, uint16_t hero) {
    auto m = request<DomainChoice>(id);
    m.target = hero;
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
    auto m = memberRequest<MSG_REQUEST_DOMAIN_MOVEBUILD>();
    m.building = building;
    m.x = x;
    m.y = y;
    send(m);
}

void RequestDomainCreateBuild(int32_t kind, int32_t building, uint16_t x, uint16_t y) {
    auto m = memberRequest<MSG_REQUEST_DOMAIN_CREATEBUILD>();
    m.kind = kind;
    m.building = building;
    m.x = x;
    m.y = y;
    sendOnce(m, {.answer = BuildingNews});
}

void RequestDomainSpeedBuilding(int32_t building) {
    auto m = memberRequest<DomainLongRequest>(3533);
    m.value = building;
    sendOnce(m, {.answer = BuildingNews});
}

void RequestDomainBuildBatchUpdate(DomainOperation operation, const std::vector<DomainPlace>& buildings) {
    constexpr size_t onAPage = std::size(MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE{}.buildings);
    const size_t pages = (buildings.size() + onAPage - 1) / onAPage;
    for (size_t page = 0; page < pages; ++page) {
        const size_t begin = page * onAPage;
        auto m = request<MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE>();
        m.kind = operation;
        m.count = uint8_t(std::min(onAPage, buildings.size() - begin));
        m.page = uint8_t(page + 1);
        m.pages = uint8_t(pages);
        std::copy_n(buildings.begin() + ptrdiff_t(begin), m.count, m.buildings);
        send(m);
    }
}

void RequestDomainCheckBuilding(int32_t building) { send(domainRequest(3534, building)); }
void RequestDomainBuffUpgrade(int32_t buff) { sendOnce(domainRequest(3508, buff)); }
void RequestDomainBuyBuffer(int32_t buff, DomainBuffAction action) {
    sendOnce(domainChoice(3512, uint16_t(buff), action));
}

void RequestDomainWelfareInfo() { send(memberRequest<DomainLongRequest>(3516)); }
void RequestDomainRedPacketInfo() { send(domainRequest(3517)); }
void RequestDomainGainWelfare(uint16_t target, WelfareKind kind) {
    sendAnyway(domainChoice(3520, target, kind));
}
void RequestDomainRedPacketRecord(uint16_t packet) { send(domainChoice(3522, packet)); }
void RequestDomainGuildSalaryInfo() { send(domainRequest(2351)); }
void RequestDomainGuildSalaryReward() { sendAnyway(domainRequest(2353)); }

void RequestDomainChestRank(int32_t page) {
    auto m = memberRequest<MSG_REQUEST_DOMAIN_CHEST_RANK>();
    m.page = page;
    send(m);
}

void RequestGuildShopBuy(int32_t guildId, uint16_t good, uint16_t count) {
    auto m = request<MSG_REQUEST_GUILD_SHOP_BUY>();
    m.userId = me();
    m.guildId = guildId;
    m.good = good;
    m.count = count;
    sendOnce(m, {.answer = numberOf<MSG_RESP_GUILD_SHOP_BUY>});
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
    sendOnce(heroRequest(3542, hero), {.answer = numberOf<MSG_RESP_GUILD_HERO_INFO>});
}
void RequestGuildHeroChange(uint16_t family) {
    sendOnce(heroRequest(3544, family), {.answer = numberOf<MSG_RESP_GUILD_HERO_INFO>});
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
