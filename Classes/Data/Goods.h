// Costs and rewards as the tables and the servers write them.
#pragma once

#include <cstdint>

// A kind of resource, or an item with its id, and how much of it. What the kinds mean is up to each list.
struct Goods {
    int32_t type = 0, id = 0, amount = 0;

    // Lists of three numbers.
    template <class Numbers>
    static Goods of(const Numbers& n) {
        return {n[0], n[1], n[2]};
    }
    // Lists whose numbers are 16 bits wide.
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
