// Packs that are on sale for some hours. Some are only for players who lack something.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/NetCenter/TriggerGiftMessages.h"
#include "server/Feature.h"
#include "server/Gifts.h"
#include "server/Rewards.h"

namespace sample {

namespace {

using Lack = MSG_REQUEST_TRIGGERGIFT_LACK;
// The packs' ids, which the accounts store.
constexpr uint16_t ForEverybody = 1, ForStars = Lack::FirstForPromotions,
                   ForVerses = Lack::FirstForInscriptions;

using Reward = TriggerGiftSubInfo::Reward;
// One of the offers of a pack.
struct Option {
    uint32_t product = 0;  // the store's number; 0: it costs `sparks`, not money
    float price = 0;       // in `ownCurrency()`
    uint16_t sparks = 0;
    Reward rewards[4];
};
struct Pack {
    uint16_t id;
    double hours;
    const char *title, *text;
    Option options[3];
};
constexpr Reward item(E_Item id, uint16_t count) { return {.amount = count, .id = id, .type = RewardItem}; }
constexpr Reward some(E_RewardType kind, uint16_t amount) {
    return {.amount = amount, .type = uint8_t(kind)};
}

const Pack packs[] = {
    {.id = ForEverybody,
     .hours = 20,
     .title = "Rainy Day Box",
     .text = "Granny Thistle clears out her cupboard. What isn't gone by tomorrow goes back in.",
     .options = {{.sparks = 80, .rewards = {item(Hourglass15, 3), some(RewardMoney, 10'000)}},
                 {.product = 111,
                  .price = 2.99f,
                  .rewards = {some(RewardCredits, 300), item(Hourglass60, 3), item(TalentTea, 2)}},
                 {.product = 112,
                  .price = 9.99f,
                  .rewards = {some(RewardCredits, 1'100), item(Hourglass60, 10), item(HeroPlaceItem, 1),
                              item(SurpriseParcel, 3)}}}},
    {.id = ForStars,
     .hours = 4,
     .title = "One More Star",
     .text = "So close! Here is what it takes to shine.",
     .options = {{.product = 113,
                  .price = 4.99f,
                  .rewards = {some(RewardHonor, 5'000), some(RewardMoney, 50'000), item(OldRecipe, 5)}},
                 {.sparks = 300, .rewards = {some(RewardHonor, 2'000)}}}},
    {.id = ForVerses,
     .hours = 4,
     .title = "A Better Verse",
     .text = "Ink and patience, mostly ink.",
     .options = {{.sparks = 200, .rewards = {some(RewardBlueEssence, 5'000)}}}},
};

struct LimitedPacks {
    struct Offered {
        double end = 0;
        uint8_t bought = 0;  // a bit for each option: bit 1 for the first
        auto fields() { return std::tie(end, bought); }
    };
    std::map<uint16_t, Offered> offered;
    auto fields() { return std::tie(offered); }
};

const Pack* find(uint16_t id) {
    const auto* pack = std::ranges::find(packs, id, &Pack::id);
    return pack == std::end(packs) ? nullptr : pack;
}

TriggerGiftInfo infoOf(Account& me, const Pack& pack) {
    const LimitedPacks::Offered& offered = me.get<LimitedPacks>().offered[pack.id];
    TriggerGiftInfo info{};
    info.seconds = uint32_t(secondsUntil(offered.end));
    info.id = pack.id;
    setText(info.title, pack.title);
    setText(info.text, pack.text);
    for (const Option& sold : pack.options) {
        if (!sold.product && !sold.sparks) continue;
        TriggerGiftSubInfo& option = info.options[info.optionCount++];
        option.index = info.optionCount;  // counts from 1
        option.product = sold.product;
        option.price = sold.product ? sold.price : float(sold.sparks);
        option.credits = sold.sparks;
        option.currency = sold.product ? ownCurrency() : 0;
        option.bought = offered.bought >> option.index & 1;
        option.mode = sold.product ? option.ForMoney : option.ForSparks;
        for (const Reward& reward : sold.rewards)
            if (reward.amount) option.rewards[option.rewardCount++] = reward;
    }
    return info;
}

// Offers a pack to a player who lacks something, and lets it pop up.
void announce(Account& me, const Pack& pack) {
    LimitedPacks::Offered& offered = me.get<LimitedPacks>().offered[pack.id];
    if (offered.end) return;  // the pack was offered before
    offered.end = now() + ms(pack.hours * Hour);
    MSG_RESP_TRIGGERGIFT_UPDATE m{};
    m.banner = 1;
    m.gift = infoOf(me, pack);
    m.gift.popsUp = 1;
    me.send(m);
}

// Sends the packs that are on sale.
void sendPacks(Account& me) {
    constexpr int beginners = 5;
    if (me.get<Profile>().level <= beginners) return;
    LimitedPacks& mine = me.get<LimitedPacks>();
    // The pack for everybody is offered at most every third day.
    const double onSale = ms(find(ForEverybody)->hours * Hour), pause = ms(3 * Day) - onSale;
    if (LimitedPacks::Offered& forAll = mine.offered[ForEverybody]; now() >= forAll.end + pause)
        forAll = {.end = now() + onSale, .bought = 0};
    for (const Pack& pack : packs) {
        if (mine.offered[pack.id].end <= now()) continue;
        MSG_RESP_TRIGGERGIFT_INFO m{};
        m.active = m.banner = m.hasGift = 1;
        m.gift = infoOf(me, pack);
        me.send(m);
    }
    MSG_RESP_TRIGGERGIFT_INFO end{};
    end.last = 1;
    me.send(end);
}

using Sale = MSG_RESP_TRIGGERGIFT_BUY;
enum Payment { ForItsSparks, PaidInStore };

// Sells an option of a pack: once, and while the pack is on sale. `index` counts from 1.
Sale::Result sell(Account& me, const Pack& pack, int index, Payment payment) {
    LimitedPacks::Offered& offered = me.get<LimitedPacks>().offered[pack.id];
    if (index < 1 || index > int(std::size(pack.options)) || offered.end <= now()) return Sale::NotForSale;
    const Option& option = pack.options[index - 1];
    if (offered.bought >> index & 1) return Sale::Bought;
    if (payment == ForItsSparks) {
        if (option.product || !option.sparks) return Sale::NotForSale;
        if (!pay(me, Sparks, option.sparks)) return Sale::TooPoor;
    }
    offered.bought = uint8_t(offered.bought | 1 << index);
    for (const Reward& reward : option.rewards)
        if (reward.amount) give(me, {reward.type, reward.id, reward.amount});
    return Sale::Sold;
}

// The pack for players who lack this. For a kind that the servers don't know, it is the one for verses.
uint16_t packFor(Lack::Kind kind) {
    switch (kind) {
        case Lack::Promotion: return ForStars;
        case Lack::Inscription: break;
    }
    return ForVerses;
}

void sendResult(Account& me, uint16_t pack, int index, Sale::Result result) {
    me.send(Sale{.gift = pack, .option = uint8_t(index), .result = result});
}

}  // namespace

bool sellLimitedPack(Account& buyer, int product) {
    if (!product) return false;  // options that cost sparks have the product 0
    for (const Pack& pack : packs)
        for (int index = 1; index <= int(std::size(pack.options)); ++index) {
            if (int(pack.options[index - 1].product) != product) continue;
            const Sale::Result result = sell(buyer, pack, index, PaidInStore);
            sendResult(buyer, pack.id, index, result);
            return result == Sale::Sold;
        }
    return false;
}

void InstallLimitedPacks() {
    atLogin(sendPacks);
    on(1950, sendPacks);  // the game asks for the list
    on(+[](Account& me, const MSG_REQUEST_TRIGGERGIFT_BUY& m) {
        if (const Pack* pack = find(m.gift))
            sendResult(me, m.gift, m.option, sell(me, *pack, m.option, ForItsSparks));
    });
    on(+[](Account& me, const Lack& m) { announce(me, *find(packFor(Lack::Kind(m.kind)))); });
}

}  // namespace sample
