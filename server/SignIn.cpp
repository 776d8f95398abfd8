// The daily check-in: seven days, and a gift for each on which the player checks in.
#include <algorithm>
#include <cmath>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/MissedDays.h"
#include "Classes/Net/NetCenter/SignInMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

constexpr int Days = SignInDays;
constexpr uint8_t NeededDays = 5;  // how many signed days the extra gift needs
// Up to this number paid days are counted. The table of `GetRetroactiveCost` has as many prices.
constexpr uint8_t MostCounted = 5;
// One or two gifts for each day. If there is only one, the id of the second is 0.
constexpr ItemInfo gifts[Days][2] = {{{BagOfCoins, 2}, {Hourglass5, 1}},
                                     {{BagOfDew, 2}},
                                     {{Hourglass15, 2}, {SweepTicket, 1}},
                                     {{TalentTea, 1}},
                                     {{BagOfCoins, 5}, {TrailSnack, 1}},
                                     {{Hourglass60, 1}, {OldRecipe, 2}},
                                     {{SurpriseParcel, 1}}};
constexpr ItemInfo extraGift{WelcomeBasket, 1};

// Accounts begin on the fourth day, with one missed; `Newcomer` on the first.
struct SignIn {
    uint8_t today = 3;  // from 0
    uint8_t extraTaken = 0;
    uint8_t paid = 0;  // missed days for which the player has paid, up to `MostCounted`
    uint8_t isSigned[Days] = {1, 1, 0};
    double nextDay = 0;  // when the next day begins; 0 before the first login
    uint8_t signedDays() const { return uint8_t(std::count(std::begin(isSigned), std::end(isSigned), 1)); }
};
constexpr SignIn newWeek{.today = 0, .isSigned = {}};

void sendCycle(Account& me) {
    SignIn& state = me.get<SignIn>();
    MSG_RESP_SIGN_INFO m{};
    m.seconds = uint32_t(secondsUntil(state.nextDay));
    m.cycle = 1;
    m.today = state.today;
    m.signedDays = state.signedDays();
    m.neededDays = NeededDays;
    m.extraTaken = state.extraTaken;
    m.paidDays = state.paid;
    std::copy(std::begin(state.isSigned), std::end(state.isSigned), m.isSigned);
    for (int day = 0; day < Days; ++day)
        for (const ItemInfo& gift : gifts[day])
            if (gift.id) m.rewards[day].items[m.rewards[day].count++] = gift;
    m.extra = {.count = 1, .items = {extraGift}};
    me.send(m);
}

void sendUpdate(Account& me) {
    const SignIn& state = me.get<SignIn>();
    MSG_RESP_SIGN_INFO_UPDATE m{.today = state.today,
                                .signedDays = state.signedDays(),
                                .extraTaken = state.extraTaken,
                                .paidDays = state.paid};
    std::copy(std::begin(state.isSigned), std::end(state.isSigned), m.isSigned);
    me.send(m);
}

void sign(Account& me, const MSG_REQUEST_SIGN& m) {
    SignIn& state = me.get<SignIn>();
    if (m.day > state.today || m.day >= Days || state.isSigned[m.day]) return;
    const bool late = m.day < state.today;
    if (late != bool(m.paid)) return;  // a new day has begun since the player's tap
    if (late && !pay(me, Sparks, GetRetroactiveCost(state.paid))) return;
    if (late && state.paid < MostCounted) ++state.paid;
    state.isSigned[m.day] = 1;
    for (const ItemInfo& gift : gifts[m.day])
        if (gift.id) put(me, gift.id, gift.count);
    me.send(MSG_RESP_SIGN_UP{.late = late});
    sendUpdate(me);
}

void giveExtra(Account& me) {
    SignIn& state = me.get<SignIn>();
    if (state.extraTaken || state.signedDays() < NeededDays) return;
    state.extraTaken = 1;
    put(me, extraGift.id, extraGift.count);
    me.send(MSG_RESP_SIGN_REWARD{.result = MSG_RESP_SIGN_REWARD::Done});
    sendUpdate(me);
}

// Moves on to the current day, or to a new week after the last one. Days without a login are missed. Returns
// whether a day has begun.
bool beginDay(Account& me) {
    SignIn& state = me.get<SignIn>();
    if (!state.nextDay || now() < state.nextDay) return false;
    const double daysAway = std::floor((now() - state.nextDay) / ms(Day));
    const double today = state.today + 1 + daysAway;
    if (today < Days)
        state.today = uint8_t(today);
    else
        state = newWeek;
    state.nextDay = midnight();
    return true;
}

}  // namespace

void InstallSignIn() {
    // Begins the current day before login data is sent: the first cycle that the game gets decides whether it
    // opens the check-in by itself.
    whileAway([](Account& me) { beginDay(me); });
    atLogin([](Account& me) {
        SignIn& state = me.get<SignIn>();
        if (!state.nextDay) {
            if (me.userId == Newcomer) state = newWeek;
            state.nextDay = midnight();
        }
        sendCycle(me);
    });
    eachStep([](Account& me) {
        if (beginDay(me)) sendCycle(me);
    });
    on(1650, sendCycle);
    on(1653, sign);
    on(1655, giveExtra);
}

}  // namespace sample
