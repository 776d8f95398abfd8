// Festivals, where players exchange tokens, money or heroes for rewards. The games of the fair are elsewhere:
// see Fair.h.
#include "server/Festivals.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/FestivalsMessages.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Rewards.h"

namespace sample {

namespace {

constexpr uint32_t FirstFairGuide = 993'607;  // id of a text

constexpr FestivalGoods item(E_Item id, uint16_t count) { return {RewardItem, id, count}; }
constexpr FestivalGoods money(E_RewardType kind, uint16_t amount) { return {uint16_t(kind), 0, amount}; }
// Any hero of this kind, whatever his levels.
constexpr FestivalHeroInfo anyHero(uint16_t kind) { return {.kind = kind, .level = 1, .skillLevel = 1}; }

struct Festival {
    uint8_t id, kind;
    uint32_t banner, name, help, guide;  // the last three are ids of texts
    double days;
    FestivalExchange exchanges[5];
};
constexpr Festival appleFair = {
    .id = 1,
    .kind = MSG_RESP_FESTIVAL_INFO::SwapsGoods,
    .banner = 1,
    .name = 993'601,
    .help = 993'602,
    .guide = 993'603,
    .days = 3,
    .exchanges = {
        {.costs = {item(FairToken, 5)}, .rewards = {item(SurpriseParcel, 1)}, .limit = 3, .id = 1},
        {.costs = {item(FairToken, 2)}, .rewards = {item(Hourglass60, 1)}, .limit = 10, .id = 2},
        {.costs = {item(FairToken, 1), money(RewardHonor, 100)},
         .rewards = {item(TalentTea, 1), item(Hourglass5, 2)},
         .id = 3},
        {.costs = {money(RewardMoney, 20'000)}, .rewards = {item(FairToken, 1)}, .limit = 5, .id = 4}}};
constexpr Festival helloGoodbye = {
    .id = 2,
    .kind = MSG_RESP_FESTIVAL_INFO::SwapsHeroes,
    .banner = 2,
    .name = 993'604,
    .help = 993'605,
    .guide = 993'605,
    .days = 2,
    .exchanges = {{.heroes = {anyHero(OldBodkin)},
                   .costs = {money(RewardHonor, 500)},
                   .rewards = {item(SurpriseParcel, 2), money(RewardCredits, 10)},
                   .limit = 3,
                   .id = 11},
                  {.heroes = {anyHero(OldBodkin), anyHero(WispCaraway)},
                   .rewards = {item(WelcomeBasket, 1)},
                   .limit = 1,
                   .id = 12}}};
constexpr const Festival* festivals[] = {&appleFair, &helloGoodbye};

struct Swaps {
    // For a newcomer festivals begin on the third day, since there is enough else to see before.
    explicit Swaps(Account& owner) {
        const double thirdDay = midnight() + ms(Day);  // when `endOf` lets festivals begin
        if (owner.userId == Newcomer)
            for (const Festival* festival : festivals)
                ends[festival->id] = thirdDay - ms(festival->days * Day);
    }

    std::map<uint16_t, uint16_t> times;  // how often each exchange was made during this festival
    std::map<uint8_t, double> ends;      // when each festival ends, by its id
    auto fields() { return std::tie(times, ends); }
};

// Returns when a festival ends or has ended. It is closed for as long as it was open; then it starts anew,
// with all exchanges.
double endOf(const Festival& festival, Swaps& swaps) {
    double& end = swaps.ends[festival.id];
    if (now() >= end + ms(festival.days * Day)) {
        end = now() + ms(festival.days * Day);
        for (const FestivalExchange& exchange : festival.exchanges) swaps.times.erase(exchange.id);
    }
    return end;
}

// Whether a festival is for this player: if it takes heroes, he needs more than a few.
bool isOpenTo(Account& me, const Festival& festival) {
    constexpr size_t few = 5;
    return !festival.exchanges[0].heroes[0].kind || me.get<Heroes>().crew.size() > few;
}

// Newcomers are given tokens at their first fair, so that they can exchange something even without battles.
struct FirstFair {
    double ends = 0;
};
void welcome(Account& newcomer, double end) {
    FirstFair& first = newcomer.get<FirstFair>();
    if (first.ends || newcomer.begins.level > 1 || end <= now()) return;
    constexpr int tokens = 2;
    first.ends = end;
    put(newcomer, FairToken, tokens);
}

void sendFestivals(Account& me) {
    Swaps& swaps = me.get<Swaps>();
    welcome(me, endOf(appleFair, swaps));
    uint8_t number = 0;
    for (const Festival* entry : festivals) {
        const Festival& festival = *entry;
        const double end = endOf(festival, swaps);
        MSG_RESP_FESTIVAL_INFO m{};
        const bool isFirst = &festival == &appleFair && end == me.get<FirstFair>().ends;
        m.guideText = isFirst ? FirstFairGuide : festival.guide;
        m.seconds = isOpenTo(me, festival) ? uint32_t(secondsUntil(end)) : 0;
        m.id = festival.id;
        m.state = m.seconds ? m.Open : 0;
        m.kind = festival.kind;
        m.ofAll = std::size(festivals);
        m.number = m.order = ++number;
        m.name = festival.name;
        m.banner = festival.banner;
        m.helpText = festival.help;
        for (const FestivalExchange& exchange : festival.exchanges) {
            if (!exchange.id) continue;
            m.exchanges[m.exchangeCount++] = exchange;
            if (const uint16_t times = swaps.times[exchange.id])
                m.taken[m.takenCount++] = {exchange.id, times};
        }
        me.send(m);
    }
}

// Whether these are the heroes that an exchange takes: as many as it names, of the same families in the
// same order, and none twice.
bool isFor(Account& me, const FestivalExchange& exchange, const std::vector<uint32_t>& heroes) {
    std::vector<uint16_t> families;
    for (const FestivalHeroInfo& hero : exchange.heroes)
        if (hero.kind) families.push_back(hero.kind);
    if (families.size() != heroes.size()) return false;
    for (size_t i = 0; i < heroes.size(); ++i) {
        const Hero* hero = me.get<Heroes>().find(heroes[i]);
        if (!hero || familyOf(hero->kind) != familyOf(families[i])) return false;
    }
    return heroes.size() < 2 || heroes[0] != heroes[1];
}

// Null: the festival has no such exchange.
const FestivalExchange* exchangeOf(uint8_t festival, uint16_t id) {
    for (const Festival* known : festivals)
        for (const FestivalExchange& exchange : known->exchanges)
            if (id && known->id == festival && exchange.id == id) return &exchange;
    return nullptr;
}

// Returns what `count` exchanges cost or give.
Goods severalOf(const FestivalGoods& goods, int count) {
    return {goods.type, goods.id, goods.amount * count};
}

void swapGoods(Account& me, const MSG_REQUEST_FESTIVAL_EXCHANGE& m) {  // message 1662
    using Answer = MSG_RESP_FESTIVAL_EXCHANGE;
    Answer reply{};
    reply.festival = m.festival;
    reply.exchange = m.exchange;
    const auto answer = [&](Answer::Result result) {
        reply.result = result;
        me.send(reply, reply.heroes, reply.heroCount);
    };
    Swaps& swaps = me.get<Swaps>();
    const auto ends = swaps.ends.find(m.festival);
    if (ends == swaps.ends.end() || ends->second <= now()) return answer(Answer::Over);
    const FestivalExchange* exchange = exchangeOf(m.festival, m.exchange);
    if (!exchange || !m.count) return answer(Answer::Failed);
    uint16_t& times = swaps.times[m.exchange];
    if (exchange->limit && times + m.count > exchange->limit) return answer(Answer::TooOften);
    const size_t heroCount = std::min<size_t>(m.heroCount, std::size(exchange->heroes));
    const std::vector<uint32_t> heroes(m.heroes, m.heroes + heroCount);
    if (!isFor(me, *exchange, heroes) || (!heroes.empty() && m.count > 1)) return answer(Answer::Failed);
    for (const FestivalGoods& cost : exchange->costs)
        if (!has(me, severalOf(cost, m.count))) return answer(Answer::TooLittle);

    for (const FestivalGoods& cost : exchange->costs) take(me, severalOf(cost, m.count));
    for (uint32_t hero : heroes) {
        removeHero(me, hero);
        reply.heroes[reply.heroCount++] = hero;
    }
    for (const FestivalGoods& reward : exchange->rewards)
        if (reward.amount) give(me, severalOf(reward, m.count));
    times = uint16_t(times + m.count);
    reply.times = times;
    answer(Answer::Done);
}

}  // namespace

bool isAppleFair(Account& me) { return endOf(appleFair, me.get<Swaps>()) > now(); }

// `endOf` isn't used, since it could begin a new fair, of which the game hasn't been told yet.
void dropFestivalItem(Account& winner) {
    if (winner.get<Swaps>().ends[appleFair.id] <= now()) return;
    put(winner, FairToken);
    winner.send(MSG_RESP_FESTIVAL_BATTLE_ITEM{.item = FairToken, .value = 1, .dropped = 1});
}

void InstallFestivals() {
    atLogin(sendFestivals);
    on(1660, sendFestivals);
    on(swapGoods);
}

}  // namespace sample
