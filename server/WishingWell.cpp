// The wishing well: its themes, the wishes, and the box that collects the rewards.
#include <algorithm>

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
    WISHING_WELL_REWARDS_ITEM rewards[5] = {};  // the contents of the box; unused ones are empty
};

bool canOpenBox(const Well& state) { return state.rewardCount && now() >= state.boxOpens; }

// `kind`: as in WISHING_WELL_REWARDS_ITEM.
Goods goodsOf(uint16_t kind, uint32_t id, int amount) {
    return {.type = WISHING_WELL_REWARDS_ITEM::typeOf(kind), .id = int32_t(id), .amount = amount};
}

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
    // A theme whose time is over stays until the box is empty.
    m.themeSeconds = uint32_t(std::max(Minute, secondsUntil(state.themeEnds)));
    if (const T_WishingWellTheme* theme = wishingWellTable().GetWishingWellTheme(state.theme)) {
        for (const T_WishingWellItem& wish : theme->items) {
            if (m.normalCount < std::min<size_t>(theme->ItemNum, std::size(m.normal)))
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

void grantWish(Account& me, const MSG_REQUEST_WISHING& request) {
    const WishingWellTable& table = wishingWellTable();
    Well& state = well(me);
    const T_WishingWellItem* wish = table.GetWishingWellItem(state.theme, uint8_t(request.mark));
    const bool isAllowed =
        wish && request.theme == state.theme && !canOpenBox(state) && state.wishes < table.wishesPerTheme;
    MSG_RESP_WISHING m{};
    if (!isAllowed || (state.wishes && !take(me, WishingPenny, table.GetWishingPropNum(state.wishes)))) {
        m.result = m.Refused;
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
    m.boxSeconds = uint32_t(std::max(1, secondsUntil(state.boxOpens)));  // at 0 the game would open the box
    if (!putIntoBox(state.rewards, state.rewardCount, m.reward))
        give(me, goodsOf(m.reward.kind, m.reward.id, m.reward.amount()));
    me.send(m);
}

void openBox(Account& me) {
    Well& state = well(me);
    MSG_RESP_WISHING_WELL_REWARDS m{.result = MSG_RESP_WISHING_WELL_REWARDS::Failed};
    if (canOpenBox(state)) {
        for (const auto& reward : Message::entries(state.rewards, state.rewardCount))
            give(me, goodsOf(reward.kind, reward.id, reward.amount));
        state.rewardCount = 0;
        std::ranges::fill(state.rewards, WISHING_WELL_REWARDS_ITEM{});
        m.result = m.Taken;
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
