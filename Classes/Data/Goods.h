// Costs and rewards in tables and messages.
#pragma once

#include <array>
#include <cstdint>

// An amount of something, such as 500 coins or 3 pieces of an item. The meaning of `type` differs from list
// to list (RewardKinds.h).
struct Goods {
    int32_t type = 0;
    int32_t id = 0;  // of the item, hero or pet; not used for resources
    int32_t amount = 0;

    // Makes a `Goods` from three numbers of a list.
    template <class Numbers>
    static Goods of(const Numbers& n) {
        return {.type = n[0], .id = n[1], .amount = n[2]};
    }
    // As `of`, for lists that have 16 bits for each number: larger ones are cut.
    static Goods of16(const std::array<int32_t, 3>& numbers);
    friend bool operator==(const Goods&, const Goods&) = default;
};
// Other names for `Goods`, which some lists use.
using TypeResInfo = Goods;
using T_ResourcesItem = Goods;
using RewardInfo = Goods;
using RewardResInfo = Goods;

// Some pieces of an item.
struct ItemInfo {
    uint16_t id = 0, count = 0;
    friend bool operator==(const ItemInfo&, const ItemInfo&) = default;
};
