// The pieces of keepsakes that a player has collected of each hero, and skins for heroes.
#include <algorithm>
#include <map>
#include <set>
#include <vector>

#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

constexpr uint16_t MartasSkin = 2111;

struct Skin {
    uint8_t level = 0;  // 0: the player hasn't bought the skin
    uint8_t worn = 0;   // 1: the heroes of its family wear the skin
    double until = 0;   // when the player has to return the skin, if it is lent to him
};

struct HeroManual {
    explicit HeroManual(Account& owner) {
        if (owner.userId == Newcomer) return;
        chips = {{MartaRye, 74},    {FennRushlight, 120}, {Burl, 210},
                 {WispCaraway, 96}, {TheMayor, 35},       {AuntSixpence, 204}};
        skins = {{MartasSkin, {.level = 2}}};
    }
    std::map<uint16_t, uint16_t> chips;  // pieces of keepsakes, by hero family
    std::map<uint16_t, Skin> skins;      // by id
    auto fields() { return std::tie(chips, skins); }
};

const T_HeroSkinInfo* rowOf(uint16_t skin) { return tables().GetHeroSkinInfo(skin); }
bool isOwned(const Skin& skin) { return skin.level || skin.until > now(); }

MSG_RESP_HEROSKIN_TEMP recordOf(uint16_t id, const Skin& skin) {
    return {.seconds = uint32_t(skin.level ? 0 : secondsUntil(skin.until)),
            .skin = id,
            .worn = skin.worn,
            .lent = !skin.level};
}

// Sends the client a skin that has changed.
void tellSkin(Account& me, uint16_t id) {
    const Skin& skin = me.get<HeroManual>().skins[id];
    using Change = MSG_RESP_UPDATE_HEROSKIN;
    Change m{
        .action = isOwned(skin) ? Change::Added : Change::Lost, .count = 1, .skins = {recordOf(id, skin)}};
    me.send(m, m.skins, m.count);
    if (skin.level) me.send(MSG_RESP_NEW_HEROSKINUP{.skin = id, .level = skin.level});
}

// Dresses heroes, also new ones, in the skin that is chosen for their family. Undresses the others.
void dress(Account& me) {
    std::set<int> dressed;
    for (const auto& [id, skin] : me.get<HeroManual>().skins)
        if (skin.worn && isOwned(skin)) dressed.insert(rowOf(id)->Mark);
    MSG_RESP_UPDATE_HEROIDVIASKIN m{};
    for (Hero& hero : me.get<Heroes>().crew) {
        const uint16_t plain = hero.kind % SkinOffset,
                       kind = dressed.contains(familyOf(plain)) ? uint16_t(plain + SkinOffset) : plain;
        if (kind == hero.kind || m.count >= std::size(m.heroes)) continue;
        hero.kind = kind;
        m.heroes[m.count++] = {.hero = hero.id, .kind = kind};
    }
    if (m.count) me.send(m, m.heroes, m.count);
}

// Takes back skins whose time is over, and dresses new heroes.
void update(Account& me) {
    for (auto& [id, skin] : me.get<HeroManual>().skins) {
        if (!skin.until || skin.until > now()) continue;
        skin.until = 0;
        if (!skin.level) skin.worn = 0;
        tellSkin(me, id);
    }
    dress(me);
}

void tellAll(Account& me) {
    HeroManual& manual = me.get<HeroManual>();
    MSG_RESP_HEROMANUALINFO chips{};
    for (auto [hero, count] : manual.chips)
        if (size_t(chips.count) < std::size(chips.chips))
            chips.chips[chips.count++] = {.hero = hero, .count = count};
    me.send(chips, chips.chips, chips.count);
    MSG_RESP_HEROSKIN_INFO skins{};
    MSG_RESP_NEW_HEROSKINUP_INFO levels{.last = 1, .userId = me.userId};
    for (auto [id, skin] : manual.skins) {
        if (!isOwned(skin)) continue;
        skins.skins[skins.count++] = recordOf(id, skin);
        levels.skins[levels.count++] = {.skin = id, .level = skin.level};
    }
    me.send(skins, skins.skins, skins.count);
    me.send(levels, levels.skins, levels.count);
}

// Swaps pieces of a hero's keepsake for the whole keepsake.
void exchange(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1554
    const auto hero = uint16_t(m.value);
    const T_HeroManualInfo* row = tables().GetHeroManual().find(hero);
    auto& all = me.get<HeroManual>().chips;
    const auto chips = all.find(hero);
    const bool enough = row && chips != all.end() && chips->second >= row->ExchangeNum;
    if (enough) {
        chips->second = uint16_t(chips->second - row->ExchangeNum);
        put(me, keepsakeOf(hero));
        me.send(MSG_RESP_UPDATE_HEROMANUAL{.chips = {.hero = hero, .count = chips->second}});
    }
    // There is no answer for too few pieces. The client doesn't send the request then.
    using Answer = MSG_RESP_HEROMANUAL_EXCHANGE;
    me.send(Answer{.result = enough ? Answer::Done : Answer::NoRoom});
}

