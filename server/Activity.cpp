// The fair: notices, and one game of each kind. It lasts three days and begins anew; what is won comes by
// mail.
#include "server/Activity.h"

#include <algorithm>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "engine/base/Random.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Mail.h"

namespace sample {

namespace {

enum Mark : uint8_t {
    OpeningNews = 1,
    TicketNews = 2,
    BingoMark = 5,
    TurntableMark = 11,
    HeroMark = 21,
    EggMark = 31,
    BankMark = 41,
    ChestMark = 51,
    StallMark = 61,
    CardMark = 71
};
constexpr double ThreeDays = 3 * 86'400, AFewHours = 4 * 3'600;
constexpr int TurnPrice = 2, SquarePrice = 3, EggPrice = 3, DrawPrice = 20, TenDrawsPrice = 180, Squares = 16,
              UntilGolden = 5, GoodsPrice = 10, LuckPrice = 2, BestLuck = 60, CardsAtOnce = 3, FairSparks = 2;
const char ThePostcard[] = "You won this at the fair. Well played!";

constexpr AC_Reward_Info item(uint16_t id, uint16_t count, uint16_t extra = 0, uint8_t mark = 0) {
    return {count, id, extra, RewardItem, mark};
}
constexpr AC_Reward_Info money(uint8_t kind, uint16_t count, uint16_t extra = 0, uint8_t mark = 0) {
    return {count, 0, extra, kind, mark};
}

constexpr AC_Reward_Info ring[20] = {item(16, 2),        money(RewardMoney, 5'000),
                                     item(51, 1),        item(101, 3),
                                     item(301, 1, 0, 2), money(RewardCrystal, 5'000),
                                     item(17, 1),        item(102, 3),
                                     item(25, 1),        money(RewardCredits, 10, 0, 2),
                                     item(16, 2),        item(105, 1),
                                     item(42, 1),        item(101, 3),
                                     item(18, 1, 0, 2),  money(RewardMoney, 5'000),
                                     item(103, 1),       item(203, 1, 0, 2),
                                     item(102, 3),       money(RewardHonor, 200)};
constexpr AC_Reward_Info boxes[7] = {item(16, 5, 5),  item(51, 2, 10),  item(17, 4, 20),  item(42, 3, 35),
                                     item(18, 2, 55), item(203, 3, 80), item(301, 2, 120)};
constexpr AC_Reward_Info pool[] = {item(301, 1, 0, 1),
                                   item(18, 1, 0, 1),
                                   item(203, 1, 0, 1),
                                   money(RewardCredits, 10, 0, 1),
                                   item(51, 1),
                                   item(42, 1),
                                   item(17, 1),
                                   item(16, 2),
                                   item(101, 2),
                                   item(102, 2),
                                   item(103, 1),
                                   money(RewardMoney, 8'000),
                                   money(RewardCrystal, 8'000),
                                   item(105, 1),
                                   item(25, 1)};
constexpr int PoolSize = int(std::size(pool)), RarePrizes = 4;  // it begins with them
constexpr AC_Reward_Info perSquare[] = {item(101, 1), item(102, 1)};
constexpr AC_Reward_Info perCard[] = {item(301, 1), money(RewardCredits, 20)};

struct Ware {
    AC_Reward_Info good;
    uint32_t price;
    uint8_t currency;
};
constexpr Ware wares[] = {{item(16, 5), 99, 1},  {item(17, 3), 120, 1},  {item(51, 2), 12, 2},
                          {item(42, 2), 10, 2},  {item(18, 1), 150, 1},  {item(101, 5), 8, 2},
                          {item(203, 1), 60, 1}, {item(301, 1), 200, 1}, {item(102, 5), 8, 2},
                          {item(25, 2), 30, 1}};

struct Errand {
    uint8_t id;
    uint16_t hero;
    Deed deed;  // counted while the fair lasts
    uint16_t target;
    AC_Reward_Info rewards[2];
};
constexpr Errand errands[] = {{1, 211, Deed::TrainSoldier, 20, {item(16, 3), item(101, 5)}},
                              {2, 311, Deed::Raid, 5, {item(51, 2), item(102, 5)}},
                              {3, 491, Deed::Stage, 5, {item(203, 1), item(17, 2)}}};

struct Fair {
    double ends = 0;
    int32_t buttons = 60;
    uint16_t seen = 0;  // by the order of the entries
    uint8_t ticketTaken = 0;
    uint16_t spins = 0, boxesTaken = 0;
    uint16_t squares = 0;      // a bit for each
    uint32_t prizesTaken = 0;  // likewise
    uint16_t eggs = 0;
    double nextDraw = 0, nextLuck = 0, nextCards = 0;
    uint8_t discount = 15, wares = 0;
    uint8_t waresBought = 0, errandsTaken = 0, banksTaken = 0, bankBought = 0;
    uint8_t cardsTurned = 0, card = 0, prize = 0;
    int32_t raidsBefore = 0;  // when the card was turned
    int32_t doneBefore[std::size(errands)] = {};  // of each errand's deed, when the fair opened
};

int chance(int below) { return int(engine::randomInt() % below); }
const AC_Reward_Info& anyPrize() { return pool[chance(PoolSize)]; }
const AC_Reward_Info& rarePrize() { return pool[chance(RarePrizes)]; }
void win(Account& me, std::span<const AC_Reward_Info> rewards) {
    sendParcels(me, ThePostcard, goodsOf(rewards));
}

// Three days later the next one begins, with the buttons that were left.
Fair& fair(Account& me) {
    Fair& state = me.get<Fair>();
    if (now() < state.ends) return state;
    const int32_t buttons = state.buttons;
    state = {};
    state.buttons = buttons;
    state.ends = now() + ThreeDays * 1'000;
    for (size_t i = 0; i < std::size(errands); ++i) state.doneBefore[i] = done(me, errands[i].deed);
    return state;
}
uint32_t secondsTo(double time) { return uint32_t(std::max(0, secondsUntil(time))); }

void sendButtons(Account& me) {
    MSG_CHARGESERVER_UPDATE_ACCOINS m{{}, {}, uint32_t(fair(me).buttons)};
    me.send(m);
}
bool payButtons(Account& me, int count) {
    if (fair(me).buttons < count) return false;
    fair(me).buttons -= count;
    return true;
}

template <class Reply>
Reply replyTo(uint16_t id, uint8_t mark) {
    Reply m{};
    m.head = {sizeof m, id};
    m.mark = mark;
    m.seen = 1;
    return m;
}
// What is won needs room in the mail box, and the turn its buttons: they are taken. Else the reply says why
// not.
template <class Reply>
bool mayPlay(Account& me, Reply& m, int buttons = 0) {
    if (!hasRoomForParcels(me)) {
        m.result = Reply::MailFull;
    } else if constexpr (requires { Reply::TooPoor; }) {
        if (!payButtons(me, buttons)) m.result = Reply::TooPoor;
    }
    return !m.result;
}

template <size_t N>
void copy(std::span<const AC_Reward_Info> from, AC_Reward_Info (&to)[N]) {
    std::copy_n(from.begin(), std::min(from.size(), N), to);
}

// --- What goes on

struct Entry {
    ActivityType type;
    Mark mark;
    const char* title;
    void (*send)(Account&);  // all that its page shows
};
extern const Entry entries[10];

uint8_t bitOf(const Entry& entry) { return uint8_t(&entry - entries); }
uint8_t isSeen(Account& me, uint8_t mark) {
    for (const Entry& entry : entries)
        if (entry.mark == mark) return fair(me).seen >> bitOf(entry) & 1;
    return 1;
}

void sendFair(Account& me, const Message&) {  // 6050
    MSG_RESP_AC_INFO info{{}, uint32_t(fair(me).buttons), me.userId, {}, 1, {}};
    setText(info.address, me.world.address + "/fair-news");
    me.send(info);
    MSG_RESP_AC_OUTLINE list{};
    list.isLast = 1;
    for (const Entry& entry : entries) {
        AC_Outline_Info& row = list.entries[list.count++];
        setText(row.title, entry.title);
        row.type = entry.type;
        row.mark = entry.mark;
        row.seen = isSeen(me, entry.mark);
    }
    me.send(list);
}

std::string news(World&, std::map<std::string, std::string>&) {
    return pageInWords(
        R"(<News><Notices><Notice><MarkId>1</MarkId><Title>The fair is open</Title><List><Item><Type>1</Type><Content>Down by the Contest Green the tents are up, and the soup is free for the brave.

Every game takes brass buttons. You have some already; Fair Game Tickets bring more. Look under Games for what you like best!</Content></Item></List></Notice>)"
        R"(<Notice><MarkId>2</MarkId><Title>Sparks for you</Title><List><Item><Type>1</Type><Content>The Mayor found some sparks in his hat. He says they are yours, and nobody should ask.</Content></Item></List></Notice></Notices></News>)");
}

template <Mark mark>
void sendNotice(Account& me) {
    MSG_RESP_AC_TAG_NOTICE m{};
    m.detail.mark = mark;
    m.detail.amount = FairSparks;
    m.detail.action = mark == TicketNews ? AC_Notice_Detail_Info::TakeReward : AC_Notice_Detail_Info::Nothing;
    m.detail.taken = fair(me).ticketTaken;
    m.detail.seen = 1;
    me.send(m);
}

void takeNoticeReward(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6066
    if (request.mark != TicketNews || std::exchange(fair(me).ticketTaken, 1)) return;
    earn(me, Sparks, FairSparks);
    me.send(MSG_RESP_AC_NOTICE_GAIN{{}, 0, request.mark, 1});
}

// Long texts go in two pieces, the last one empty.
template <class Content = MSG_RESP_AC_CONTENT>
void sendText(Account& me, std::type_identity_t<Number<Content>> id, uint8_t mark, const char* text) {
    auto m = blank<Content>(id);
    m.mark = mark;
    setText(m.text, text);
    me.send(m);
    m.part = LastPart;
    setText(m.text, "");
    me.send(m);
}

template <class Info>
Info infoOf(Account& me, uint8_t mark) {
    Info m{};
    m.seconds = secondsTo(fair(me).ends);
    m.mark = mark;
    m.seen = isSeen(me, mark);
    return m;
}
template <class Info>
Info infoOf(Account& me, uint8_t mark, const char* title, const char* about) {
    Info m = infoOf<Info>(me, mark);
    setText(m.title, title);
    setText(m.about, about);
    return m;
}
template <class Pool>
void sendPool(Account& me, uint8_t mark, std::span<const AC_Reward_Info> rewards) {
    Pool m{};
    m.mark = mark;
    m.count = uint8_t(rewards.size());
    copy(rewards, m.rewards);
    me.send(m);
}

// --- The turntable

void sendTurntable(Account& me) {
    const Fair& state = fair(me);
    auto m = infoOf<MSG_RESP_AC_TAG_TRUNTABLE_INFO>(me, TurntableMark, "The turntable",
                                                    "Give it a push! The light runs round and stops at what "
                                                    "is yours. Whoever turns often finds boxes, too.");
    m.spins = state.spins;
    m.price = TurnPrice;
    m.luck = uint8_t(state.spins % 100);
    for (int i = 0; i < int(std::size(boxes)); ++i)
        if (state.spins >= boxes[i].extra)
            m.reached[m.reachedCount++] = {boxes[i].extra, uint8_t(state.boxesTaken >> i & 1), 0};
    me.send(m);
    MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD cells{};
    copy(ring, cells.cells);
    me.send(cells);
    sendPool<MSG_RESP_AC_TAG_TRUNTABLE_COUNTREWARD>(me, TurntableMark, boxes);
    sendText(me, 6055, TurntableMark,
             "One turn costs two brass buttons, ten cost twenty. Gold plates are rare. What you win comes by "
             "mail, and the boxes below open after so many turns.");
}

void turn(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6059
    if (request.mark != TurntableMark || (request.choice != 1 && request.choice != 10)) return;
    auto m = replyTo<MSG_RESP_AC_TRUNTABLE_BEGIN>(6060, request.mark);
    Fair& state = fair(me);
    if (mayPlay(me, m, TurnPrice * request.choice)) {
        std::vector<AC_Reward_Info> won;
        for (int i = 0; i < request.choice; ++i) {
            // Gold plates need a second chance.
            int cell = chance(20);
            if (ring[cell].mark) cell = chance(20);
            m.cells[m.count++] = uint8_t(cell + 1);
            won.push_back(ring[cell]);
        }
        state.spins = uint16_t(state.spins + request.choice);
        win(me, won);
    }
    m.spins = state.spins;
    m.luck = uint8_t(state.spins % 100);
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

void openTurntableBox(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6068
    auto m = replyTo<MSG_RESP_AC_TRUNTABLE_GAIN>(6069, request.mark);
    Fair& state = fair(me);
    for (int i = 0; i < int(std::size(boxes)); ++i) {
        if (boxes[i].extra != request.value || state.spins < request.value || state.boxesTaken >> i & 1)
            continue;
        state.boxesTaken = uint16_t(state.boxesTaken | 1 << i);
        win(me, {&boxes[i], 1});
        m.reward = boxes[i];
        me.send(m);
    }
}

// --- Bingo: a parcel at both ends of each row, each column and each diagonal

// Its squares, a bit for each, and the parcels, which are counted round the card from its upper left corner.
struct Line {
    uint16_t squares;
    uint8_t ends[2];
};
constexpr Line lines[] = {{0x000F, {7, 20}}, {0x00F0, {8, 19}}, {0x0F00, {9, 18}}, {0xF000, {10, 17}},
                          {0x1111, {2, 15}}, {0x2222, {3, 14}}, {0x4444, {4, 13}}, {0x8888, {5, 12}},
                          {0x8421, {1, 11}}, {0x1248, {6, 16}}};

std::vector<BingoPrize> prizesOf(const Fair& state) {
    std::vector<BingoPrize> prizes;
    for (const Line& line : lines)
        for (uint8_t end : line.ends)
            if ((state.squares & line.squares) == line.squares)
                prizes.push_back({end, 1, uint8_t(state.prizesTaken >> (end - 1) & 1), 0});
    return prizes;
}

void sendBingo(Account& me) {
    const Fair& state = fair(me);
    auto m = infoOf<MSG_RESP_AC_TAG_BINGO_INFO>(
        me, BingoMark, "Garden bingo",
        "Sixteen flower beds, sixteen faces. Cheer them up one by one; every full line brings a parcel.");
    m.price = SquarePrice;
    for (int i = 0; i < Squares; ++i)
        if (state.squares >> i & 1) m.cells[m.signedCount++] = uint8_t(i + 1);
    for (const BingoPrize& prize : prizesOf(state)) m.prizes[m.prizeCount++] = prize;
    me.send(m);
    MSG_RESP_AC_TAG_BINGO_GRIDREWARD rewards{};
    rewards.poolCount = uint8_t(PoolSize);
    rewards.signCount = std::size(perSquare);
    rewards.cardCount = std::size(perCard);
    copy(pool, rewards.pool);
    copy(perSquare, rewards.sign);
    copy(perCard, rewards.card);
    me.send(rewards);
    sendText(
        me, 6063, BingoMark,
        "A square costs three brass buttons and brings something at once. A full row, column or diagonal "
        "opens the parcels at both its ends. A full card brings the most.");
}

void signSquare(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6073
    Fair& state = fair(me);
    const int bit = request.choice - 1;
    if (request.mark != BingoMark || bit < 0 || bit >= Squares || state.squares >> bit & 1) return;
    auto m = replyTo<MSG_RESP_AC_BINGO_SIGN>(6074, request.mark);
    m.cell = request.choice;
    if (mayPlay(me, m, SquarePrice)) {
        state.squares = uint16_t(state.squares | 1 << bit);
        win(me, perSquare);
        if (state.squares == 0xFFFF) win(me, perCard);
        for (const BingoPrize& prize : prizesOf(state)) m.prizes[m.prizeCount++] = prize;
    }
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

void takePrize(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6075
    Fair& state = fair(me);
    const auto prizes = prizesOf(state);
    const auto prize = std::ranges::find(prizes, request.choice, &BingoPrize::number);
    if (request.mark != BingoMark || prize == prizes.end() || prize->taken) return;
    auto m = replyTo<MSG_RESP_AC_BINGO_GAIN>(6076, request.mark);
    m.prize = request.choice;
    if (mayPlay(me, m)) {
        state.prizesTaken |= 1u << (prize->number - 1);
        m.reward = anyPrize();
        win(me, {&m.reward, 1});
    }
    me.send(m);
}

// --- Eggs

uint8_t eggKind(const Fair& state) {
    return state.eggs % UntilGolden == UntilGolden - 1 ? uint8_t(MSG_RESP_AC_TAG_SMASHEGG_INFO::Special)
                                                       : uint8_t(1);
}
uint16_t untilGolden(const Fair& state) { return uint16_t(UntilGolden - 1 - state.eggs % UntilGolden); }

void sendEggs(Account& me) {
    const Fair& state = fair(me);
    auto m =
        infoOf<MSG_RESP_AC_TAG_SMASHEGG_INFO>(me, EggMark, "Mind the eggs",
                                              "Nobody knows who laid them. One tap with the spoon, and what "
                                              "was in it is yours. Every fifth set is a golden one.");
    m.smashed = state.eggs;
    m.price = EggPrice;
    m.untilSpecial = untilGolden(state);
    m.egg = eggKind(state);
    me.send(m);
    sendPool<MSG_RESP_AC_TAG_SMASHEGG_REWARD>(me, EggMark, pool);
    sendText(me, 6077, EggMark,
             "An egg costs three brass buttons. Golden eggs hold two things, and one of them is rare.");
}

void smashEgg(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6080
    if (request.mark != EggMark) return;
    auto m = replyTo<MSG_RESP_AC_SMASHEGG_BEGIN>(6081, request.mark);
    Fair& state = fair(me);
    if (mayPlay(me, m, EggPrice)) {
        if (eggKind(state) == MSG_RESP_AC_TAG_SMASHEGG_INFO::Special) m.rewards[m.count++] = rarePrize();
        m.rewards[m.count++] = anyPrize();
        ++state.eggs;
        win(me, Message::entries(m.rewards, m.count));
    }
    m.smashed = state.eggs;
    m.untilSpecial = untilGolden(state);
    m.egg = eggKind(state);
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

// --- The chest

void sendChest(Account& me) {
    auto m = infoOf<MSG_RESP_AC_TAG_TREASURE_INFO>(me, ChestMark);
    m.nextFree = secondsTo(fair(me).nextDraw);
    m.price = DrawPrice;
    m.priceOfTen = TenDrawsPrice;
    m.hasFree = 1;
    me.send(m);
    MSG_RESP_AC_TAG_TREASURE_TEXT text{};
    text.mark = ChestMark;
    setText(text.title, "The attic chest");
    setText(text.about, "Granny Thistle is clearing her attic. Reach in, but don't wake the sock.");
    setText(text.one, "One thing out of the chest");
    setText(text.ten, "Ten things, and one is rare");
    me.send(text);
    sendPool<MSG_RESP_AC_TAG_TREASURE_REWARD>(me, ChestMark, pool);
    sendText(me, 6088, ChestMark,
             "Every few hours you may reach in for nothing. Otherwise a draw costs sparks, and ten at "
             "once are cheaper.");
}

void draw(Account& me, const MSG_REQUEST_AC_TREASURE_BEGIN& request) {  // 6092
    Fair& state = fair(me);
    const bool isFree = !request.draws;
    if (request.mark != ChestMark || (isFree && now() < state.nextDraw)) return;
    auto m = replyTo<MSG_RESP_AC_TREASURE_BEGIN>(6093, request.mark);
    m.hasFree = 1;
    m.draws = request.draws;
    if (mayPlay(me, m)) {
        const int count = request.draws == 10 ? 10 : 1;
        if (!isFree && !pay(me, Sparks, count == 10 ? TenDrawsPrice : DrawPrice)) return;
        if (isFree) state.nextDraw = now() + seconds(AFewHours);
        for (int i = 0; i < count; ++i) m.rewards[m.count++] = i == 9 ? rarePrize() : anyPrize();
        win(me, Message::entries(m.rewards, m.count));
    }
    m.nextFree = secondsTo(state.nextDraw);
    me.send(m);
}

// --- The stall: six wares, from a place in the list on

int priceOf(const Ware& ware, int discount) { return int(ware.price * unsigned(100 - discount) + 50) / 100; }
const Ware& wareAt(const Fair& state, int i) { return wares[(state.wares + i) % int(std::size(wares))]; }

uint8_t putWares(const Fair& state, AC_LuckMallGoods (&goods)[8]) {
    constexpr uint8_t count = 6;
    for (int i = 0; i < count; ++i) {
        const Ware& ware = wareAt(state, i);
        goods[i] = {ware.good, ware.price, ware.currency, uint8_t(state.waresBought >> i & 1), {}};
        goods[i].good.extra = uint16_t(i + 1);
    }
    return count;
}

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
    m.count = putWares(state, m.goods);
    me.send(m);
    std::vector<AC_Reward_Info> all;
    for (const Ware& ware : wares) all.push_back(ware.good);
    sendPool<MSG_RESP_AC_TAG_LUCKMALL_REWARD>(me, StallMark, all);
    sendText<MSG_RESP_AC_CONTENT_SHORT>(
        me, 6098, StallMark,
        "Everything here can be bought once. Another discount is free every few "
        "hours and costs two brass buttons otherwise; new goods cost ten.");
}

void tryLuck(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6100
    const bool newGoods = request.choice, paid = request.value;
    Fair& state = fair(me);
    if (request.mark != StallMark) return;
    constexpr uint8_t refused = 3;
    MSG_RESP_AC_LUCKMALLL_REFRESH m{};
    m.mark = request.mark;
    if ((!paid && (newGoods || now() < state.nextLuck)) ||
        (paid && !payButtons(me, newGoods ? GoodsPrice : LuckPrice))) {
        m.result = refused;
    } else {
        state.discount = uint8_t(5 + 5 * chance(BestLuck / 5));
        if (!paid) state.nextLuck = now() + seconds(AFewHours);
        if (newGoods) {
            state.wares = uint8_t((state.wares + 1 + chance(int(std::size(wares)) - 1)) % std::size(wares));
            state.waresBought = 0;
        }
    }
    m.newGoods = newGoods;
    m.discount = state.discount;
    m.count = putWares(state, m.goods);
    m.nextFree = secondsTo(state.nextLuck);
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

void sellWare(Account& me, const MSG_REQUEST_AC_LUCKMALL_BUY& request) {  // 6102
    using Reply = MSG_RESP_AC_LUCKMALLL_BUY;
    Fair& state = fair(me);
    const int i = request.number - 1;
    if (request.mark != StallMark || i < 0 || i >= 6 || state.waresBought >> i & 1) return;
    Reply m{};
    m.mark = request.mark;
    m.number = request.number;
    if (mayPlay(me, m)) {
        const Ware& ware = wareAt(state, i);
        const int price = priceOf(ware, state.discount);
        if (ware.currency == AC_LuckMallGoods::Credits ? !pay(me, Sparks, price) : !payButtons(me, price))
            return;
        state.waresBought = uint8_t(state.waresBought | 1 << i);
        win(me, {&ware.good, 1});
    }
    m.discount = state.discount;
    m.count = putWares(state, m.goods);
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

// --- Errands

uint16_t progressOf(Account& me, const Errand& errand) {
    const int32_t before = fair(me).doneBefore[&errand - errands];
    return uint16_t(std::clamp(done(me, errand.deed) - before, 0, int(errand.target)));
}

void sendErrands(Account& me) {
    auto m = infoOf<MSG_RESP_AC_TAG_HERO_INFO>(
        me, HeroMark, "Heroes' errands",
        "Train soldiers for Marta Rye, win raids for Burl, and stages on the Fog Road for Granny Thistle.");
    for (const Errand& errand : errands) {
        HeroErrand& row = m.errands[m.count++];
        const uint16_t progress = progressOf(me, errand);
        row = {progress,
               progress >= errand.target,
               uint8_t(fair(me).errandsTaken >> errand.id & 1),
               errand.hero,
               errand.target,
               {},
               errand.id,
               2,
               {}};
        copy(errand.rewards, row.rewards);
    }
    me.send(m);
    sendText(me, 6061, HeroMark,
             "Three heroes need a hand while the fair lasts. Each of them pays as soon as you have helped.");
}

void takeErrand(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6071
    Fair& state = fair(me);
    for (const Errand& errand : errands) {
        if (errand.id != request.choice || progressOf(me, errand) < errand.target ||
            state.errandsTaken >> errand.id & 1)
            continue;
        auto m = replyTo<MSG_RESP_AC_HERO_GAIN>(6072, request.mark);
        m.errand = errand.id;
        if (mayPlay(me, m)) {
            state.errandsTaken = uint8_t(state.errandsTaken | 1 << errand.id);
            win(me, errand.rewards);
        }
        me.send(m);
    }
}

// --- The tin pig. The first is full already, and everybody's; the larger ones are bought.

using Bank = MSG_RESP_AC_TAG_SAVINGBANK_INFO;
constexpr int Levels = 3, PigProduct = 141;
constexpr float PigPrice = 1.99f;
constexpr uint32_t levelSizes[Levels] = {300, 900, 2'000};
constexpr AC_Reward_Info levelRewards[Levels][3] = {{item(16, 5), money(RewardMoney, 20'000), item(51, 2)},
                                                    {item(17, 5), money(RewardCrystal, 30'000), item(203, 2)},
                                                    {item(301, 2), money(RewardCredits, 300), item(18, 3)}};

uint8_t bankState(const Fair& state) {
    return state.banksTaken >= Levels                  ? Bank::Taken
           : state.banksTaken == 0 || state.bankBought ? Bank::Ready
                                                       : Bank::ForSale;
}

// What the page and the answer to a knock say of it.
template <class Record>
void showBank(const Fair& state, Record& m) {
    const int level = std::min<int>(state.banksTaken, Levels - 1);
    m.state = bankState(state);
    m.picture = uint8_t(level + 1);
    m.capacity = levelSizes[level];
    m.saved = m.state == Bank::ForSale ? m.capacity / 3 : m.capacity;
    m.product = PigProduct;
    m.price = PigPrice;
    m.rewardCount = 3;
    copy(levelRewards[level], m.rewards);
}

void sendBank(Account& me) {
    auto m = infoOf<Bank>(me, BankMark, "The tin pig",
                          "It has eaten what fell off your carts. One good knock, and it's all yours.");
    setText(m.tip, "The next pig is larger.");
    m.currency = 1;
    showBank(fair(me), m);
    me.send(m);
    MSG_RESP_AC_TAG_SAVINGBANK_REWARD_INFO all{};
    all.mark = BankMark;
    all.current = m.picture;
    for (int i = 0; i < Levels; ++i) {
        auto& row = all.levels[all.count++];
        row.amount = levelSizes[i];
        row.id = row.picture = uint8_t(i + 1);
        row.rewardCount = 3;
        copy(levelRewards[i], row.rewards);
    }
    me.send(all);
    sendText(
        me, 6082, BankMark,
        "The first pig is full: break it. Each of the next ones is larger, and full as soon as it's yours.");
}

void breakBank(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6084
    Fair& state = fair(me);
    if (request.mark != BankMark || bankState(state) != Bank::Ready) return;
    auto m = replyTo<MSG_RESP_AC_SAVINGBANK_GAIN>(6085, request.mark);
    if (mayPlay(me, m)) {
        const auto& won = levelRewards[state.banksTaken++];
        state.bankBought = 0;
        win(me, won);
        m.gainedCount = 3;
        copy(won, m.gained);
        showBank(state, m);
    }
    me.send(m);
}

// --- Three cards

constexpr int RaidsForAll = 2;  // the favour
uint8_t raidsSince(Account& me) {
    return uint8_t(std::clamp(done(me, Deed::Raid) - fair(me).raidsBefore, 0, RaidsForAll));
}

// New ones come when the time is over.
Fair& withNewCards(Account& me) {
    Fair& state = fair(me);
    if (state.nextCards && now() >= state.nextCards) state.nextCards = 0, state.cardsTurned = 0;
    return state;
}

void sendCards(Account& me) {
    const Fair& state = withNewCards(me);
    auto m = infoOf<MSG_RESP_AC_TAG_FREELOTTERY_INFO>(
        me, CardMark, "Three cards",
        "Turn one of three. Take a part of it now, or do the mayor a favour and have it all.");
    m.nextDraws = secondsTo(state.nextCards);
    m.drawn = state.cardsTurned;
    m.draws = CardsAtOnce;
    m.card = state.card;
    m.prize = pool[state.prize];
    m.errand = 6;
    m.progress = raidsSince(me);
    m.target = RaidsForAll;
    me.send(m);
    sendPool<MSG_RESP_AC_TAG_FREELOTTERY_REWARD>(me, CardMark, pool);
    sendText<MSG_RESP_AC_CONTENT_SHORT>(
        me, 6112, CardMark,
        "Three cards can be turned every few hours, and it costs nothing. Gold ones are rare.");
}

void turnCard(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6115
    Fair& state = withNewCards(me);
    if (request.mark != CardMark || state.card || request.choice < 1 || request.choice > 3 ||
        state.cardsTurned >= CardsAtOnce)
        return;
    state.card = request.choice;
    state.raidsBefore = done(me, Deed::Raid);
    state.prize = uint8_t(chance(PoolSize));
    if (++state.cardsTurned == 1) state.nextCards = now() + seconds(AFewHours);
    auto m = replyTo<MSG_RESP_AC_FREELOTTERY_GET>(6116, request.mark);
    m.nextDraws = secondsTo(state.nextCards);
    m.prize = pool[state.prize];
    m.drawn = state.cardsTurned;
    m.draws = CardsAtOnce;
    m.card = state.card;
    m.errand = 6;
    m.progress = raidsSince(me);
    m.target = RaidsForAll;
    me.send(m);
}

void takeCard(Account& me, const MSG_REQUEST_AC_GAME& request) {  // 6117
    Fair& state = withNewCards(me);
    if (request.mark != CardMark || !state.card || (request.choice && raidsSince(me) < RaidsForAll)) return;
    auto m = replyTo<MSG_RESP_AC_FREELOTTERY_GAIN>(6118, request.mark);
    m.nextDraws = secondsTo(state.nextCards);
    m.drawn = state.cardsTurned;
    m.draws = CardsAtOnce;
    if (mayPlay(me, m)) {
        m.prize = pool[state.prize];
        if (!request.choice) m.prize.amount = uint16_t(std::max(1, m.prize.amount / 2));
        state.card = 0;
        win(me, {&m.prize, 1});
    }
    me.send(m);
}

const Entry entries[] = {{NoticeEntry, OpeningNews, "The fair is open", sendNotice<OpeningNews>},
                         {NoticeEntry, TicketNews, "Sparks for you", sendNotice<TicketNews>},
                         {ActivityEntry, TurntableMark, "The turntable", sendTurntable},
                         {ActivityEntry, BingoMark, "Garden bingo", sendBingo},
                         {ActivityEntry, EggMark, "Mind the eggs", sendEggs},
                         {ActivityEntry, ChestMark, "The attic chest", sendChest},
                         {ActivityEntry, StallMark, "The lucky stall", sendStall},
                         {ActivityEntry, CardMark, "Three cards", sendCards},
                         {ActivityEntry, BankMark, "The tin pig", sendBank},
                         {ActivityEntry, HeroMark, "Heroes' errands", sendErrands}};

void sendChosen(Account& me, const MSG_REQUEST_AC_TAG& request) {  // 6053
    for (const Entry& entry : entries) {
        if (entry.type != request.type || entry.mark != request.mark) continue;
        fair(me).seen = uint16_t(fair(me).seen | 1 << bitOf(entry));
        entry.send(me);
    }
}

}  // namespace

void giveFairButtons(Account& me, int count) {
    fair(me).buttons += count;
    sendButtons(me);
}

bool sellTinPig(Account& buyer, int product) {
    Fair& state = fair(buyer);
    if (product != PigProduct || bankState(state) != Bank::ForSale) return false;
    state.bankBought = 1;
    MSG_RESP_AC_SAVINGBANK_UPDATESTATUS m{{}, {}, BankMark, 0, Bank::Ready};
    buyer.send(m);
    return true;
}

void InstallActivities() {
    onPage("/fair-news", news);
    on(6050, sendFair);
    on(sendChosen);
    on(6066, takeNoticeReward);
    on(6059, turn);
    on(6068, openTurntableBox);
    on(6073, signSquare);
    on(6075, takePrize);
    on(6080, smashEgg);
    on(draw);
    on(6100, tryLuck);
    on(sellWare);
    on(6071, takeErrand);
    on(6084, breakBank);
    on(6115, turnCard);
    on(6117, takeCard);
}

}  // namespace sample
