// The fair's games of luck: the turntable, bingo, eggs, the chest and three cards.
#include "Classes/Data/ItemKinds.h"
#include "server/Activity.h"
#include "server/Deeds.h"
#include "server/Fair.h"

namespace sample {

namespace {

constexpr int TurnPrice = 2, SquarePrice = 3, EggPrice = 3, DrawPrice = 20, TenDrawsPrice = 180, Squares = 16,
              UntilGolden = 5, CardsAtOnce = 3;

// Rare prizes are shown on a gold plate.
constexpr AC_Reward_Info rareInRing(AC_Reward_Info prize) {
    prize.mark = MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD::Rare;
    return prize;
}
constexpr AC_Reward_Info ring[20] = {item(Hourglass5, 2),
                                     money(RewardMoney, 5'000),
                                     item(TalentTea, 1),
                                     item(BagOfCoins, 3),
                                     rareInRing(item(WelcomeBasket, 1)),
                                     money(RewardCrystal, 5'000),
                                     item(Hourglass15, 1),
                                     item(BagOfDew, 3),
                                     item(TrailSnack, 1),
                                     rareInRing(money(RewardCredits, 10)),
                                     item(Hourglass5, 2),
                                     item(ThankYouNotes, 1),
                                     item(WishingPenny, 1),
                                     item(BagOfCoins, 3),
                                     rareInRing(item(Hourglass60, 1)),
                                     money(RewardMoney, 5'000),
                                     item(RibbonRoll, 1),
                                     rareInRing(item(MorningBell, 1)),
                                     item(BagOfDew, 3),
                                     money(RewardHonor, 200)};

// A box of the turntable, which opens after `spins` spins.
constexpr AC_Reward_Info after(uint16_t spins, AC_Reward_Info prize) {
    prize.extra = spins;
    return prize;
}
constexpr AC_Reward_Info boxes[7] = {after(5, item(Hourglass5, 5)),     after(10, item(TalentTea, 2)),
                                     after(20, item(Hourglass15, 4)),   after(35, item(WishingPenny, 3)),
                                     after(55, item(Hourglass60, 2)),   after(80, item(MorningBell, 3)),
                                     after(120, item(WelcomeBasket, 2))};

// The prizes of the other games of luck.
constexpr AC_Reward_Info rare(AC_Reward_Info prize) {
    prize.mark = RareInPool;
    return prize;
}
constexpr AC_Reward_Info pool[] = {rare(item(WelcomeBasket, 1)), rare(item(Hourglass60, 1)),
                                   rare(item(MorningBell, 1)),   rare(money(RewardCredits, 10)),
                                   item(TalentTea, 1),           item(WishingPenny, 1),
                                   item(Hourglass15, 1),         item(Hourglass5, 2),
                                   item(BagOfCoins, 2),          item(BagOfDew, 2),
                                   item(RibbonRoll, 1),          money(RewardMoney, 8'000),
                                   money(RewardCrystal, 8'000),  item(ThankYouNotes, 1),
                                   item(TrailSnack, 1)};
constexpr int PoolSize = int(std::size(pool)), RarePrizes = 4;  // the rare prizes come first
constexpr AC_Reward_Info perSquare[] = {item(BagOfCoins, 1), item(BagOfDew, 1)};
constexpr AC_Reward_Info perCard[] = {item(WelcomeBasket, 1), money(RewardCredits, 20)};

const AC_Reward_Info& anyPrize() { return pool[chance(PoolSize)]; }
const AC_Reward_Info& rarePrize() { return pool[chance(RarePrizes)]; }

// --- The turntable

void turn(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6059
    if (request.mark != TurntableMark || (request.choice != 1 && request.choice != TenAtOnce)) return;
    auto m = replyTo<MSG_RESP_AC_TRUNTABLE_BEGIN>(request.mark);
    Fair& state = fair(me);
    if (mayPlay(me, m, TurnPrice * request.choice)) {
        std::vector<AC_Reward_Info> won;
        for (int i = 0; i < request.choice; ++i) {
            // Gold plates are rarer: if one is drawn, the draw is repeated once.
            int cell = chance(int(std::size(ring)));
            if (ring[cell].mark) cell = chance(int(std::size(ring)));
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

void openTurntableBox(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6068
    auto m = replyTo<MSG_RESP_AC_TRUNTABLE_GAIN>(request.mark);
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

constexpr uint16_t FullCard = (1 << Squares) - 1;
constexpr uint32_t AllPrizes = (1 << 20) - 1;

// A line of the card: its squares, a bit for each, and the numbers of its two parcels. Parcels are counted
// around the card from its upper left corner.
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
                prizes.push_back(
                    {.number = end, .reached = 1, .taken = uint8_t(state.prizesTaken >> (end - 1) & 1)});
    return prizes;
}

void sendCard(Account& me, uint8_t status = 0) {
    const Fair& state = fair(me);
    auto m = infoOf<MSG_RESP_AC_TAG_BINGO_INFO>(
        me, BingoMark, "Garden bingo",
        "Sixteen flower beds, sixteen faces. Cheer them up one by one; every full line brings a parcel.");
    m.status = status;
    m.price = SquarePrice;
    for (int i = 0; i < Squares; ++i)
        if (state.squares >> i & 1) m.cells[m.signedCount++] = uint8_t(i + 1);
    for (const BingoPrize& prize : prizesOf(state)) m.prizes[m.prizeCount++] = prize;
    me.send(m);
}

// Sends the whole card, since the client shows an old one.
void sendCardAgain(Account& me) {
    giveFairButtons(me, 0);
    sendCard(me, MSG_RESP_AC_TAG_BINGO_INFO::Renewed);
}

void signSquare(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6073
    Fair& state = fair(me);
    const int bit = request.choice - 1;
    if (request.mark != BingoMark || bit < 0 || bit >= Squares) return;
    if (state.squares >> bit & 1) return sendCardAgain(me);
    auto m = replyTo<MSG_RESP_AC_BINGO_SIGN>(request.mark);
    m.cell = request.choice;
    if (mayPlay(me, m, SquarePrice)) {
        state.squares = uint16_t(state.squares | 1 << bit);
        win(me, perSquare);
        if (state.squares == FullCard) win(me, perCard);
        for (const BingoPrize& prize : prizesOf(state)) m.prizes[m.prizeCount++] = prize;
    }
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

void takePrize(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6075
    Fair& state = fair(me);
    const auto prizes = prizesOf(state);
    const auto prize = std::ranges::find(prizes, request.choice, &BingoPrize::number);
    if (request.mark != BingoMark) return;
    if (prize == prizes.end() || prize->taken) return sendCardAgain(me);
    auto m = replyTo<MSG_RESP_AC_BINGO_GAIN>(request.mark);
    m.prize = request.choice;
    if (mayPlay(me, m)) {
        state.prizesTaken |= 1u << (prize->number - 1);
        m.reward = anyPrize();
        win(me, {&m.reward, 1});
    }
    me.send(m);
    // Once all prizes of a card are taken, a new card begins.
    if (state.squares != FullCard || state.prizesTaken != AllPrizes) return;
    state.squares = 0;
    state.prizesTaken = 0;
    sendCard(me, MSG_RESP_AC_TAG_BINGO_INFO::Renewed);
}

// --- Eggs

uint8_t eggKind(const Fair& state) {
    using Info = MSG_RESP_AC_TAG_SMASHEGG_INFO;
    return state.eggs % UntilGolden == UntilGolden - 1 ? Info::Special : Info::Ordinary;
}
uint16_t untilGolden(const Fair& state) { return uint16_t(UntilGolden - 1 - state.eggs % UntilGolden); }

void smashEgg(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6080
    if (request.mark != EggMark) return;
    auto m = replyTo<MSG_RESP_AC_SMASHEGG_BEGIN>(request.mark);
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

void draw(Account& me, const MSG_REQUEST_AC_TREASURE_BEGIN& request) {  // message 6092
    Fair& state = fair(me);
    const bool isFree = !request.draws;
    if (request.mark != ChestMark || (isFree && now() < state.nextDraw)) return;
    auto m = replyTo<MSG_RESP_AC_TREASURE_BEGIN>(request.mark);
    m.hasFree = 1;
    m.draws = request.draws;
    if (mayPlay(me, m)) {
        const int count = request.draws == TenAtOnce ? TenAtOnce : 1;
        if (!isFree && !pay(me, Sparks, count == TenAtOnce ? TenDrawsPrice : DrawPrice)) return;
        if (isFree) state.nextDraw = now() + seconds(AFewHours);
        for (int i = 1; i <= count; ++i) m.rewards[m.count++] = i == TenAtOnce ? rarePrize() : anyPrize();
        win(me, Message::entries(m.rewards, m.count));
    }
    m.nextFree = secondsTo(state.nextDraw);
    me.send(m);
}

// --- Three cards

constexpr int Cards = 3;
constexpr int RaidsForAll = 2;  // won raids after which the player can take the whole prize
uint8_t raidsSince(Account& me) {
    return uint8_t(std::clamp(done(me, Deed::Raid) - fair(me).raidsBefore, 0, RaidsForAll));
}

// Returns the player's state. Once `nextCards` is reached, `cardsTurned` begins at 0 again.
Fair& withNewCards(Account& me) {
    Fair& state = fair(me);
    if (state.nextCards && now() >= state.nextCards) state.nextCards = 0, state.cardsTurned = 0;
    return state;
}

void turnCard(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6115
    Fair& state = withNewCards(me);
    if (request.mark != CardMark || state.card || request.choice < 1 || request.choice > Cards ||
        state.cardsTurned >= CardsAtOnce)
        return;
    state.card = request.choice;
    state.raidsBefore = done(me, Deed::Raid);
    state.prize = uint8_t(chance(PoolSize));
    if (++state.cardsTurned == 1) state.nextCards = now() + seconds(AFewHours);
    auto m = replyTo<MSG_RESP_AC_FREELOTTERY_GET>(request.mark);
    m.nextDraws = secondsTo(state.nextCards);
    m.prize = pool[state.prize];
    m.drawn = state.cardsTurned;
    m.draws = CardsAtOnce;
    m.card = state.card;
    m.errand = ErrandRaids;
    m.progress = raidsSince(me);
    m.target = RaidsForAll;
    me.send(m);
}

void takeCard(Account& me, const MSG_REQUEST_AC_GAME& request) {  // message 6117
    Fair& state = withNewCards(me);
    if (request.mark != CardMark || !state.card || (request.choice && raidsSince(me) < RaidsForAll)) return;
    auto m = replyTo<MSG_RESP_AC_FREELOTTERY_GAIN>(request.mark);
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

}  // namespace

// --- The pages of these games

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

void sendBingo(Account& me) {
    sendCard(me);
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

void sendEggs(Account& me) {
    const Fair& state = fair(me);
    auto m =
        infoOf<MSG_RESP_AC_TAG_SMASHEGG_INFO>(me, EggMark, "Mind the eggs",
                                              "Nobody knows who laid them. One tap with the spoon, and what "
                                              "was in it is yours. After every four comes a golden one.");
    m.smashed = state.eggs;
    m.price = EggPrice;
    m.untilSpecial = untilGolden(state);
    m.egg = eggKind(state);
    me.send(m);
    sendPool<MSG_RESP_AC_TAG_SMASHEGG_REWARD>(me, EggMark, pool);
    sendText(me, 6077, EggMark,
             "An egg costs three brass buttons. Golden eggs hold two things, and one of them is rare.");
}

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
    m.errand = ErrandRaids;
    m.progress = raidsSince(me);
    m.target = RaidsForAll;
    me.send(m);
    sendPool<MSG_RESP_AC_TAG_FREELOTTERY_REWARD>(me, CardMark, pool);
    sendText<MSG_RESP_AC_CONTENT_SHORT>(
        me, 6112, CardMark,
        "Three cards can be turned every few hours, and it costs nothing. Gold ones are rare.");
}

void InstallFairGames() {
    on(6059, turn);
    on(6068, openTurntableBox);
    on(6073, signSquare);
    on(6075, takePrize);
    on(6080, smashEgg);
    on(draw);
    on(6115, turnCard);
    on(6117, takeCard);
}

}  // namespace sample
