// What a player has collected of each hero, and the skins.
#include "Classes/Net/HeroRecords.h"
#include "server/Feature.h"
#include "server/Records.h"

namespace sample {

namespace {

constexpr uint16_t Cloth = 207, FirstKeepsake = 6000;
constexpr uint8_t LastSkinLevel = 5;
enum { Added = 0 };

struct Skin {
    uint8_t level = 0, worn = 0;  // level 0: not owned
};

struct HeroManual {
    std::map<uint16_t, uint16_t> chips{{211, 74}, {241, 120}, {311, 210}, {481, 96}, {521, 35}, {1081, 204}};
    std::map<uint16_t, Skin> skins{{2111, {2, 0}}};
    auto fields() { return std::tie(chips, skins); }
};

struct Chips {
    uint16_t hero, count;
};
struct MSG_RESP_HEROMANUALINFO {  // 1552
    MsgHead head;
    int16_t count;
    uint8_t spare[10];
    Chips chips[32];
};
struct MSG_RESP_UPDATE_HEROMANUAL {  // 1553
    MsgHead head;
    Chips chips;
};
struct MSG_RESP_RESULT {  // 1555; 3355, whose second result stands behind
    MsgHead head;
    uint8_t result, result2;
};
struct MSG_RESP_HEROSKIN_INFO {  // 3351
    MsgHead head;
    int16_t count;
    uint8_t spare[18];
    MSG_RESP_HEROSKIN_TEMP skins[8];
};
struct MSG_RESP_HEROSKIN_EXCHANGE {  // 3353
    MsgHead head;
    uint8_t spare[3], result;
};
struct MSG_RESP_UPDATE_HEROSKIN {  // 3356
    MsgHead head;
    uint8_t action, count;
    uint16_t spare;
    MSG_RESP_HEROSKIN_TEMP skin;
};
struct MSG_RESP_NEW_HEROSKINUP {  // 2165
    MsgHead head;
    uint16_t skin;
    uint8_t result, level;
};
struct MSG_RESP_NEW_HEROSKINUP_INFO {  // 2166
    MsgHead head;
    uint16_t count, last;
    int64_t spare, userId;
    struct {
        uint16_t skin;
        uint8_t level, spare;
    } skins[8];
};

int chipsFor(uint16_t hero) {
    switch (hero) {
        case 241:
        case 311:
        case 521:
        case 1081: return 200;
        case 211:
        case 481:
        case 491: return 120;
        default: return 60;
    }
}
int clothFor(uint16_t skin) { return skin == 2111 ? 10 : 20; }

void tell(Account& me, uint16_t id) {
    const Skin& skin = me.get<HeroManual>().skins[id];
    me.send(MSG_RESP_UPDATE_HEROSKIN{
        {sizeof(MSG_RESP_UPDATE_HEROSKIN), 3356}, Added, 1, 0, {0, id, skin.worn, 0}});
    me.send(MSG_RESP_NEW_HEROSKINUP{{sizeof(MSG_RESP_NEW_HEROSKINUP), 2165}, id, 0, skin.level});
}

void greet(Account& me) {
    HeroManual& manual = me.get<HeroManual>();
    MSG_RESP_HEROMANUALINFO chips{{sizeof chips, 1552}, 0, {}, {}};
    for (auto [hero, count] : manual.chips) chips.chips[chips.count++] = {hero, count};
    me.send(chips);
    MSG_RESP_HEROSKIN_INFO skins{{sizeof skins, 3351}, 0, {}, {}};
    MSG_RESP_NEW_HEROSKINUP_INFO levels{{sizeof levels, 2166}, 0, 1, 0, me.userId, {}};
    for (auto [id, skin] : manual.skins) {
        skins.skins[skins.count++] = {0, id, skin.worn, 0};
        levels.skins[levels.count++] = {id, skin.level, 0};
    }
    me.send(skins);
    me.send(levels);
}

void exchange(Account& me, const Message& m) {
    const auto hero = number<uint16_t>(m, 8);
    uint16_t& chips = me.get<HeroManual>().chips[hero];
    const bool enough = chips >= chipsFor(hero);
    if (enough) {
        chips = uint16_t(chips - chipsFor(hero));
        put(me, uint16_t(FirstKeepsake + hero));
        me.send(MSG_RESP_UPDATE_HEROMANUAL{{sizeof(MSG_RESP_UPDATE_HEROMANUAL), 1553}, {hero, chips}});
    }
    me.send(MSG_RESP_RESULT{{sizeof(MSG_RESP_RESULT), 1555}, uint8_t(!enough), 0});
}

void buySkin(Account& me, const Message& m) {
    const auto id = number<uint16_t>(m, 8);
    Skin& skin = me.get<HeroManual>().skins[id];
    const bool bought = !skin.level && take(me, Cloth, clothFor(id));
    if (bought) skin.level = 1, tell(me, id);
    me.send(MSG_RESP_HEROSKIN_EXCHANGE{{sizeof(MSG_RESP_HEROSKIN_EXCHANGE), 3353}, {}, uint8_t(!bought)});
}

// Skin 0: as everybody knows him.
void wearSkin(Account& me, const Message& m) {
    const auto id = number<uint16_t>(m, 10), family = number<uint16_t>(m, 12);
    for (auto& [other, skin] : me.get<HeroManual>().skins)
        if (other / 10 == family && skin.level) {
            skin.worn = other == id;
            tell(me, other);
        }
    me.send(MSG_RESP_RESULT{{sizeof(MSG_RESP_RESULT), 3355}, 0, 0});
}

void raiseSkin(Account& me, const Message& m) {
    const auto id = number<uint16_t>(m, 8);
    Skin& skin = me.get<HeroManual>().skins[id];
    if (!skin.level || skin.level >= LastSkinLevel || !pay(me, Ribbons, 1000 * skin.level) ||
        !take(me, Cloth, skin.level))
        return me.send(MSG_RESP_NEW_HEROSKINUP{{sizeof(MSG_RESP_NEW_HEROSKINUP), 2165}, id, 1, skin.level});
    ++skin.level;
    tell(me, id);
}

}  // namespace

void InstallHeroManual() {
    atLogin(greet);
    on(1554, exchange);
    on(3352, buySkin);
    on(3354, wearSkin);
    on(2164, raiseSkin);
}

}  // namespace sample
