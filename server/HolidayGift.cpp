// Presents that the player can take in his town for a limited time.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/NetCenter/HolidayGiftMessages.h"
#include "server/Feature.h"
#include "server/Mail.h"

namespace sample {

namespace {

struct Present {
    uint8_t id, picture;
    double seconds;  // how long it can be taken
    const char *title, *text;
    HolidayReward rewards[2];
};
constexpr Present presents[] = {
    {.id = 3,
     .picture = 1,
     .seconds = 2 * Day,
     .title = "From the Mayor",
     .text = "He knitted the ribbon himself. Please say it's a nice ribbon.",
     .rewards = {{.amount = 3, .id = Hourglass5, .kind = RewardItem},
                 {.amount = 5'000, .kind = RewardMoney}}},
    {.id = 5,
     .picture = 2,
     .seconds = Day,
     .title = "From the Mossfolk",
     .text = "It's a little damp, as all good things are.",
     .rewards = {{.amount = 5'000, .kind = RewardCrystal},
                 {.amount = 1, .id = TalentTea, .kind = RewardItem}}},
};

struct Presents {
    double came = 0;     // when the presents arrived
    uint32_t taken = 0;  // a bit for each id
};

uint32_t secondsLeft(const Presents& state, const Present& present) {
    const bool isTaken = state.taken >> present.id & 1;
    return isTaken ? 0 : uint32_t(secondsUntil(state.came + ms(present.seconds)));
}

void sendPresents(Account& me) {
    Presents& state = me.get<Presents>();
    if (!state.came) state.came = now();
    for (const Present& present : presents) {
        MSG_RESP_HOLIDAYGIFT_INFO m{};
        m.seconds = secondsLeft(state, present);
        m.gift = present.id;
        m.icon = m.theme = present.picture;
        m.count = std::size(present.rewards);
        setText(m.title, present.title);
        setText(m.text, present.text);
        std::ranges::copy(present.rewards, m.rewards);
        m.isLast = &present == std::end(presents) - 1;
        me.send(m);
    }
}

void givePresent(Account& me, const MSG_REQUEST_HOLIDAYGIFT_GET& request) {  // message 6107
    using Reply = MSG_RESP_HOLIDAYGIFT_GET;
    Presents& state = me.get<Presents>();
    uint8_t result = Reply::Gone;
    for (const Present& present : presents) {
        if (present.id != request.gift || !secondsLeft(state, present)) continue;
        result = hasRoomForParcels(me) ? Reply::Taken : Reply::MailFull;
        if (result == Reply::MailFull) break;
        state.taken |= 1u << present.id;
        std::vector<Goods> goods;
        for (const HolidayReward& reward : present.rewards)
            goods.push_back({reward.kind, reward.id, reward.amount});
        sendParcels(me, present.title, goods);
    }
    me.send(Reply{.result = result, .gift = request.gift});
}

}  // namespace

void InstallHolidayGifts() {
    atLogin(sendPresents);
    on(givePresent);
}

}  // namespace sample
