// What the fair sells: the goods of the lucky stall, and tin pigs.
#include "server/Activity.h"
#include "server/Fair.h"

namespace sample {

namespace {

// --- The stall: it shows `Shown` goods that follow each other in `wares`

constexpr int GoodsPrice = 10, LuckPrice = 2;  // for other goods, and for another discount: in brass buttons
constexpr int BestLuck = 60, LuckStep = 5;     // discounts, in percent: from 5 to 60
constexpr uint8_t Shown = 6;

struct Ware {
    AC_Reward_Info good;
    uint32_t price;    // price without the discount
    uint8_t currency;  // an `AC_LuckMallGoods::Currency`
};
constexpr uint8_t InSparks = AC_LuckMallGoods::Credits, InButtons = AC_LuckMallGoods::Coins;
constexpr Ware wares[] = {
    {item(Hourglass5, 5), 99, InSparks},   {item(Hourglass15, 3), 120, InSparks},
    {item(TalentTea, 2), 12, InButtons},   {item(WishingPenny, 2), 10, InButtons},
    {item(Hourglass60, 1), 150, InSparks}, {item(BagOfCoins, 5), 8, InButtons},
    {item(MorningBell, 1), 60, InSparks},  {item(WelcomeBasket, 1), 200, InSparks},
    {item(BagOfDew, 5), 8, InButtons},     {item(TrailSnack, 2), 30, InSparks},
};

int priceOf(const Ware& ware, int discount) {
    constexpr int half = 50;  // rounds to whole sparks or buttons
    return int(ware.price * unsigned(100 - discount) + half) / 100;
}
// `place`: of the goods that are shown, from 0.
const Ware& wareAt(const Fair& state, int place) {
    return wares[(state.wares + place) % int(std::size(wares))];
}

// Returns the number of goods.
uint8_t fillGoods(const Fair& state, AC_LuckMallGoods (&goods)[8]) {
    for (int i = 0; i < Shown; ++i) {
        const Ware& ware = wareAt(state, i);
        goods[i] = {.good = ware.good,
                    .price = ware.price,
                    .currency = ware.currency,
                    .bought = hasBit(state.waresBought, i)};
        goods[i].good.extra = uint16_t(i + 1);  // number of the article, from 1
    }
    return Shown;
}

void showOtherGoods(Fair& state) {
    constexpr int count = int(std::size(wares));
    state.wares = uint8_t((state.wares + 1 + chance(count - 1)) % count);  // never the same as before
    state.waresBought = 0;
}

// Draws another discount. It is free every few hours, and the player can pay for further ones. If he requests
// other goods, he always has to pay, and also gets another discount.
void tryLuck(Account& me, const MSG_REQUEST_AC_GAME& request) {
    const bool newGoods = request.choice, paid = request.value;
    Fair& state = fair(me);
    if (request.mark != StallMark) return;
    constexpr uint8_t refused = 3;
    MSG_RESP_AC_LUCKMALLL_REFRESH m{};
    m.mark = request.mark;
    const bool isFree = !newGoods && now() >= state.nextLuck;
    if (paid ? payButtons(me, newGoods ? GoodsPrice : LuckPrice) : isFree) {
        state.discount = uint8_t(LuckStep + LuckStep * chance(BestLuck / LuckStep));
        if (!paid) state.nextLuck = now() + seconds(AFewHours);
        if (newGoods) showOtherGoods(state);
    } else {
        m.result = refused;
    }
    m.newGoods = newGoods;
    m.discount = state.discount;
    m.count = fillGoods(state, m.goods);
    m.nextFree = secondsTo(state.nextLuck);
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

void sellWare(Account& me, const MSG_REQUEST_AC_LUCKMALL_BUY& request) {
    Fair& state = fair(me);
    const int place = request.number - 1;
    if (request.mark != StallMark || place < 0 || place >= Shown || hasBit(state.waresBought, place)) return;
    MSG_RESP_AC_LUCKMALLL_BUY m{};
    m.mark = request.mark;
    m.number = request.number;
    if (mayPlay(me, m)) {
        const Ware& ware = wareAt(state, place);
        const int price = priceOf(ware, state.discount);
        const bool isPaid = ware.currency == InSparks ? pay(me, Sparks, price) : payButtons(me, price);
        if (!isPaid) return;
        setBit(state.waresBought, place);
        win(me, {&ware.good, 1});
    }
    m.discount = state.discount;
    m.count = fillGoods(state, m.goods);
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

// --- The tin pig: the first one is free and full; the larger ones have to be bought

using Bank = MSG_RESP_AC_TAG_SAVINGBANK_INFO;
constexpr int PigProduct = 141;    // the pig's number in the store
constexpr float PigPrice = 1.99f;  // in `ownCurrency()`
constexpr int Levels = 3, Rewards = 3;
constexpr uint32_t levelSizes[Levels] = {300, 900, 2'000};
constexpr AC_Reward_Info levelRewards[Levels][Rewards] = {
    {item(Hourglass5, 5), money(RewardMoney, 20'000), item(TalentTea, 2)},
    {item(Hourglass15, 5), money(RewardCrystal, 30'000), item(MorningBell, 2)},
    {item(WelcomeBasket, 2), money(RewardCredits, 300), item(Hourglass60, 3)}};

// The level of the current pig, from 0. When the player has had all pigs, that of the last one.
int levelOf(const Fair& state) { return std::min<int>(state.banksTaken, Levels - 1); }

Bank::State bankState(const Fair& state) {
    if (state.banksTaken >= Levels) return Bank::Taken;
    const bool isFirst = !state.banksTaken;
    return isFirst || state.bankBought ? Bank::Ready : Bank::ForSale;
}

// Fills in what the page of the pig and the answer to breaking it have in common.
template <class Record>
void showBank(const Fair& state, Record& m) {
    const int level = levelOf(state);
    m.state = bankState(state);
    m.picture = uint8_t(level + 1);
    m.capacity = levelSizes[level];
    m.saved = m.state == Bank::ForSale ? m.capacity / 3 : m.capacity;  // the pig fills up when it is bought
    m.product = PigProduct;
    m.price = PigPrice;
    m.rewardCount = Rewards;
    copy(levelRewards[level], m.rewards);
}

void sendLevels(Account& me) {
    MSG_RESP_AC_TAG_SAVINGBANK_REWARD_INFO all{};
    all.mark = BankMark;
    all.current = uint8_t(levelOf(fair(me)) + 1);
    for (int i = 0; i < Levels; ++i) {
        auto& row = all.levels[all.count++];
        row.amount = levelSizes[i];
        row.id = row.picture = uint8_t(i + 1);
        row.rewardCount = Rewards;
        copy(levelRewards[i], row.rewards);
    }
    me.send(all);
}

void breakBank(Account& me, const MSG_REQUEST_AC_GAME& request) {
    Fair& state = fair(me);
    if (request.mark != BankMark || bankState(state) != Bank::Ready) return;
    auto m = replyTo<MSG_RESP_AC_SAVINGBANK_GAIN>(request.mark);
    if (mayPlay(me, m)) {
        const auto& won = levelRewards[state.banksTaken++];
        state.bankBought = 0;
        win(me, won);
        m.gainedCount = Rewards;
        copy(won, m.gained);
        showBank(state, m);
        sendLevels(me);
    }
    me.send(m);
}

}  // namespace

void sendStall(Account& me) {
    const Fair& state = fair(me);
    auto m = infoOf<MSG_RESP_AC_TAG_LUCKMALL_INFO>(
        me, StallMark, "The lucky stall",
        "Everything must go! How cheap it goes is up to your luck, and luck can be tried again.");
    m.nextFree = secondsTo(state.nextLuck);
    m.newGoodsPrice = GoodsPrice;
    m.newDiscountPrice = LuckPrice;
    m.discount = state.discount;
    m.bestDiscount = BestLuck;
    m.count = fillGoods(state, m.goods);
    me.send(m);
    std::vector<AC_Reward_Info> all;
    for (const Ware& ware : wares) all.push_back(ware.good);
    sendPool<MSG_RESP_AC_TAG_LUCKMALL_REWARD>(me, StallMark, all);
    sendText<MSG_RESP_AC_CONTENT_SHORT>(
        me, 6098, StallMark,
        "Everything here can be bought once. Another discount is free every few "
        "hours and costs two brass buttons otherwise; new goods cost ten.");
}

void sendBank(Account& me) {
    auto m = infoOf<Bank>(me, BankMark, "The tin pig",
                          "It has eaten what fell off your carts. One good knock, and it's all yours.");
    setText(m.tip, "The next pig is larger.");
    m.currency = ownCurrency();
    showBank(fair(me), m);
    me.send(m);
    sendLevels(me);
    sendText(
        me, 6082, BankMark,
        "The first pig is full: break it. Each of the next ones is larger, and full as soon as it's yours.");
}

bool sellTinPig(Account& buyer, int product) {
    Fair& state = fair(buyer);
    if (product != PigProduct || bankState(state) != Bank::ForSale) return false;
    state.bankBought = 1;
    buyer.send(MSG_RESP_AC_SAVINGBANK_UPDATESTATUS{.mark = BankMark, .state = Bank::Ready});
    return true;
}

void InstallFairStalls() {
    on(6100, tryLuck);
    on(sellWare);
    on(6084, breakBank);
}

}  // namespace sample
