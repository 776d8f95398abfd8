// Messages about the wishing well: its current theme, and the results of wishes.
#pragma once

#include <algorithm>
#include <cstddef>
#include <span>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetMessage.h"

// A reward in the box. `HeroSoul`: pieces of a hero's keepsake; then `id` is the hero, else an item.
struct WISHING_WELL_REWARDS_ITEM {
    enum Kind : uint16_t { Item = 1, OtherItem = 2, HeroSoul = 3 };
    uint16_t id, kind, amount;

    // The `E_RewardType` of a `Kind`; wishes have the same kinds. An unknown kind counts as an item.
    static E_RewardType typeOf(uint16_t kind) {
        switch (Kind(kind)) {
            case HeroSoul: return RewardHeroSoul;
            case Item:
            case OtherItem: break;
        }
        return RewardItem;
    }
};

#pragma pack(push, 1)
struct MSG_RESP_WISHING_WELL_THEME {
    enum Status : uint8_t { Open = 0, Waiting = 1, Closed = 3, Unknown = 4 };  // `Unknown` is never sent
    Head<MSG_RESP_WISHING_WELL_THEME, 3601> head;
    uint32_t boxSeconds;  // until the player can take the rewards of his wishes
    uint8_t spare8[4];
    uint32_t themeSeconds, waitSeconds;  // until the theme ends; if `Waiting`, until the well opens
    // The wishes to choose from, as marks of `T_WishingWellItem`. Each wish that the player has made opens
    // one of the `extra` ones.
    struct Wish {
        uint8_t mark, spare;
    } extra[10], normal[10];
    uint8_t extraCount, normalCount, theme, wishes;  // `wishes`: how many the player has made
    char title[32], subtitle[32];
    WISHING_WELL_REWARDS_ITEM rewards[5];
    uint8_t status, rewardCount, spare160[8];  // `status`: a `Status`
};
#pragma pack(pop)
static_assert(sizeof(MSG_RESP_WISHING_WELL_THEME) == 168);
static_assert(offsetof(MSG_RESP_WISHING_WELL_THEME, status) == 158);

// What a wish has brought: one to three equal cards.
struct WISHING_WELL_REWARDS {
    uint32_t id;                       // as in WISHING_WELL_REWARDS_ITEM, also `kind`
    uint8_t kind, each, cards, times;  // `each`: the amount on a card; `times`: factor for all cards
    int amount() const { return each * cards * times; }
};
struct MSG_RESP_WISHING {
    enum Result : uint8_t { Granted = 0, Refused = 1 };  // all other values are refusals, too
    Head<MSG_RESP_WISHING, 3603> head;
    WISHING_WELL_REWARDS reward;
    uint32_t boxSeconds;  // until the player can take the rewards
    uint8_t result;
};

// Puts what a wish has brought into the player's box, where the amounts of equal rewards are added up. `count`:
// how many rewards the box holds. False: it is full, and the player gets the reward at once.
inline bool putIntoBox(std::span<WISHING_WELL_REWARDS_ITEM> box, uint8_t& count,
                       const WISHING_WELL_REWARDS& reward) {
    const auto held = box.first(std::min<size_t>(count, box.size()));
    const auto equal = std::ranges::find_if(held, [&](const WISHING_WELL_REWARDS_ITEM& item) {
        return item.id == reward.id && item.kind == reward.kind;
    });
    if (equal != held.end()) {
        equal->amount = uint16_t(equal->amount + reward.amount());
        return true;
    }
    if (held.size() == box.size()) return false;
    box[count++] = {.id = uint16_t(reward.id), .kind = reward.kind, .amount = uint16_t(reward.amount())};
    return true;
}

// The answer to the request for the rewards in the box.
struct MSG_RESP_WISHING_WELL_REWARDS {
    enum Result : uint8_t { Taken = 0, Failed = 1 };
    Head<MSG_RESP_WISHING_WELL_REWARDS, 3605> head;
    uint8_t result;
};

// In requests, `version` is the low byte of `WishingWellTable::version`.
#pragma pack(push, 1)
struct MSG_REQUEST_WISHING_WELL_THEME {
    Head<MSG_REQUEST_WISHING_WELL_THEME, 3600> head;
    uint32_t sequence;
    int64_t user;
    uint8_t spare16[8];
    uint16_t version;
    uint8_t spare26[6];
};
struct MSG_REQUEST_WISHING {
    Head<MSG_REQUEST_WISHING, 3602> head;
    uint32_t sequence;
    int64_t user;
    uint8_t spare16[4];
    uint32_t theme;
    uint16_t mark, version;
    uint8_t spare28[4];
};
#pragma pack(pop)
static_assert(sizeof(MSG_REQUEST_WISHING_WELL_THEME) == 32 && sizeof(MSG_REQUEST_WISHING) == 32);

inline void RequestWishingWellTheme(int64_t user, uint16_t version) {
    auto m = request<MSG_REQUEST_WISHING_WELL_THEME>();
    m.user = user;
    m.version = version;
    send(m);
}
// Returns false if the wish wasn't sent, since an equal one hasn't been answered yet.
inline bool RequestWishingWellWishing(int64_t user, uint16_t version, uint8_t mark, uint8_t theme) {
    auto m = request<MSG_REQUEST_WISHING>();
    m.user = user;
    m.theme = theme;
    m.mark = mark;
    m.version = version;
    return sendOnce(m);
}
// Takes the rewards in the box.
inline void RequestWishingWellRewards() { sendAnyway(request(3604)); }
