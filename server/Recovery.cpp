// Offers the player the rewards that he has missed while he was away: half of them for free, all for sparks.
// Players who return after a long time, or by a notification, get a gift, but at most one a week.
#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/NetCenter/RecoveryMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

// The activities whose missed rewards players can get back here.
constexpr MissedActivity Offered[] = {MissedDungeons, MissedContests, MissedLuggage};
constexpr uint8_t MostMissed = 5;

struct Missed {
    explicit Missed(const Account& owner) {
        if (owner.userId != Newcomer)
            times[MissedDungeons] = 2, times[MissedContests] = times[MissedLuggage] = 1;
    }
    uint8_t times[MissedLeague + 1] = {};  // missed turns whose rewards are still offered, by activity
    double lastSeen = 0;
};

ResourcesBackReward offerOf(MissedActivity activity, uint8_t times) {
    ResourcesBackReward offer{.activity = activity, .missed = times};
    switch (activity) {
        case MissedDungeons:
            offer.money = 3'000u * times;
            offer.crystal = 2'000u * times;
            break;
        case MissedContests:
            offer.honor = 200u * times;
            offer.keepsakes = 4u * times;
            break;
        case MissedLuggage: offer.item = {TalentTea, uint16_t(2 * times)}; break;
        case MissedNights:
        case MissedLeague: break;  // not offered
    }
    return offer;
}

void sendOffers(Account& me) {
    MSG_RESP_RESOURCEBACK_INFO m{};
    const Missed& missed = me.get<Missed>();
    for (MissedActivity activity : Offered)
        if (missed.times[activity]) m.offers[m.count++] = offerOf(activity, missed.times[activity]);
    me.send(m, m.offers, m.count);
}

void give(Account& me, const MSG_REQUEST_GETRESOURCEBACK& m) {
    MSG_RESP_RESOURCEBACK_GET reply{};
    Missed& missed = me.get<Missed>();
    if (m.activity >= std::size(missed.times) || !missed.times[m.activity]) return;
    uint8_t& times = missed.times[m.activity];
    reply.activity = m.activity;
    if (m.all && !pay(me, Sparks, tables().GetResourceRecoveryCash(m.activity + 1) * times)) {
        reply.result = reply.TooPoor;
        return me.send(reply);
    }
    const ResourcesBackReward offer = offerOf(MissedActivity(m.activity), times);
    const int part = m.all ? 1 : 2;
    earn(me, Coins, offer.money / part);
    earn(me, Dew, offer.crystal / part);
    earn(me, Ribbons, offer.honor / part);
    earn(me, Keepsakes, offer.keepsakes / part);
    if (offer.item.count) put(me, offer.item.id, offer.item.count / part);
    times = 0;
    me.send(reply);
}

struct Welcome {
    double next = 0;     // when the next gift is possible
    bool waits = false;  // whether the next login calls `greet`
};

void greet(Account& me) {
    MSG_RESP_PUSHUSER_REWARD m{{}};
    constexpr int seldom = 7;  // days
    if (now() < me.get<Welcome>().next) return;
    me.get<Welcome>().next = now() + ms(seldom * Day);
    setText(m.title, "Welcome back!");
    setText(m.text, "The lamp was lit every evening. This is from all of us.");
    for (const ItemInfo& gift : {ItemInfo{Hourglass15, 3}, {TalentTea, 2}, {SurpriseParcel, 1}}) {
        m.items[m.itemCount++] = {gift.count, gift.id, RewardItem, 0};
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
        for (MissedActivity activity : Offered)
            missed.times[activity] = uint8_t(std::min(missed.times[activity] + away, double(MostMissed)));
        constexpr int longTime = 2;
        if (away >= longTime) me.get<Welcome>().waits = true;
    });
    atLogin([](Account& me) {
        sendOffers(me);
        if (std::exchange(me.get<Welcome>().waits, false)) greet(me);
    });
    on(1670, sendOffers);
    on(give);
    on(6004, greet);
}

}  // namespace sample
