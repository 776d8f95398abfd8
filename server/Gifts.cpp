// The gifts of the store, with a page for each kind.
#include "server/Gifts.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/GiftRecords.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Rewards.h"

namespace sample {

namespace {

using Offer = MSG_RESP_GIFTTASK_SUBCOMMENT_TEMP;

struct Sold {
    std::map<uint16_t, uint8_t> times;  // how often the player got each gift, by task
    uint32_t sparks = 0;                // bought so far
    auto fields() { return std::tie(times, sparks); }
};

struct Week {
    uint8_t mornings = 0;  // daily rewards that are still to come
};

struct Countdowns {
    int64_t day = today();                // the last day on which the player was online
    auto fields() { return std::tie(); }  // isn't saved
};

constexpr GiftReward item(E_Item id, int32_t count) {
    return {.amount = count, .id = id, .type = RewardItem};
}
constexpr GiftReward money(E_RewardType kind, int32_t amount) {
    return {.amount = amount, .type = uint8_t(kind)};
}

struct Page {
    uint8_t mark;      // a `GiftKind`; each gift names its page by this mark
    uint8_t hot;       // 1: marked as hot
    uint32_t seconds;  // length of its countdown, which then starts anew
    const char *title, *text = "";
};
constexpr Page pages[] = {
    {.mark = GiftPack,
     .hot = 1,
     .seconds = 2 * Day,
     .title = "The Mayor's Bundle",
     .text = "He packed it himself, and it took him all morning. Once for every town, and 60% off."},
    {.mark = GiftWeekly,
     .seconds = 6 * Day,
     .title = "A Good Week",
     .text = "A little today, and a little every morning until the week is over."},
    {.mark = GiftLocked, .seconds = 5 * Day, .title = "Two Tied Sacks"},
    {.mark = GiftForCredits, .seconds = 1 * Day, .title = "From Under the Counter"},
    {.mark = GiftFree, .seconds = 20 * Day, .title = "For a Stout Town"},
    {.mark = GiftTopUp, .seconds = 3 * Day, .title = "Buy Sparks, Get Gifts"},
};

struct Gift {
    uint16_t task;  // identifies the gift in the game's lists
    uint8_t mark;   // the page that shows it
    const char* title = "";
    float formerPrice = 0, price = 0;  // in `ownCurrency()`
    // By the page: the store's product, the price in sparks, or the battle power or bought sparks that it
    // requires.
    uint32_t value;
    uint8_t needed = 0;  // for gifts that cost sparks: how often a player can buy them; for `GiftLocked` 1
    uint32_t lockedUpTo = 0;  // for `GiftLocked`: the battle power that opens it
    GiftReward rewards[4], extra[2] = {};
};
constexpr Gift gifts[] = {
    {.task = 1,
     .mark = GiftPack,
     .price = 4.99f,
     .value = 101,
     .rewards = {money(RewardCredits, 500), money(RewardMoney, 40'000), item(Hourglass60, 2),
                 item(SurpriseParcel, 1)}},
    {.task = 2,
     .mark = GiftWeekly,
     .formerPrice = 9.99f,
     .price = 6.99f,
     .value = 102,
     .rewards = {money(RewardCredits, 300), item(TalentTea, 3)},
     .extra = {money(RewardCredits, 60), item(Hourglass5, 1)}},
    {.task = 3,
     .mark = GiftLocked,
     .title = "The light one",
     .formerPrice = 2.99f,
     .price = 1.99f,
     .value = 103,
     .needed = 1,
     .rewards = {money(RewardCredits, 200), item(Hourglass15, 2)}},
    {.task = 4,
     .mark = GiftLocked,
     .title = "The heavy one",
     .formerPrice = 19.99f,
     .price = 14.99f,
     .value = 104,
     .needed = 1,
     .lockedUpTo = 30'000,
     .rewards = {money(RewardCredits, 1'600), item(Hourglass60, 5), item(HeroPlaceItem, 1)}},
    {.task = 5,
     .mark = GiftForCredits,
     .title = "Builders' breakfast",
     .value = 60,
     .needed = 3,
     .rewards = {item(Hourglass5, 3), item(TrailSnack, 2)}},
    {.task = 6,
     .mark = GiftForCredits,
     .title = "Rainy day box",
     .value = 150,
     .needed = 1,
     .rewards = {money(RewardMoney, 30'000), money(RewardCrystal, 30'000)}},
    {.task = 7,
     .mark = GiftFree,
     .title = "Battle power",
     .value = 5'000,
     .rewards = {money(RewardHonor, 200), item(TalentTea, 1)}},
    {.task = 8,
     .mark = GiftFree,
     .title = "Battle power",
     .value = 50'000,
     .rewards = {money(RewardHonor, 2'000), item(SurpriseParcel, 2)}},
    {.task = 9,
     .mark = GiftTopUp,
     .title = "For 100 sparks bought",
     .value = 100,
     .rewards = {item(Hourglass5, 5)}},
    {.task = 10,
     .mark = GiftTopUp,
     .title = "For 1\u202F000 sparks bought",
     .value = 1'000,
     .rewards = {item(Hourglass60, 3), item(HeroPlaceItem, 1)}},
};

GiftTask taskOf(Account& me, const Gift& gift) {
    const Sold& sold = me.get<Sold>();
    const auto times = sold.times.find(gift.task);
    const uint8_t bought = times == sold.times.end() ? 0 : times->second;
    const uint32_t power = me.get<Profile>().battlePower();
    GiftTask task{.progress = bought, .id = gift.task, .reached = 1, .taken = bought > 0};
    switch (giftKind(gift.mark)) {
        case GiftLocked: task.reached = power >= gift.lockedUpTo; break;
        case GiftForCredits: task.taken = bought >= gift.needed; break;
        case GiftFree:
            task.progress = std::min(power, gift.value);
            task.reached = power >= gift.value;
            break;
        case GiftTopUp:
            task.progress = std::min(sold.sparks, gift.value);
            task.reached = sold.sparks >= gift.value;
            break;
        case GiftPack:
        case GiftWeekly: break;  // sold to everybody, once
    }
    return task;
}

// The battle power when the gifts were last sent; 0: the game hasn't requested them since the login.
struct SentPower {
    uint32_t value = 0;
    auto fields() { return std::tie(); }  // isn't saved
};

// Updates the gifts that depend on battle power. The game requests them only once.
void followPower(Account& me) {
    uint32_t& sent = me.get<SentPower>().value;
    const uint32_t power = me.get<Profile>().battlePower();
    if (!sent || power == sent) return;
    sent = power;
    MSG_RESP_UPDATEGIFTTASKINFO m{};
    for (const Gift& gift : gifts)
        if (gift.lockedUpTo || giftKind(gift.mark) == GiftFree) m.tasks[m.count++] = taskOf(me, gift);
    me.send(m, m.tasks, m.count);
}

const Gift* find(uint16_t task) {
    const Gift* gift = std::ranges::find(gifts, task, &Gift::task);
    return gift == std::end(gifts) ? nullptr : gift;
}

void giveAll(Account& me, std::span<const GiftReward> rewards) {
    for (const GiftReward& reward : rewards)
        if (reward.amount) give(me, {reward.type, reward.id, reward.amount});
}

// Gives the player a gift. False: he can't have it again.
bool handOver(Account& me, const Gift& gift) {
    constexpr uint8_t daysInWeek = 7;
    if (taskOf(me, gift).taken) return false;
    ++me.get<Sold>().times[gift.task];
    giveAll(me, gift.rewards);
    if (giftKind(gift.mark) == GiftWeekly) me.get<Week>().mornings = daysInWeek;
    MSG_RESP_UPDATEGIFTTASKINFO m{.count = 1, .tasks = {taskOf(me, gift)}};
    me.send(m, m.tasks, m.count);
    return true;
}

GiftPage recordOf(const Page& page) {
    GiftPage record{};
    record.seconds = page.seconds - uint32_t(engine::Time::calendar() % page.seconds);
    record.mark = page.mark;
    record.hot = page.hot;
    setText(record.title, page.title);
    setText(record.text, page.text);
    return record;
}

Offer recordOf(const Gift& gift) {
    constexpr uint16_t bundle = 1, sack = 3;  // numbers of pictures
    Offer offer{};
    offer.formerPrice = gift.formerPrice;
    offer.price = gift.price;
    offer.value = gift.value;
    offer.task = gift.task;
    offer.picture = gift.mark == GiftPack ? bundle : sack;
    offer.order = uint8_t(gift.task);
    offer.mark = gift.mark;
    offer.currency = ownCurrency();
    offer.needed = gift.needed;
    setText(offer.title, gift.title);
    for (const GiftReward& reward : gift.rewards)
        if (reward.amount) offer.rewards[offer.rewardCount++] = reward;
    for (const GiftReward& reward : gift.extra)
        if (reward.amount) offer.extra[offer.extraCount++] = reward;
    return offer;
}

void sendCatalogue(Account& me, const MSG_REQUEST_VALUE&) {  // message 1938
    for (size_t i = 0; i < std::size(pages);) {
        MSG_RESP_GIFTTASKCOMMENT m{};
        while (i < std::size(pages) && size_t(m.count) < std::size(m.pages))
            m.pages[m.count++] = recordOf(pages[i++]);
        me.send(m);
    }
    for (size_t i = 0; i < std::size(gifts);) {
        MSG_RESP_GIFTTASKSUBCOMMENT m{};
        while (i < std::size(gifts) && size_t(m.count) < std::size(m.offers))
            m.offers[m.count++] = recordOf(gifts[i++]);
        me.send(m);
    }
    MSG_RESP_GIFTTASKDETAILCOMMENT details{.mark = GiftWeekly};
    setText(details.text,
            "What comes every day waits under Rewards, Little rewards. Days on which you don't look in "
            "aren't lost.");
    me.send(details);
    constexpr uint16_t percentOff = 60;
    me.send(MSG_RESP_GIFTTASK_EXTENDURLINFO{.mark = GiftPack, .discount = percentOff});
    MSG_RESP_GIFTTASKINFO m{.last = 1};
    for (const Gift& gift : gifts) m.tasks[m.count++] = taskOf(me, gift);
    me.send(m);
    me.get<SentPower>().value = me.get<Profile>().battlePower();
}

void sellForSparks(Account& me, const MSG_REQUEST_GIFTTASK& m) {  // message 1934
    const Gift* gift = find(m.task);
    // `handOver` checks `taken`, too, but only after the player has paid.
    if (gift && giftKind(gift->mark) == GiftForCredits && !taskOf(me, *gift).taken &&
        pay(me, Sparks, gift->value))
        handOver(me, *gift);
    me.send(answer(1935, 0));
}

void giveFree(Account& me, const MSG_REQUEST_GIFTTASK& m) {  // message 1936
    const Gift* gift = find(m.task);
    if (gift && giftKind(gift->mark) == GiftFree && taskOf(me, *gift).reached) handOver(me, *gift);
    me.send(answer(1937, 0));
}

}  // namespace

bool sellGift(Account& buyer, int product) {
    for (const Gift& gift : gifts) {
        const GiftKind kind = giftKind(gift.mark);
        const bool isForMoney = kind == GiftPack || kind == GiftWeekly || kind == GiftLocked;
        if (isForMoney && int(gift.value) == product)
            return taskOf(buyer, gift).reached && handOver(buyer, gift);
    }
    return false;
}

bool hasWeeklyPack(Account& me) { return me.get<Week>().mornings > 0; }
void giveWeeklyReward(Account& me) {
    if (!hasWeeklyPack(me)) return;
    --me.get<Week>().mornings;
    for (const Gift& gift : gifts)
        if (giftKind(gift.mark) == GiftWeekly) giveAll(me, gift.extra);
}

void countBoughtSparks(Account& buyer, int sparks) {
    buyer.get<Sold>().sparks += uint32_t(sparks);
    for (const Gift& gift : gifts)
        if (giftKind(gift.mark) == GiftTopUp && taskOf(buyer, gift).reached) handOver(buyer, gift);
}

void InstallGifts() {
    on(1934, sellForSparks);
    on(1936, giveFree);
    on(1938, sendCatalogue);
    eachStep(followPower);
    atLogin([](Account& me) {
        me.get<SentPower>() = {};
        constexpr int beginners = 5;
        if (me.get<Profile>().level <= beginners) return;
        MSG_RESP_GIFTTASKSTATUS m{.code = m.On};
        m.marks[m.IconPlace] = 1;
        me.send(m);
    });
    // The countdowns end at midnight, and then start anew: the client has to request them again.
    eachStep([](Account& me) {
        if (isNewDay(me.get<Countdowns>().day))
            me.send(MSG_RESP_GIFTTASKSTATUS{.code = MSG_RESP_GIFTTASKSTATUS::Changed});
    });
}

}  // namespace sample
