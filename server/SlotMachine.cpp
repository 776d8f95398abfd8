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

constexpr int CoinPrice = 10, PullsForBox = 20, FreePulls = 2, Symbols = 6;
// Each prize with the symbols that win it.
constexpr MSG_RESP_SLOTMACHINE_INFO::Prize prizes[] = {
    {{WelcomeBasket, 1}, {6, 6, 6}, 0}, {{Hourglass60, 2}, {5, 5, 5}, 0}, {{MorningBell, 2}, {4, 4, 4}, 0},
    {{TalentTea, 2}, {3, 3, 3}, 0},     {{Hourglass15, 3}, {2, 2, 2}, 0}, {{Hourglass5, 5}, {1, 1, 1}, 0}};
constexpr ItemInfo others[] = {{BagOfCoins, 1}, {BagOfDew, 1}, {Hourglass5, 1}};
constexpr ItemInfo boxItems[] = {{WishingPenny, 2}, {TalentTea, 2}, {WelcomeBasket, 1}};

struct Machine {
    double closes = 0;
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

Machine& machine(Account& me) {
    Machine& state = me.get<Machine>();
    if (now() >= state.closes + ms(10 * Hour)) {
        state.closes = now() + ms(2 * Day);
        state.freePulls = FreePulls;
    }
    return state;
}

// Also answers requests that fail for a reason without a `result` of its own: the game then gets the right numbers.
void sendMachine(Account& me) {  // message 3850
    const Machine& state = machine(me);
    MSG_RESP_SLOTMACHINE_INFO m{};
    m.seconds = uint32_t(secondsUntil(state.closes));
    m.user = me.userId;
    m.isOpen = state.isOpen();
    for (uint8_t i = 1; i <= Symbols; ++i) m.symbols[m.symbolCount++] = {i, i};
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

void sellCoins(Account& me, const MSG_REQUEST_SLOTMACHINE_BUYCOINS& request) {  // message 3852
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

void pull(Account& me, const MSG_REQUEST_SLOTMACHINE_PULL& request) {  // message 3854
    using Reply = MSG_RESP_SLOTMACHINE_PULL;
    Machine& state = machine(me);
    const bool paid = request.paid;
    Reply m{};
    if (!state.isOpen()) {
        m.result = Reply::Closed;
    } else if (paid ? !state.coins : !state.freePulls) {
        return sendMachine(me);
    } else if (!hasRoomForParcels(me)) {
        m.result = Reply::MailFull;
    } else {
        if (paid)
            --state.coins;
        else
            --state.freePulls;
        ++state.pulls;
        // About a third of the pulls end with three of a kind. The others show three symbols that follow each
        // other, and win one of `others`.
        const auto first = uint8_t(1 + engine::randomInt() % Symbols);
        const bool alike = engine::randomInt() % 3 == 0;
        m.symbols[0] = first;
        for (int i = 1; i < 3; ++i) m.symbols[i] = alike ? first : uint8_t(1 + (first + i - 1) % Symbols);
        ItemInfo won = others[size_t(engine::randomInt()) % std::size(others)];
        for (const auto& prize : prizes)
            if (std::ranges::equal(prize.symbols, m.symbols)) won = prize.item;
        m.item = won.id;
        sendParcels(me, "Out of the machine with the three reels.", {{RewardItem, won.id, won.count}});
    }
    m.pulls = state.pulls;
    m.readyBox = state.readyBox();
    m.coins = state.coins;
    m.freePulls = state.freePulls;
    me.send(m);
}

void openBox(Account& me, const MSG_REQUEST_SLOTMACHINE_REWARD& request) {  // message 3856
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
