// Offers the player the rewards that he has missed while he was away: half of them for free, all for sparks.
// Players who return after a long time, or by a notification, get a gift, but at most one a week.
#include <cmath>

#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/NetCenter/RecoveryMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

// What the player gets back for each missed turn of an activity. Activities that aren't listed aren't
// offered.
constexpr ResourcesBackReward Offered[] = {
    {.activity = MissedDungeons, .money = 3'000, .crystal = 2'000},
    {.activity = MissedContests, .honor = 200, .keepsakes = 4},
    {.activity = MissedLuggage, .item = {TalentTea, 2}},
};
// The currencies in `Offered`. A currency that is missing here is neither offered nor paid.
constexpr std::pair<Money, uint32_t ResourcesBackReward::*> Currencies[] = {
    {Coins, &ResourcesBackReward::money},
    {Dew, &ResourcesBackReward::crystal},
    {Ribbons, &ResourcesBackReward::honor},
    {Keepsakes, &ResourcesBackReward::keepsakes},
};
constexpr uint8_t MostMissed = 5;

struct Missed {
    // All players except `Newcomer` begin with some missed turns, so that the screen isn't empty.
    explicit Missed(const Account& owner) {
        if (owner.userId != Newcomer)
            times[MissedDungeons] = 2, times[MissedContests] = times[MissedLuggage] = 1;
    }
    uint8_t times[MissedLeague + 1] = {};  // missed turns whose rewards are still offered, by activity
    double lastSeen = 0;
};
static_assert(std::ranges::all_of(Offered, [](auto& turn) { return turn.activity <= MissedLeague; }),
              "`Missed::times` has no room for this activity");

ResourcesBackReward offerOf(const ResourcesBackReward& turn, uint8_t times) {
    ResourcesBackReward offer{.activity = turn.activity, .missed = times};
    offer.item = {turn.item.id, uint16_t(turn.item.count * times)};
    for (auto [kind, amount] : Currencies) offer.*amount = turn.*amount * times;
    return offer;
}

void sendOffers(Account& me) {
    MSG_RESP_RESOURCEBACK_INFO m{};
    const Missed& missed = me.get<Missed>();
    for (const ResourcesBackReward& turn : Offered)
        if (const uint8_t times = missed.times[turn.activity]) m.offers[m.count++] = offerOf(turn, times);
    me.send(m, m.offers, m.count);
}

void give(Account& me, const MSG_REQUEST_GETRESOURCEBACK& m) {
    const auto turn = std::ranges::find(Offered, m.activity, &ResourcesBackReward::activity);
    if (turn == std::end(Offered)) return;
    uint8_t& times = me.get<Missed>().times[m.activity];
    if (!times) return;
    MSG_RESP_RESOURCEBACK_GET reply{};
    reply.activity = m.activity;
    const int row = m.activity + 1;  // activities count from 0, the table's rows from 1
    if (m.all && !pay(me, Sparks, tables().GetResourceRecoveryCash(row) * times)) {
        reply.result = reply.TooPoor;
        return me.send(reply);
    }
    const ResourcesBackReward offer = offerOf(*turn, times);
    const int divisor = m.all ? 1 : 2;
    for (auto [kind, amount] : Currencies) earn(me, kind, offer.*amount / divisor);
    if (offer.item.count) put(me, offer.item.id, offer.item.count / divisor);
    times = 0;
    me.send(reply);
}

struct Welcome {
    double next = 0;     // when the next gift is possible
    bool waits = false;  // whether the next login calls `greet`
};

void greet(Account& me) {
    constexpr int daysBetweenGifts = 7;
    if (now() < me.get<Welcome>().next) return;
    me.get<Welcome>().next = now() + ms(daysBetweenGifts * Day);
    MSG_RESP_PUSHUSER_REWARD m{{}};
    setText(m.title, "Welcome back!");
    setText(m.text, "The lamp was lit every evening. This is from all of us.");
    for (const ItemInfo& gift : {ItemInfo{Hourglass15, 3}, {TalentTea, 2}, {SurpriseParcel, 1}}) {
        m.items[m.itemCount++] = {.count = gift.count, .id = gift.id, .type = RewardItem};
        put(me, gift.id, gift.count);
    }
    me.send(m);
}

}  // namespace

void InstallRecovery() {
    // Each whole day of absence counts as one missed turn of each offered activity, up to `MostMissed`.
    eachStep([](Account& me) {
        Missed& missed = me.get<Missed>();
        const auto dayOf = [](double moment) { return std::floor(moment / ms(Day)); };
        const double before = std::exchange(missed.lastSeen, now()), away = dayOf(now()) - dayOf(before) - 1;
        if (!before || away < 1) return;
        for (const ResourcesBackReward& turn : Offered) {
            uint8_t& times = missed.times[turn.activity];
            times = uint8_t(std::min(times + away, double(MostMissed)));
        }
        constexpr int longAbsence = 2;  // days
        if (away >= longAbsence) me.get<Welcome>().waits = true;
    });
    atLogin([](Account& me) {
        sendOffers(me);
        if (std::exchange(me.get<Welcome>().waits, false)) greet(me);
    });
    on(1670, sendOffers);
    on(give);
    on(6004, greet);  // `MSG_REQUEST_PUSHUSER`: a notification has called the player back
}

}  // namespace sample
