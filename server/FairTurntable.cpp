// The fair's turntable: prizes at random, and boxes for players who turn it often.
#include "server/Fair.h"

namespace sample {

namespace {

constexpr int Price = 2;  // in brass buttons; the text in `sendTurntable` names it, too

// Rare prizes are shown on a gold plate.
constexpr AC_Reward_Info rare(AC_Reward_Info prize) {
    // The mark does more than choose the plate: `turn` reads it to decide whether to repeat a
    // draw, so marking a prize also makes it rarer.
    prize.mark = MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD::Rare;
    return prize;
}
// The position is the cell's number on the page, less 1. `sendTurntable` sends the ring in this
// order and `turn` answers with positions in it, so both have to use the same list.
constexpr AC_Reward_Info ring[20] = {item(Hourglass5, 2),
                                     money(RewardMoney, 5'000),
                                     item(TalentTea, 1),
                                     item(BagOfCoins, 3),
                                     rare(item(WelcomeBasket, 1)),
                                     money(RewardCrystal, 5'000),
                                     item(Hourglass15, 1),
                                     item(BagOfDew, 3),
                                     item(TrailSnack, 1),
                                     rare(money(RewardCredits, 10)),
                                     item(Hourglass5, 2),
                                     item(ThankYouNotes, 1),
                                     item(WishingPenny, 1),
                                     item(BagOfCoins, 3),
                                     rare(item(Hourglass60, 1)),
                                     money(RewardMoney, 5'000),
                                     item(RibbonRoll, 1),
                                     rare(item(MorningBell, 1)),
                                     item(BagOfDew, 3),
                                     money(RewardHonor, 200)};

// The boxes. `extra` is the number of spins after which a box can be opened.
constexpr AC_Reward_Info after(uint16_t spins, AC_Reward_Info prize) {
    // The number is also how `openBox` finds the box that is requested, so two boxes must not
    // share one.
    prize.extra = spins;
    return prize;
}
// A box's position is its bit in the saved `boxesTaken`. Changing the order would make taken boxes
// look untaken and the reverse; the field has 16 bits, which limits the list.
constexpr AC_Reward_Info boxes[7] = {after(5, item(Hourglass5, 5)),     after(10, item(TalentTea, 2)),
                                     after(20, item(Hourglass15, 4)),   after(35, item(WishingPenny, 3)),
                                     after(55, item(Hourglass60, 2)),   after(80, item(MorningBell, 3)),
                                     after(120, item(WelcomeBasket, 2))};

// Only the last two digits of the count are used: after 120 spins it shows 20.
uint8_t luckOf(const Fair& state) { return uint8_t(state.spins % 100); }  // per cent; the game only shows it

void turn(Account& me, const MSG_REQUEST_AC_GAME& request) {
    const int turns = request.choice;
    if (request.mark != TurntableMark || (turns != 1 && turns != TenAtOnce)) return;
    auto m = replyTo<MSG_RESP_AC_TRUNTABLE_BEGIN>(request.mark);
    Fair& state = fair(me);
    // The price of all turns is taken at once, so a set of ten is either paid in full or not
    // played at all.
    if (mayPlay(me, m, Price * turns)) {
        std::vector<AC_Reward_Info> won;
        for (int i = 0; i < turns; ++i) {
            // Gold plates are rarer: if one is drawn, the draw is repeated once.
            int cell = chance(int(std::size(ring)));
            // With 4 gold plates among 20 cells, a first draw hits one in 1 of 5 cases. The second
            // draw stands even if it is gold again, so gold remains in 1 of 25, or 4 percent.
            if (ring[cell].mark) cell = chance(int(std::size(ring)));
            m.cells[m.count++] = uint8_t(cell + 1);
            won.push_back(ring[cell]);
        }
        // The spins count towards the boxes, but no box is given here; the player has to request
        // it through `openBox`.
        state.spins = uint16_t(state.spins + turns);
        win(me, won);
    }
    // Filled in for a refused request too, which then shows the unchanged spins and buttons beside
    // the reason.
    m.spins = state.spins;
    m.luck = luckOf(state);
    m.coins = uint32_t(state.buttons);
    me.send(m);
}

void openBox(Account& me, const MSG_REQUEST_AC_GAME& request) {
    const uint16_t spins = request.value;  // the spins that the box needs
    auto m = replyTo<MSG_RESP_AC_TRUNTABLE_GAIN>(request.mark);
    Fair& state = fair(me);
    for (int i = 0; i < int(std::size(boxes)); ++i) {
        // Goes on to the next box unless this one is requested, earned and not yet taken. With 12
        // spins, a request for 10 opens the second box and sets bit 1; a request for 20 matches
        // none, and no answer is sent.
        if (boxes[i].extra != spins || state.spins < spins || hasBit(state.boxesTaken, i)) continue;
        setBit(state.boxesTaken, i);
        win(me, {&boxes[i], 1});
        m.reward = boxes[i];
        me.send(m);
    }
}

}  // namespace

void sendTurntable(Account& me) {
    const Fair& state = fair(me);
    auto m = infoOf<MSG_RESP_AC_TAG_TRUNTABLE_INFO>(me, TurntableMark, "The turntable",
                                                    "Give it a push! The light runs round and stops at what "
                                                    "is yours. Whoever turns often finds boxes, too.");
    m.spins = state.spins;
    m.price = Price;
    m.luck = luckOf(state);
    // Lists earned boxes, including those already taken, which `taken` tells apart. After 20 spins
    // these are the boxes for 5, 10 and 20.
    for (int i = 0; i < int(std::size(boxes)); ++i)
        if (state.spins >= boxes[i].extra)
            m.reached[m.reachedCount++] = {.spins = boxes[i].extra, .taken = hasBit(state.boxesTaken, i)};
    me.send(m);
    MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD cells{};
    copy(ring, cells.cells);
    me.send(cells);
    // The full list of boxes goes out as well, with the needed spins in `extra`, so it also covers
    // boxes that are not yet earned.
    sendPool<MSG_RESP_AC_TAG_TRUNTABLE_COUNTREWARD>(me, TurntableMark, boxes);
    sendText(me, 6055, TurntableMark,
             "One turn costs two brass buttons, ten cost twenty. Gold plates are rare. What you win comes by "
             "mail, and the boxes below open after so many turns.");
}

void InstallFairTurntable() {
    on(6059, turn);
    on(6068, openBox);
}

}  // namespace sample
