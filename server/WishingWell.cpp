// The wishing well: its themes, the wishes, and the box that collects the rewards.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/WishingWellTable.h"
#include "Classes/Net/NetCenter/WishingWellMessages.h"
#include "engine/base/Random.h"
#include "server/Feature.h"
#include "server/Rewards.h"

namespace sample {

namespace {

using Theme = MSG_RESP_WISHING_WELL_THEME;
constexpr int BoxWaits = 10 * Minute;

struct Well {
    double themeEnds = 0, boxOpens = 0;  // `boxOpens`: when the rewards can be taken
    uint8_t theme = 0, wishes = 0, rewardCount = 0;
    WISHING_WELL_REWARDS_ITEM rewards[5] = {};
};

// The player's well. A new theme begins when the old one is over, and the box is empty.
Well& well(Account& me) {
    Well& state = me.get<Well>();
    if (now() < state.themeEnds || state.rewardCount) return state;
    const auto next = uint8_t(state.theme + 1);
    state = {.themeEnds = now() + ms(Day),
             .theme = wishingWellTable().GetWishingWellTheme(next) ? next : uint8_t(1)};
    return state;
}

void sendTheme(Account& me) {
    const Well& state = well(me);
    Theme m{};
    m.boxSeconds = uint32_t(secondsUntil(state.boxOpens));
    m.themeSeconds = uint32_t(std::max(60, secondsUntil(state.themeEnds)));
    // Wishes unlock the `extra` items, except in the theme with a catalogue.
    if (const T_WishingWellTheme* theme = wishingWellTable().GetWishingWellTheme(state.theme)) {
        for (const T_WishingWellItem& wish : theme->items) {
            if (m.normalCount < theme->ItemNum)
                m.normal[m.normalCount++].mark = wish.Mark;
            else if (m.extraCount < std::size(m.extra))
                m.extra[m.extraCount++].mark = wish.Mark;
        }
    }
    m.theme = state.theme;
    m.wishes = state.wishes;
    setText(m.title, "Drop one, get some");
    setText(m.subtitle, "The well is in a good mood.");
    std::ranges::copy(state.rewards, m.rewards);
    m.rewardCount = state.rewardCount;
    me.send(m);
}

void grantWish(Account& me, const MSG_REQUEST_WISHING& request) {  // message 3602
    constexpr uint8_t refused = 1;
    Well& state = well(me);
    const T_WishingWellItem* wish = wishingWellTable().GetWishingWellItem(state.theme, uint8_t(request.mark));
    const bool canBeTaken = state.rewardCount && now() >= state.boxOpens;
    MSG_RESP_WISHING m{};
    if (!wish || request.theme != state.theme || canBeTaken ||
        state.wishes >= wishingWellTable().wishesPerTheme ||
        (state.wishes && !take(me, WishingPenny, wishingWellTable().GetWishingPropNum(state.wishes)))) {
        m.result = refused;
        return me.send(m);
    }
    ++state.wishes;
    const bool isSoul = wish->Type == WISHING_WELL_REWARDS_ITEM::HeroSoul;
    m.reward = {.id = isSoul ? wish->SoulId : wish->PropId,
                .kind = wish->Type,
                .each = wish->BaseNum,
                .cards = uint8_t(1 + engine::randomInt() % 3),
                .times = uint8_t(engine::randomInt() % 5 ? 1 : 2)};
    state.boxOpens = now() + seconds(BoxWaits);
    m.boxSeconds = uint32_t(std::max(1, secondsUntil(state.boxOpens)));
    WISHING_WELL_REWARDS_ITEM* place = state.rewards;
    while (place < state.rewards + state.rewardCount &&
           (place->id != m.reward.id || place->kind != m.reward.kind))
        ++place;
    if (place == std::end(state.rewards)) {
        // The box is full: the player gets the item at once.
        give(me, {isSoul ? RewardHeroSoul : RewardItem, int32_t(m.reward.id), m.reward.amount()});
        return me.send(m);
    }
    if (place == state.rewards + state.rewardCount) ++state.rewardCount;
    *place = {.id = uint16_t(m.reward.id),
              .kind = wish->Type,
              .amount = uint16_t(place->amount + m.reward.amount())};
    me.send(m);
}

void openBox(Account& me) {  // message 3604
    Well& state = well(me);
    MSG_RESP_WISHING_WELL_REWARDS m{{}, MSG_RESP_WISHING_WELL_REWARDS::Failed};
    if (state.rewardCount && now() >= state.boxOpens) {
        for (const auto& reward : Message::entries(state.rewards, state.rewardCount))
            give(me,
                 {reward.kind == reward.HeroSoul ? RewardHeroSoul : RewardItem, reward.id, reward.amount});
        state.rewardCount = 0;
        std::ranges::fill(state.rewards, WISHING_WELL_REWARDS_ITEM{});
        m.result = MSG_RESP_WISHING_WELL_REWARDS::Taken;
    }
    me.send(m);
    sendTheme(me);
}

}  // namespace

void InstallWishingWell() {
    atLogin(sendTheme);
    on(3600, sendTheme);
    on(grantWish);
    on(3604, openBox);
}

}  // namespace sample
