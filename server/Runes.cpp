// Verses and runes: the workshop that makes them, and those that heroes have.
#include "server/Runes.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Net/PairRequest.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

constexpr int HighestToMelt = 5;        // the highest level of lines that can be melted
constexpr uint32_t MostAtOnce = 9'999;  // runes that a request can make

bool isRune(uint16_t item) { return item > LastLine; }

struct Writings {
    explicit Writings(Account& owner) {
        constexpr uint8_t strongHeroes[] = {9, 10};  // their ids
        constexpr uint8_t versecraft = 6;
        if (owner.userId == Tilda)
            for (uint8_t hero : strongHeroes) byHero[hero] = {.level = versecraft};
    }
    std::map<uint8_t, Verse> byHero;  // verses by the hero's id
    uint32_t melted = 0;              // how often the player has melted lines
    auto fields() { return std::tie(byHero, melted); }

    // Returns a pseudo-random number for the next melting.
    uint32_t draw() {
        constexpr uint32_t scatter = 2'654'435'761;  // makes consecutive counts look random
        return (melted++ * scatter) >> 8;
    }
};

// Moves the line or rune in this place of the verse back to the player's bag.
void moveToBag(Account& me, uint16_t& place) {
    if (place) put(me, std::exchange(place, uint16_t(0)));
}

// Puts a line into a place of the verse, or a rune into its first place.
bool insert(Account& me, Verse& verse, uint16_t& place, uint16_t item) {
    const T_EquipmentLvlInfo* row = tables().GetConsumeItemInfo(item);
    const T_InscriptionLvlInfo* craft = tables().GetInscriptionLvlInfo(verse.level);
    if (!row || !craft || row->Lvl > craft->LvlMax || !take(me, item)) return false;
    // A hero can't have a rune and lines of a verse at once.
    const bool replacesAll = isRune(item) || isRune(verse.places[0]);
    for (uint16_t& other : verse.places)
        if (replacesAll || &other == &place) moveToBag(me, other);
    (isRune(item) ? verse.places[0] : place) = item;
    return true;
}

bool remove(Account& me, uint16_t& place, uint16_t item) {
    if (place != item) return false;
    moveToBag(me, place);
    return true;
}

void inlay(Account& me, const MSG_REQUEST_INLAYHEROPOSY& m) {
    const auto item = uint16_t(m.item);
    constexpr auto places = std::ssize(Verse().places);
    if (m.position < 1 || m.position > places || !me.get<Heroes>().find(uint32_t(m.hero))) return;
    Verse& verse = verseOf(me, uint8_t(m.hero));
    uint16_t& place = verse.places[size_t(m.position) - 1];
    const bool done = m.operation == InlayRemove ? remove(me, place, item) : insert(me, verse, place, item);
    using Answer = MSG_RESP_INLAYHEROPOSY;
    me.send(Answer{.operation = m.operation,
                   .hero = m.hero,
                   .item = item,
                   .position = m.position,
                   .result = done ? Answer::Done : Answer::BagFull});
}

void raiseLevel(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1533: raises a hero's versecraft
    const Hero* hero = me.get<Heroes>().find(uint32_t(m.value));
    if (!hero) return;
    Verse& verse = verseOf(me, hero->id);
    const T_InscriptionLvlInfo* next = tables().GetInscriptionLvlInfo(uint8_t(verse.level + 1));
    const T_HeroInfo* kind = tables().GetHeroInfo(hero->kind);
    const bool mayRise = next && kind && kind->Star >= next->StarNeed;
    // The dew is checked first, so that no ink is taken if there is too little of it.
    if (mayRise && me.get<Purse>()[Dew] >= next->Crystal && pay(me, BlueInk, next->Essence) &&
        pay(me, Dew, next->Crystal))
        ++verse.level;
    me.send(MSG_RESP_UPGRADEPOSY{.hero = uint32_t(m.value), .level = verse.level});
}

void compose(Account& me, const MSG_REQUEST_PAIR& m) {  // message 1531: makes lines of the next level
    const auto [item, count] = std::pair(m.first, m.second);
    const T_EquipmentLvlInfo* better = tables().nextGearLevel(item);
    const int needed = LinesForBetterOne * count;
    const bool done =
        better && count && countOf(me, item) >= needed && pay(me, RedInk, int64_t(better->Essence) * count);
    if (done) {
        take(me, item, needed);
        put(me, better->Id, count);
    }
    using Answer = MSG_RESP_COMPOSEHEROPOSY;
    me.send(Answer{.result = done ? Answer::Made : Answer::BagFull});
}

