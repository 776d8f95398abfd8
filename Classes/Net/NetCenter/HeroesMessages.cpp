#include "Classes/Net/NetCenter/HeroesMessages.h"

#include <algorithm>

#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/CmdMgr.h"

namespace {

bool recruit(Number<MSG_REQUEST_CREATEHERO> id, E_HeroRecruit payment, uint8_t count) {
    auto m = request<MSG_REQUEST_CREATEHERO>(id);
    m.kind = payment;
    m.count = count;
    return sendOnce(m);
}

// Fills a record's list, and returns how many entries it got: what doesn't fit is left out.
template <class To, size_t N, class From>
size_t copy(To (&to)[N], const std::vector<From>& from) {
    const size_t count = std::min(N, from.size());
    std::copy_n(from.begin(), count, to);
    return count;
}

}  // namespace

// --- New heroes

void RequestHeroInfo() { send(request(1500)); }
bool RequestCreateHero(E_HeroRecruit payment, uint8_t count) { return recruit(1502, payment, count); }
bool RequestCreateHeroEx(E_HeroRecruit payment, uint8_t count) { return recruit(1538, payment, count); }
void RequestExchangeHeroChip(uint16_t kind) { sendOnce(request(1510, int32_t(kind))); }
void RequestExchangeHeroChipEx(uint16_t kind) { sendOnce(request(1540, int32_t(kind))); }
void RequestBatchExchangeHeroChip(bool asItems, uint16_t kind, int32_t count) {
    auto m = request<MSG_REQUEST_BATCHEXCHANGEHEROCHIP>();
    m.asItems = asItems;
    m.kind = kind;
    m.count = count;
    sendOnce(m);
}
void RequestHeroManualExchange(uint16_t kind) { sendOnce(request(1554, int32_t(kind))); }
void RequestHeroACInfo() { send(request(6094)); }
bool RequestHeroACGet(E_HeroDraw draw, bool asItems) {
    const int32_t way = draw + (asItems ? 1 : 0);
    // A draw from the lottery is answered by this message, a draw from the limited offer by the one with the
    // next number, as usual.
    return sendOnce(request(6096, way), {.answer = numberOf<MSG_RESP_HEROLOTTERY_GET>});
}

// --- Growth

void RequestUpgradeHero(uint32_t hero, const std::vector<uint32_t>& materials) {
    if (materials.size() > std::extent_v<decltype(MSG_REQUEST_UPGRADEHERO::materials)>) return;
    auto m = request<MSG_REQUEST_UPGRADEHERO>();
    m.hero = hero;
    m.count = uint32_t(copy(m.materials, materials));
    sendOnce(m);
}

void RequestUpgradeHeroStar(uint32_t hero) {
    struct MSG_REQUEST_UPGRADEHEROSTAR {
        Head<MSG_REQUEST_UPGRADEHEROSTAR, 1508> head;
        uint32_t sequence, hero, spare[6];
    };
    static_assert(sizeof(MSG_REQUEST_UPGRADEHEROSTAR) == 36);
    auto m = request<MSG_REQUEST_UPGRADEHEROSTAR>();
    m.hero = hero;
    if (sendOnce(m)) NC::Notify(NC::StarRequested);
}

bool RequestHeroAwake(uint8_t hero, const HeroAwakeMaterials& materials) {
    auto m = request<MSG_REQUEST_HERO_AWAKE>();
    m.hero = hero;
    m.chips = materials.chips;
    m.count = uint8_t(copy(m.heroes, materials.heroes));
    m.item = materials.item;
    return sendOnce(m);
}

bool RequestHeroTopLvUpgrade(uint32_t hero) { return sendOnce(request(6200, int32_t(hero))); }

void RequestUseConsumeItem(uint32_t hero, const std::vector<ItemInfo>& items) {
    struct MSG_REQUEST_USECONSUMEITEM {
        Head<MSG_REQUEST_USECONSUMEITEM, 2502> head;
        uint32_t sequence, hero;
        uint16_t count;
        ItemInfo items[200];
        uint16_t spare;
    };
    static_assert(sizeof(MSG_REQUEST_USECONSUMEITEM) == 816);
    auto m = request<MSG_REQUEST_USECONSUMEITEM>();
    m.hero = hero;
    m.count = uint16_t(copy(m.items, items));
    send(m);
}

// --- Talents

bool RequestRefreshHeroTalent(uint32_t hero, E_TalentRefresh kind) {
    auto m = request<MSG_REQUEST_REFRESHHEROTALENT>();
    m.kind = kind;
    m.hero = hero;
    if (kind != TalentKeep) return sendOnce(m);
    // This request is sent even while others are dropped.
    constexpr bool immediate = true, force = true;
    return NetMessage::Instance()->SendNetMessage(m.head, immediate, force, Change{});
}

bool RequestUpgradeHeroTalent(uint8_t hero) { return sendOnce(request(1542, int32_t(hero))); }
bool RequestActiveTalentSkill(uint32_t hero, E_TalentSkill kind) {
    auto m = request<MSG_REQUEST_ACTIVATE_TALENT>();
    m.hero = hero;
    m.kind = kind;
    return sendOnce(m);
}

// --- Recovery and posts

void RequestReviveHero(uint32_t hero) { sendOnce(request(1518, int32_t(hero))); }

void RequestBuildingBindHero(uint16_t building, const std::vector<uint8_t>& heroes) {
    auto m = request<MSG_REQUEST_BUILDINGBINDHERO>();
    m.building = building;
    m.count = uint8_t(copy(m.heroes, heroes));
    send(m);
}

// --- Skins and guardians

void RequestHeroSkinExchange(uint16_t skin, SkinPayment payment) {
    auto m = request<MSG_REQUEST_HEROSKIN_EXCHANGE>();
    m.skin = skin;
    m.payment = payment;
    sendOnce(m, {.alone = true});
}

void RequestUseHeroSkin(uint16_t skinOrItem, bool tryOn, uint16_t mark) {
    auto m = request<MSG_REQUEST_USE_HEROSKIN>();
    m.tryOn = tryOn;
    m.skinOrItem = skinOrItem;
    m.mark = mark;
    send(m);
}

void RequestHeroSkinUpgrade(uint16_t skin) { sendOnce(request(2164, int32_t(skin))); }
void RequestProtectorActivate(uint8_t race) { sendOnce(request(4202, int32_t(race))); }
bool RequestProtectorUpgrade(uint16_t race, bool withSparks) {
    auto m = request<MSG_REQUEST_PROTECTOR_UPGRADE>();
    m.race = race;
    m.withSparks = withSparks;
    return sendOnce(m);
}

void RequestProtectorLineup(int32_t state, const std::vector<int32_t>& heroes) {
    auto m = request<MSG_REQUEST_PROTECTOR_LINEUP>();
    m.state = state;
    copy(m.heroes, heroes);
    send(m);
}
