// What the player has of everything that is counted, and the two ways in which it changes.
#pragma once

#include "server/Account.h"

namespace sample {

enum Money : uint8_t {  // as message 1006 counts it
    Coins = 0,
    Ribbons = 1,
    Dew = 2,
    Sparks = 3,
    Keepsakes = 5,
    GuildWealth = 6,
    Thanks = 8,
    BlueInk = 9,
    Receipts = 11,
    RedInk = 16,
    GuildPoints = 17,
};

struct Purse {
    explicit Purse(Account& owner);
    int32_t amounts[32] = {};
    int32_t& operator[](Money kind) { return amounts[kind]; }
};

// Takes it and tells the game what is left. False, and nothing is taken, if there isn't enough: the game
// hears then what there really is.
bool pay(Account& me, Money kind, int64_t amount);
// As above, but sparks help out when the player has agreed to that.
bool payWithSparks(Account& me, Money kind, int64_t amount, bool sparksHelp);
void earn(Account& me, Money kind, int64_t amount);
// How much there is now, of money or of what else is counted with it.
void tellAmount(Account& me, uint8_t kind, int32_t amount);

}  // namespace sample
