// The reward type that messages about events and about recruiting heroes share.
#pragma once

#include <cstdint>

struct AC_Reward_Info {
    enum : uint8_t { Item = 5, HeroChips = 11 };  // values of `kind`, as `E_RewardType` numbers them
    // `extra` and `mark` differ from game to game; ActivityMessages.h explains them.
    uint16_t amount, id, extra;
    uint8_t kind, mark;
    bool operator==(const AC_Reward_Info&) const = default;
};
static_assert(sizeof(AC_Reward_Info) == 8);