void melt(Account& me, const MSG_REQUEST_PAIR& request) {  // message 1536: makes any line of the same level
    const auto [a, b] = std::pair(request.first, request.second);
    const T_EquipmentLvlInfo *first = tables().GetEquipmentLvlInfo(a),
                             *second = tables().GetEquipmentLvlInfo(b);
    const bool fit = first && second && first->Lvl == second->Lvl && first->Lvl <= HighestToMelt;
    const bool has = a == b ? countOf(me, a) >= 2 : countOf(me, a) >= 1 && countOf(me, b) >= 1;
    using Answer = MSG_RESP_MELTINGHEROPOSY;
    if (!fit || !has || !pay(me, BlueInk, tables().GetHeroPosyMeltingBlueEssence(first->Lvl)))
        return me.send(Answer{.result = Answer::Refused});
    take(me, a);
    take(me, b);
    const std::vector<T_EquipmentInfo>& families = tables().equipment();
    const T_EquipmentInfo& family = families[me.get<Writings>().draw() % families.size()];
    const uint16_t made = family.Levels[first->Lvl - 1u].Id;
    put(me, made);
    me.send(Answer{.result = Answer::Made, .made = made});
}

constexpr Number<MSG_RESP_RUNES> Exchanged = 1564, Upgraded = 1566;

void answer(Account& me, Number<MSG_RESP_RUNES> id, MSG_RESP_RUNES::Result result) {
    auto m = blank<MSG_RESP_RUNES>(id);
    m.result = result;
    me.send(m);
}

// Returns the rune that is made from these lines; null if there is none.
const T_EquipmentLvlInfo* runeFrom(const std::vector<int32_t>& lines) {
    tables().GetRunesLvlInfoById(0);  // loads the table
    for (const T_EquipmentInfo& family : tables().runes())
        for (const T_EquipmentLvlInfo& rune : family.Levels)
            if (rune.FormulaID == lines) return &rune;
    return nullptr;
}

void exchange(Account& me, const MSG_REQUEST_EXCHANGERUNES& m) {
    const auto count = int(std::min(m.count, MostAtOnce));
    std::vector<int32_t> lines;
    std::vector<Goods> costs;
    for (uint16_t id : m.items) {
        if (!id) continue;
        lines.push_back(id);
        costs.push_back({.type = CostItem, .id = id, .amount = count});
    }
    const T_EquipmentLvlInfo* rune = runeFrom(lines);
    if (!rune || count < 1 || !payAll(me, costs)) return answer(me, Exchanged, MSG_RESP_RUNES::TooLittle);
    put(me, rune->Id, count);
    answer(me, Exchanged, MSG_RESP_RUNES::Done);
}

void upgrade(Account& me, const MSG_REQUEST_UPGRADERUNES& m) {
    const auto id = uint16_t(m.rune);
    const auto count = int(std::min(m.count, MostAtOnce));
    const T_EquipmentLvlInfo *row = tables().GetRunesLvlInfoById(id), *better = tables().nextGearLevel(id);
    const bool has = row && better && count >= 1 && countOf(me, id) >= row->RuneNum * count &&
                     countOf(me, uint16_t(row->ItemId)) >= row->ItemCount * count;
    if (!has || !pay(me, RedInk, int64_t(row->Essence) * count))
        return answer(me, Upgraded, MSG_RESP_RUNES::TooLittle);
    take(me, id, row->RuneNum * count);
    if (row->ItemId) take(me, uint16_t(row->ItemId), row->ItemCount * count);
    put(me, better->Id, count);
    answer(me, Upgraded, MSG_RESP_RUNES::Done);
}

}  // namespace

Verse& verseOf(Account& owner, uint8_t hero) { return owner.get<Writings>().byHero[hero]; }

void InstallRunes() {
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        const Verse verse = verseOf(owner, hero.id);
        spec.posyLevel = verse.level;
        spec.posys = verse.places;
    });
    whenHeroRemoved([](Account& me, uint8_t hero) { me.get<Writings>().byHero.erase(hero); });
    on(inlay);
    on(1531, compose);
    on(1533, raiseLevel);
    on(1536, melt);
    on(exchange);
    on(upgrade);
}

}  // namespace sample
