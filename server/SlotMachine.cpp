// The slot machine with three reels. It is open for two days, and then closed for ten hours.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Activity/SlotMachine.h"
#include "Classes/Net/NetCenter/SlotMachineMessages.h"
#include "engine/base/Random.h"
#include "server/Feature.h"
#include "server/Mail.h"

namespace sample {

namespace {

using Info = MSG_RESP_SLOTMACHINE_INFO;

constexpr int CoinPrice = 10;  // price in sparks
constexpr int PullsForBox = 20, FreePulls = 2;
constexpr int Reels = 3, Symbols = 6;  // symbols count from 1

// Each prize with the symbols that win it.
constexpr Info::Prize prizes[] = {
    {.item = {WelcomeBasket, 1}, .symbols = {6, 6, 6}}, {.item = {Hourglass60, 2}, .symbols = {5, 5, 5}},
    {.item = {MorningBell, 2}, .symbols = {4, 4, 4}},   {.item = {TalentTea, 2}, .symbols = {3, 3, 3}},
    {.item = {Hourglass15, 3}, .symbols = {2, 2, 2}},   {.item = {Hourglass5, 5}, .symbols = {1, 1, 1}}};
// A pull that wins no prize still gives one of these items.
constexpr ItemInfo others[] = {{BagOfCoins, 1}, {BagOfDew, 1}, {Hourglass5, 1}};
constexpr ItemInfo boxItems[] = {{WishingPenny, 2}, {TalentTea, 2}, {WelcomeBasket, 1}};

struct Machine {
    double closes = 0;  // when the machine closes, or has closed
    bool isOpen() const { return now() < closes; }
    uint16_t coins = 10;
    uint32_t pulls = 0;
    uint16_t boxesTaken = 0;
    uint8_t freePulls = FreePulls;
    // The number of the next box if the player may open it; 0: he has to pull more often.
    uint16_t readyBox() const {
        const auto earned = uint16_t(pulls / PullsForBox);
        return earned > boxesTaken ? uint16_t(boxesTaken + 1) : uint16_t(0);
    }
};

// Returns the player's machine. Opens it if it has been closed long enough.
Machine& machine(Account& me) {
    constexpr int open = 2 * Day, closed = 10 * Hour;
    Machine& state = me.get<Machine>();
    if (now() >= state.closes + ms(closed)) {
        state.closes = now() + ms(open);
        state.freePulls = FreePulls;
    }
    return state;
}

// Sends the state of the machine. Is also sent if a request fails for a reason that has no `result`, so that
// the game gets the right numbers.
void sendMachine(Account& me) {
    const Machine& state = machine(me);
    Info m{};
    m.seconds = uint32_t(secondsUntil(state.closes));
    m.user = me.userId;
    m.isOpen = state.isOpen();
    for (uint8_t i = 1; i <= Symbols; ++i) m.symbols[m.symbolCount++] = {.symbol = i, .picture = i};
    std::ranges::copy(prizes, m.prizes);
    m.prizeCount = std::size(prizes);
    std::ranges::copy(others, m.others);
    m.otherCount = std::size(others);
    std::ranges::copy(boxItems, m.box);
    m.boxCount = std::size(boxItems);
    m.pullsPerBox = PullsForBox;
    m.coinPrice = CoinPrice;
    m.coins = state.coins;
    m.pulls = state.pulls;
    m.readyBox = state.readyBox();
    m.freePulls = state.freePulls;
    m.theme = 1;
    me.send(m);
}

void sellCoins(Account& me, const MSG_REQUEST_SLOTMACHINE_BUYCOINS& request) {
    Machine& state = machine(me);
    MSG_RESP_SLOTMACHINE_BUYCOINS m{};
    m.result = state.isOpen() ? m.Bought : m.Closed;
    if (m.result == m.Bought) {
        if (!request.count || state.coins + request.count > ::SlotMachine::MostCoins ||
            !pay(me, Sparks, CoinPrice * request.count))
            return sendMachine(me);
        state.coins = uint16_t(state.coins + request.count);
    }
    m.coins = state.coins;
    me.send(m);
}

// About a third of the pulls end with three equal symbols, which win a prize. The others show three different
// symbols.
void drawSymbols(uint8_t (&symbols)[Reels]) {
    const auto first = uint8_t(1 + engine::randomInt() % Symbols);
    const bool alike = engine::randomInt() % 3 == 0;
    for (int reel = 0; reel < Reels; ++reel)
        symbols[reel] = reel == 0 || alike ? first : uint8_t(1 + (first + reel - 1) % Symbols);
}

// Returns the prize for these symbols, or one of `others` if they win none.
ItemInfo rewardFor(const uint8_t (&symbols)[Reels]) {
    ItemInfo won = others[size_t(engine::randomInt()) % std::size(others)];
    for (const Info::Prize& prize : prizes)
        if (std::ranges::equal(prize.symbols, symbols)) won = prize.item;
    return won;
}

void pull(Account& me, const MSG_REQUEST_SLOTMACHINE_PULL& request) {
    Machine& state = machine(me);
    MSG_RESP_SLOTMACHINE_PULL m{};
    if (!state.isOpen()) {
        m.result = m.Closed;
    } else if (request.paid ? !state.coins : !state.freePulls) {
        return sendMachine(me);
    } else if (!hasRoomForParcels(me)) {
        m.result = m.MailFull;
    } else {
        if (request.paid)
            --state.coins;
        else
            --state.freePulls;
        ++state.pulls;
        drawSymbols(m.symbols);
        const ItemInfo won = rewardFor(m.symbols);
        m.item = won.id;
        sendParcels(me, "Out of the machine with the three reels.",
                    {{.type = RewardItem, .id = won.id, .amount = won.count}});
    }
    m.pulls = state.pulls;
    m.readyBox = state.readyBox();
    m.coins = state.coins;
    m.freePulls = state.freePulls;
    me.send(m);
}

void openBox(Account& me, const MSG_REQUEST_SLOTMACHINE_REWARD& request) {
    Machine& state = machine(me);
    MSG_RESP_SLOTMACHINE_REWARD m{};
    m.result = state.isOpen() ? m.Opened : m.Closed;
    if (m.result == m.Opened) {
        if (!request.box || request.box != state.readyBox()) return sendMachine(me);
        ++state.boxesTaken;
        m.reward = boxItems[size_t(engine::randomInt()) % std::size(boxItems)];
        put(me, m.reward.id, m.reward.count);
    }
    m.readyBox = state.readyBox();
    me.send(m);
}

}  // namespace

void InstallSlotMachine() {
    on(3850, sendMachine);
    on(sellCoins);
    on(pull);
    on(openBox);
}

}  // namespace sample
