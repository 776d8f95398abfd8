// Costs and rewards in tables and messages.
#pragma once

#include <cstdint>

// An amount of something. The meaning of `type` differs from list to list (RewardKinds.h).
struct Goods {
    int32_t type = 0, id = 0, amount = 0;

    // For lists of three numbers.
    template <class Numbers>
    static Goods of(const Numbers& n) {
        return {n[0], n[1], n[2]};
    }
    // For lists of three numbers of 16 bits.
    template <class Numbers>
    static Goods of16(const Numbers& n) {
        return {uint16_t(n[0]), uint16_t(n[1]), uint16_t(n[2])};
    }
    friend bool operator==(const Goods&, const Goods&) = default;
};
using TypeResInfo = Goods;
using T_ResourcesItem = Goods;
using RewardInfo = Goods;
using RewardResInfo = Goods;

struct ItemInfo {
    uint16_t id = 0, count = 0;
    friend bool operator==(const ItemInfo&, const ItemInfo&) = default;
};
