// Presents that the player can take in his town for a limited time.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/NetCenter/HolidayGiftMessages.h"
#include "server/Feature.h"
#include "server/Mail.h"

namespace sample {

namespace {

struct Present {
    uint8_t id;       // below 32, since `Presents::taken` has a bit for each
    uint8_t picture;  // number of the picture in the town and in the window
    double seconds;   // how long it can be taken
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
    const bool isTaken = state.taken & (1u << present.id);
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

using Reply = MSG_RESP_HOLIDAYGIFT_GET;

Reply::Result givePresent(Account& me, uint8_t id) {
    Presents& state = me.get<Presents>();
    const Present* present = std::ranges::find(presents, id, &Present::id);
    if (present == std::end(presents) || !secondsLeft(state, *present)) return Reply::Gone;
    if (!hasRoomForParcels(me)) return Reply::MailFull;
    state.taken |= 1u << id;
    std::vector<Goods> goods;
    for (const HolidayReward& reward : present->rewards)
        goods.push_back({.type = reward.kind, .id = reward.id, .amount = reward.amount});
    sendParcels(me, present->title, goods);
    return Reply::Taken;
}

}  // namespace

void InstallHolidayGifts() {
    atLogin(sendPresents);
    on(+[](Account& me, const MSG_REQUEST_HOLIDAYGIFT_GET& request) {
        const Reply::Result result = givePresent(me, request.gift);
        me.send(Reply{.result = result, .gift = request.gift});
    });
}

}  // namespace sample
