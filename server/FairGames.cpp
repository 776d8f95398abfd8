// Three of the fair's games of luck: eggs, the attic chest and three cards. Also the prizes that these and
// bingo share.
#include "server/Deeds.h"
#include "server/Fair.h"

namespace sample {

namespace {

// The prize is passed by value, so the mark goes on a copy; item and amount stay as given.
constexpr AC_Reward_Info rare(AC_Reward_Info prize) {
    prize.mark = RareInPool;
    return prize;
}
constexpr int RarePrizes = 4;
// `Fair::prize` keeps an index into this list while a card is open, and that state is saved.
// Reordering or removing entries would change the prize behind such a card.
constexpr AC_Reward_Info pool[] = {
    // The rare prizes come first.
    rare(item(WelcomeBasket, 1)), rare(item(Hourglass60, 1)),
    rare(item(MorningBell, 1)),   rare(money(RewardCredits, 10)),
    item(TalentTea, 1),           item(WishingPenny, 1),
    item(Hourglass15, 1),         item(Hourglass5, 2),
    item(BagOfCoins, 2),          item(BagOfDew, 2),
    item(RibbonRoll, 1),          money(RewardMoney, 8'000),
    money(RewardCrystal, 8'000),  item(ThankYouNotes, 1),
    item(TrailSnack, 1)};
// Checks both sides of the border: entry 3 has to be rare and entry 4 must not be. A rare prize
// added at the front without raising `RarePrizes` stops the build here.
static_assert(pool[RarePrizes - 1].mark == RareInPool && pool[RarePrizes].mark != RareInPool);

const AC_Reward_Info& rarePrize() { return pool[chance(RarePrizes)]; }

// --- Eggs: after some ordinary ones, a golden one follows

constexpr int EggPrice = 3;       // in brass buttons
constexpr int EggsForGolden = 5;  // eggs in a series, of which the last one is golden

// Ordinary eggs still to come before the golden one. With 0 eggs smashed it is 4, with 4 it is 0,
// so the next egg is golden, and with 5 it is 4 again.
uint16_t untilGolden(const Fair& state) { return uint16_t(EggsForGolden - 1 - state.eggs % EggsForGolden); }
uint8_t eggKind(const Fair& state) {
    using Info = MSG_RESP_AC_TAG_SMASHEGG_INFO;
    return untilGolden(state) ? Info::Ordinary : Info::Special;
}

void smashEgg(Account& me, const MSG_REQUEST_AC_GAME& request) {
    if (request.mark != EggMark) return;
    auto m = replyTo<MSG_RESP_AC_SMASHEGG_BEGIN>(request.mark);
    Fair& state = fair(me);
    if (mayPlay(me, m, EggPrice)) {
        // Asked before `eggs` goes up, because it concerns the egg that is being smashed now. A
        // golden egg holds a rare prize and then an ordinary draw, which may turn out rare as
        // well.
        if (!untilGolden(state)) m.rewards[m.count++] = rarePrize();
        m.rewards[m.count++] = anyPrize();
        ++state.eggs;
        win(me, Message::entries(m.rewards, m.count));
    }
    // From here on the answer describes the next egg, since the count has already risen: after the
    // fourth egg, `untilSpecial` is 0 and `egg` is `Special`. A refused request gets the unchanged
    // state.
    m.smashed = state.eggs;
    m.untilSpecial = untilGolden(state);
    m.egg = eggKind(state);
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

// --- The chest

constexpr int DrawPrice = 20, TenDrawsPrice = 180;  // in sparks

// `draws` chooses the case: 0 is the free draw, `TenAtOnce` the set of ten, and other values count
// as one paid draw. A free draw requested too early gets no answer.
void draw(Account& me, const MSG_REQUEST_AC_TREASURE_BEGIN& request) {
    Fair& state = fair(me);
    const bool isFree = !request.draws;
    if (request.mark != ChestMark || (isFree && now() < state.nextDraw)) return;
    auto m = replyTo<MSG_RESP_AC_TREASURE_BEGIN>(request.mark);
    m.hasFree = 1;
    m.draws = request.draws;
    // The room in the mail box is checked before the pause starts or sparks are taken, so a full
    // box costs the player neither.
    if (mayPlay(me, m)) {
        const bool isTen = request.draws == TenAtOnce;
        if (isFree)
            state.nextDraw = now() + seconds(AFewHours);
        else if (!pay(me, Sparks, isTen ? TenDrawsPrice : DrawPrice))
            return;
        // The last of ten prizes is rare.
        for (int i = 1; i < (isTen ? TenAtOnce : 1); ++i) m.rewards[m.count++] = anyPrize();
        // For a set of ten, the loop has drawn nine prizes and this adds the tenth. For a single
        // draw the loop does not run, and this is the only prize.
        m.rewards[m.count++] = isTen ? rarePrize() : anyPrize();
        win(me, Message::entries(m.rewards, m.count));
    }
    m.nextFree = secondsTo(state.nextDraw);
    me.send(m);
}

// --- Three cards: the player turns one of them, and takes half of its prize, or all of it after some raids

constexpr int Cards = 3, TriesAtOnce = 3;
constexpr int RaidsForAll = 2;  // won raids after which the player can take the whole prize

// Raids won since the card was turned, limited to what the task needs. If the player had 7 then
// and has 8 now, this is 1; with 12 it is 2. The limits also keep the value within a byte.
uint8_t raidsSince(Account& me) {
    return uint8_t(std::clamp(done(me, Deed::Raid) - fair(me).raidsBefore, 0, RaidsForAll));
}

// Returns the player's state. Once `nextCards` is reached, `cardsTurned` begins at 0 again.
Fair& withNewCards(Account& me) {
    Fair& state = fair(me);
    // A `nextCards` of 0 means that no pause is running. An open card is left alone here, so it
    // can still be taken after the pause.
    if (state.nextCards && now() >= state.nextCards) {
        state.nextCards = 0;
        state.cardsTurned = 0;
    }
    return state;
}

// Fill in what several records about the cards have in common: how often the player can turn one, and the
// card that is open.
template <class Record>
void fillTries(const Fair& state, Record& m) {
    m.nextDraws = secondsTo(state.nextCards);
    m.drawn = state.cardsTurned;
    m.draws = TriesAtOnce;
}
template <class Record>
void fillCard(Account& me, Record& m) {
    const Fair& state = fair(me);
    m.card = state.card;
    m.prize = pool[state.prize];
    m.errand = ErrandRaids;
    m.progress = raidsSince(me);
    m.target = RaidsForAll;
}

void turnCard(Account& me, const MSG_REQUEST_AC_GAME& request) {
    Fair& state = withNewCards(me);
    const uint8_t card = request.choice;
    if (request.mark != CardMark || card < 1 || card > Cards) return;
    // An open card has to be taken before another can be turned, which keeps its prize from being
    // replaced by a new draw.
    if (state.card || state.cardsTurned >= TriesAtOnce) return;
    state.card = card;
    // The task starts from the present count, so raids won before this card was turned don't help
    // with it.
    state.raidsBefore = done(me, Deed::Raid);
    state.prize = uint8_t(chance(int(std::size(pool))));
    // The pause starts with the first of the three cards, not the last. If they are turned after
    // 0, 1 and 3 hours, new ones are there after 4.
    if (++state.cardsTurned == 1) state.nextCards = now() + seconds(AFewHours);
    auto m = replyTo<MSG_RESP_AC_FREELOTTERY_GET>(request.mark);
    fillTries(state, m);
    fillCard(me, m);
    me.send(m);
}

void takeCard(Account& me, const MSG_REQUEST_AC_GAME& request) {
    Fair& state = withNewCards(me);
    const bool wantsAll = request.choice;
    // The whole prize is refused without an answer until `raidsSince` reaches `RaidsForAll`; the
    // half can be taken at once.
    if (request.mark != CardMark || !state.card || (wantsAll && raidsSince(me) < RaidsForAll)) return;
    auto m = replyTo<MSG_RESP_AC_FREELOTTERY_GAIN>(request.mark);
    fillTries(state, m);
    if (mayPlay(me, m)) {
        m.prize = pool[state.prize];
        // Half is rounded down, but at least 1 is left: 8000 becomes 4000, and a single item stays
        // 1. Only the copy in the answer is changed, not the pool.
        if (!wantsAll) m.prize.amount = uint16_t(std::max(1, m.prize.amount / 2));
        // Closing the card lets the next one be turned. This happens only once there is room for
        // the prize; with a full mail box the card stays open.
        state.card = 0;
        win(me, {&m.prize, 1});
    }
    me.send(m);
}

}  // namespace

std::span<const AC_Reward_Info> prizePool() { return pool; }
// The draw covers the whole pool, so 4 of its 15 entries are rare ones. The reference stays valid,
// as the pool is static.
const AC_Reward_Info& anyPrize() { return pool[chance(int(std::size(pool)))]; }

// --- The pages of these games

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
    // The short form of `infoOf` is used because title and description go out in a separate record
    // below.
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
    // Opening the page also ends a pause that is over, so that the record shows the new tries and
    // not the used ones.
    const Fair& state = withNewCards(me);
    auto m = infoOf<MSG_RESP_AC_TAG_FREELOTTERY_INFO>(
        me, CardMark, "Three cards",
        "Turn one of three. Take a part of it now, or do the mayor a favour and have it all.");
    fillTries(state, m);
    fillCard(me, m);
    me.send(m);
    sendPool<MSG_RESP_AC_TAG_FREELOTTERY_REWARD>(me, CardMark, pool);
    sendText<MSG_RESP_AC_CONTENT_SHORT>(
        me, 6112, CardMark,
        "Three cards can be turned every few hours, and it costs nothing. Gold ones are rare.");
}

void InstallFairGames() {
    // Handlers that share `MSG_REQUEST_AC_GAME` are told apart by number. `draw` has a request
    // type of its own and is registered without one.
    on(6080, smashEgg);
    on(draw);
    on(6115, turnCard);
    on(6117, takeCard);
}

}  // namespace sample
