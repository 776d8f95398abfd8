// Verses and runes: the workshop that makes them, and those that heroes have.
#include "server/Runes.h"

#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Net/PairRequest.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

constexpr int HighestMelted = 5;  // lines of this level are the best that two lines melt into
constexpr int LinesForBetterOne = 4;
constexpr uint32_t MostAtOnce = 9999;  // runes that a request can make

bool isRune(uint16_t item) { return item > LastLine; }

struct Writings {
    explicit Writings(Account& owner) {
        constexpr uint8_t strongHeroes[] = {9, 10};  // their ids
        if (owner.userId == Tilda)
            for (uint8_t hero : strongHeroes) byHero[hero] = {.level = 6};
    }
    std::map<uint8_t, Verse> byHero;
    uint32_t melted = 0;  // how often the player has melted lines
    auto fields() { return std::tie(byHero, melted); }
};

const T_EquipmentLvlInfo* next(uint16_t id) {
    const T_EquipmentLvlInfo* row = tables().GetConsumeItemInfo(id);
    const T_EquipmentInfo* family = row ? tables().GetEquipmentFamily(id) : nullptr;
    return family && row->Lvl < family->Levels.size() ? &family->Levels[row->Lvl] : nullptr;
}

// Returns what is in a place to the bag.
void empty(Account& me, uint16_t& place) {
    if (place) put(me, std::exchange(place, uint16_t(0)));
}

bool insert(Account& me, Verse& verse, uint16_t& place, uint16_t item) {
    const T_EquipmentLvlInfo* row = tables().GetConsumeItemInfo(item);
    const T_InscriptionLvlInfo* craft = tables().GetInscriptionLvlInfo(verse.level);
    if (!row || !craft || row->Lvl > craft->LvlMax || !take(me, item)) return false;
    // A hero can't have a rune and lines of a verse at once.
    const bool replacesAll = isRune(item) || isRune(verse.places[0]);
    for (uint16_t& other : verse.places)
        if (replacesAll || &other == &place) empty(me, other);
    (isRune(item) ? verse.places[0] : place) = item;
    return true;
}

bool remove(Account& me, uint16_t& place, uint16_t item) {
    if (place != item) return false;
    empty(me, place);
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
                   .result = done ? Answer::Done : Answer::BagIsFull});
}

void raiseLevel(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1533
    const Hero* hero = me.get<Heroes>().find(uint32_t(m.value));
    if (!hero) return;
    Verse& verse = verseOf(me, hero->id);
    const T_InscriptionLvlInfo* row = tables().GetInscriptionLvlInfo(uint8_t(verse.level + 1));
    const T_HeroInfo* kind = tables().GetHeroInfo(hero->kind);
    if (row && kind && kind->Star >= row->StarNeed && me.get<Purse>()[Dew] >= row->Crystal &&
        pay(me, BlueInk, row->Essence) && pay(me, Dew, row->Crystal))
        ++verse.level;
    me.send(MSG_RESP_UPGRADEPOSY{.hero = uint32_t(m.value), .level = verse.level});
}

void compose(Account& me, const MSG_REQUEST_PAIR& m) {  // message 1531: makes lines of the next level
    const auto [item, count] = std::pair(m.first, m.second);
    const T_EquipmentLvlInfo* made = next(item);
    const bool done = made && count && countOf(me, item) >= LinesForBetterOne * count &&
                      pay(me, RedInk, int64_t(made->Essence) * count) &&
                      take(me, item, LinesForBetterOne * count);
    if (done) put(me, made->Id, count);
    using Answer = MSG_RESP_COMPOSEHEROPOSY;
    me.send(Answer{.result = done ? Answer::Made : Answer::NoRoom});
}

void melt(Account& me, const MSG_REQUEST_PAIR& request) {  // message 1536: makes any line of the same level
    const auto [a, b] = std::pair(request.first, request.second);
    const T_EquipmentLvlInfo *first = tables().GetEquipmentLvlInfo(a),
                             *second = tables().GetEquipmentLvlInfo(b);
    MSG_RESP_MELTINGHEROPOSY m{.result = MSG_RESP_MELTINGHEROPOSY::Refused};
    const bool has = first && second && first->Lvl == second->Lvl && first->Lvl <= HighestMelted &&
                     countOf(me, a) >= 1 + (a == b) && countOf(me, b) >= 1;
    if (has && pay(me, BlueInk, tables().GetHeroPosyMeltingBlueEssence(first->Lvl)) && take(me, a) &&
        take(me, b)) {
        const auto& families = tables().equipment();
        // Multiplying scatters consecutive counts.
        const uint32_t chance = me.get<Writings>().melted++ * 2654435761u >> 8;
        m.made = families[chance % families.size()].Levels[first->Lvl - 1u].Id;
        m.result = m.Made;
        put(me, m.made);
    }
    me.send(m);
}

constexpr Number<MSG_RESP_RUNES> Exchanged = 1564, Upgraded = 1566;

void answer(Account& me, Number<MSG_RESP_RUNES> id, MSG_RESP_RUNES::Result result) {
    auto m = blank<MSG_RESP_RUNES>(id);
    m.result = result;
    me.send(m);
}

void exchange(Account& me, const MSG_REQUEST_EXCHANGERUNES& m) {
    const auto count = int(std::min(m.count, MostAtOnce));
    std::vector<int32_t> formula;
    for (uint16_t id : m.items)
        if (id) formula.push_back(id);
    tables().GetRunesLvlInfoById(0);  // loads the table
    for (const T_EquipmentInfo& family : tables().runes())
        for (const T_EquipmentLvlInfo& rune : family.Levels) {
            if (formula.empty() || rune.FormulaID != formula || count < 1) continue;
            std::vector<Goods> costs;
            for (int32_t id : formula) costs.push_back({CostItem, id, count});
            if (!payAll(me, costs)) continue;
            put(me, rune.Id, count);
            return answer(me, Exchanged, MSG_RESP_RUNES::Done);
        }
    answer(me, Exchanged, MSG_RESP_RUNES::TooLittle);
}

void upgrade(Account& me, const MSG_REQUEST_UPGRADERUNES& m) {
    const auto id = uint16_t(m.rune);
    const auto count = int(std::min(m.count, MostAtOnce));
    const T_EquipmentLvlInfo *row = tables().GetRunesLvlInfoById(id), *made = next(id);
    if (!row || !made || count < 1 || countOf(me, id) < row->RuneNum * count ||
        countOf(me, uint16_t(row->ItemId)) < row->ItemCount * count ||
        !pay(me, RedInk, int64_t(row->Essence) * count))
        return answer(me, Upgraded, MSG_RESP_RUNES::TooLittle);
    take(me, id, row->RuneNum * count);
    if (row->ItemId) take(me, uint16_t(row->ItemId), row->ItemCount * count);
    put(me, made->Id, count);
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
