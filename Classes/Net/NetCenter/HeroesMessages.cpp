#include "Classes/Net/NetCenter/HeroesMessages.h"

#include "Classes/Net/Message.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/CmdMgr.h"

namespace {

// What follows the head and the sequence number. Its size is the one on the wire, less these 8 bytes.
template <size_t Size, class Fields>
bool ask(uint16_t id, const Fields& fields) {
    static_assert(sizeof(Fields) == Size);
    struct Request {
        MsgHead head;
        uint32_t sequence;
        Fields fields;
    };
    static_assert(sizeof(Request) == 8 + Size);
    auto m = request<Request>(id);
    m.fields = fields;
    return send(m);
}

void ask(uint16_t id) {
    struct Request {
        MsgHead head;
        uint32_t sequence;
    };
    send(request<Request>(id));
}

bool recruit(Number<MSG_REQUEST_CREATEHERO> id, E_HeroRecruit kind, uint8_t count) {
    auto m = request<MSG_REQUEST_CREATEHERO>(id);
    m.kind = kind;
    m.count = count;
    return send(m);
}

template <class To, size_t N, class From>
size_t copy(To (&to)[N], const std::vector<From>& from) {
    const size_t count = std::min(N, from.size());
    std::copy_n(from.begin(), count, to);
    return count;
}

}  // namespace

// --- New heroes

void RequestHeroInfo() { ask(1500); }
bool RequestCreateHero(E_HeroRecruit kind, uint8_t count) { return recruit(1502, kind, count); }
bool RequestCreateHeroEx(E_HeroRecruit kind, uint8_t count) { return recruit(1538, kind, count); }
void RequestExchangeHeroChip(uint16_t kind) { ask<4>(1510, uint32_t(kind)); }
void RequestExchangeHeroChipEx(uint16_t kind) { ask<4>(1540, uint32_t(kind)); }
void RequestBatchExchangeHeroChip(bool asItems, uint16_t kind, int32_t count) {
    auto m = request<MSG_REQUEST_BATCHEXCHANGEHEROCHIP>();
    m.asItems = asItems;
    m.kind = kind;
    m.count = count;
    send(m);
}
void RequestHeroManualExchange(uint16_t kind) { ask<4>(1554, uint32_t(kind)); }
void RequestHeroACInfo() { ask(6094); }
bool RequestHeroACGet(E_HeroDraw draw, bool asItems) { return ask<4>(6096, uint32_t(draw + asItems)); }

// --- Growth

void RequestUpgradeHero(uint32_t hero, const std::vector<uint32_t>& materials) {
    if (materials.size() > std::extent_v<decltype(MSG_REQUEST_UPGRADEHERO::materials)>) return;
    auto m = request<MSG_REQUEST_UPGRADEHERO>();
    m.hero = hero;
    m.count = uint32_t(copy(m.materials, materials));
    send(m);
}

void RequestUpgradeHeroStar(uint32_t hero) {
    struct Fields {
        uint32_t hero, spare[6];
    };
    if (ask<28>(1508, Fields{hero, {}})) NC::Notify(NC::StarsAsked);
}

bool RequestHeroAwake(uint8_t hero, const HeroAwakeMaterials& materials) {
    auto m = request<MSG_REQUEST_HERO_AWAKE>();
    m.hero = hero;
    m.chips = materials.chips;
    m.count = uint8_t(copy(m.heroes, materials.heroes));
    m.item = materials.item;
    return send(m);
}

bool RequestHeroTopLvUpgrade(uint32_t hero) { return ask<4>(6200, hero); }

void RequestUseConsumeItem(uint32_t hero, const std::vector<ItemInfo>& items) {
    struct Fields {
        uint32_t hero;
        uint16_t count;
        ItemInfo items[200];
        uint16_t spare;
    } fields{hero, 0, {}, 0};
    fields.count = uint16_t(copy(fields.items, items));
    ask<808>(2502, fields);
}

// --- Talents

bool RequestRefreshHeroTalent(uint32_t hero, E_TalentRefresh kind) {
    auto m = request<MSG_REQUEST_REFRESHHEROTALENT>();
    m.kind = kind;
    m.hero = hero;
    if (kind != TalentKeep) return send(m);
    // What has been paid for is kept, also while other requests are held back.
    m.sequence = uint32_t(NetMessage::Instance()->GetSeqId(true));
    return NetMessage::Instance()->SendNetMessage(m.head, true, true);
}

bool RequestUpgradeHeroTalent(uint8_t hero) { return ask<4>(1542, uint32_t(hero)); }
bool RequestActiveTalentSkill(uint32_t hero, E_TalentSkill kind) {
    auto m = request<MSG_REQUEST_ACTIVATE_TALENT>();
    m.hero = hero;
    m.kind = kind;
    return send(m);
}

// --- Where they stand

void RequestReviveHero(uint32_t hero) { ask<4>(1518, hero); }

void RequestBuildingBindHero(uint16_t building, const std::vector<uint8_t>& heroes) {
    auto m = request<MSG_REQUEST_BUILDINGBINDHERO>();
    m.building = building;
    m.count = uint8_t(copy(m.heroes, heroes));
    send(m);
}

// --- Skins and guardians

void RequestHeroSkinExchange(uint16_t skin, uint8_t payment) {
    auto m = request<MSG_REQUEST_HEROSKIN_EXCHANGE>();
    m.skin = skin;
    m.payment = payment;
    send(m);
}

void RequestUseHeroSkin(uint16_t skinOrItem, bool tryOn, uint16_t mark) {
    auto m = request<MSG_REQUEST_USE_HEROSKIN>();
    m.tryOn = tryOn;
    m.skinOrItem = skinOrItem;
    m.mark = mark;
    send(m);
}

void RequestHeroSkinUpgrade(uint16_t skin) { ask<4>(2164, uint32_t(skin)); }
void RequestProtectorActivate(uint8_t camp) { ask<4>(4202, uint32_t(camp)); }
bool RequestProtectorUpgrade(uint16_t camp, uint8_t value) {
    auto m = request<MSG_REQUEST_PROTECTOR_UPGRADE>();
    m.camp = camp;
    m.value = value;
    return send(m);
}

void RequestProtectorLineup(int32_t camp, const std::vector<int32_t>& heroes) {
    auto m = request<MSG_REQUEST_PROTECTOR_LINEUP>();
    m.camp = camp;
    copy(m.heroes, heroes);
    send(m);
}