// Sells a skin for items: for the kind that skins share, or for the skin's own kind.
void buySkin(Account& me, const MSG_REQUEST_HEROSKIN_EXCHANGE& m) {
    const uint16_t id = m.skin;
    const bool withOwnItem = m.payment != SharedSkinItem;
    int32_t item = 0, price = 0;
    if (const T_HeroSkinInfo* row = rowOf(id)) {
        item = withOwnItem ? row->Item : tables().GetHeroSkinComItemId();
        price = withOwnItem ? row->ItemNum : row->ComItemNum;
    }
    const bool bought = price && !me.get<HeroManual>().skins[id].level && take(me, uint16_t(item), price);
    if (bought) {
        me.get<HeroManual>().skins[id].level = 1;
        tellSkin(me, id);
    }
    using Answer = MSG_RESP_HEROSKIN_EXCHANGE;
    me.send(Answer{.result = bought ? Answer::Bought : Answer::TooPoor});
}

// Lends the player the first skin of the family for which this item pays. Returns false if there is none.
bool lend(Account& me, uint16_t item, uint16_t family) {
    std::vector<T_HeroSkinInfo> skins;
    tables().GetHeroSkin(family, skins);
    for (const T_HeroSkinInfo& row : skins) {
        Skin& skin = me.get<HeroManual>().skins[uint16_t(row.SkinId)];
        if (row.TryItem != item || isOwned(skin) || !take(me, item)) continue;
        skin.until = now() + seconds(row.TryItemTime);
        tellSkin(me, uint16_t(row.SkinId));
        return true;
    }
    return false;
}

// Lets the heroes of a family wear this skin, or their own look if `id` is 0. Returns false if the player
// doesn't have the skin.
bool wear(Account& me, uint16_t id, uint16_t family) {
    auto& skins = me.get<HeroManual>().skins;
    const auto wanted = skins.find(id);
    if (id && (wanted == skins.end() || !isOwned(wanted->second))) return false;
    for (auto& [other, skin] : skins)
        if (const T_HeroSkinInfo* row = rowOf(other); row && row->Mark == family && isOwned(skin)) {
            skin.worn = other == id;
            tellSkin(me, other);
        }
    return true;
}

void wearOrBorrow(Account& me, const MSG_REQUEST_USE_HEROSKIN& m) {
    const bool granted = m.tryOn ? lend(me, m.skinOrItem, m.mark) : wear(me, m.skinOrItem, m.mark);
    me.send(MSG_RESP_USE_HEROSKIN{.refused = !granted});
    dress(me);
}

// Returns the price of the skin's next level. Several kinds of items can pay for it: the player pays with a
// kind of which he has enough.
std::vector<Goods> upgradeCosts(Account& me, const T_HeroSkinUp& skin, uint8_t level) {
    std::vector<Goods> costs = skin.Levels[level - 1u].costs;
    for (Goods& cost : costs)
        if (cost.type == CostItem)
            for (int32_t item : skin.Item)
                if (!cost.id || countOf(me, uint16_t(cost.id)) < cost.amount) cost.id = item;
    return costs;
}

void upgradeSkin(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2164
    const auto id = uint16_t(m.value);
    const T_HeroSkinUp* row = tables().GetHeroSkinUpInfo(id);
    auto& skins = me.get<HeroManual>().skins;
    const auto skin = skins.find(id);
    uint8_t level = 0;
    if (skin != skins.end()) level = skin->second.level;
    const bool hasNext = row && level && level < row->Levels.size();
    const bool upgraded = hasNext && payAll(me, upgradeCosts(me, *row, level));
    if (upgraded) skin->second.level = ++level;
    me.send(MSG_RESP_NEW_HEROSKINUP{.skin = id, .result = !upgraded, .level = level});
}

// Adds the bonuses of all skins that the player has for the hero's family, whichever the hero wears.
void addSkins(Account& owner, const Hero& hero, HeroSpec& spec) {
    const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
    std::vector<HeroSkinLvlInfo> levels;
    for (const auto& [id, skin] : owner.get<HeroManual>().skins)
        if (kind && isOwned(skin) && rowOf(id)->Mark == kind->Mark) levels.push_back({id, skin.level});
    uint32_t sums[HeroBonusCount];
    tables().GetHeroSkinUpgradeAttrValue(sums, levels);
    std::ranges::copy(sums, spec.skin.begin());
}

}  // namespace

bool ownsSkin(Account& me, const Hero& hero) {
    return std::ranges::any_of(me.get<HeroManual>().skins, [&](const auto& skin) {
        return skin.second.level && rowOf(skin.first)->Mark == familyOf(hero.kind);
    });
}

void InstallHeroManual() {
    inHeroSpec(addSkins);
    atLogin(tellAll);
    eachStep(update);
    on(1554, exchange);
    on(buySkin);
    on(wearOrBorrow);
    on(2164, upgradeSkin);
}

}  // namespace sample
