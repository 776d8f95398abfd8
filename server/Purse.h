// The player's currencies, and how he pays and earns them.
#pragma once

#include "server/Account.h"

namespace sample {

enum Money : uint8_t {  // numbered as in message 1006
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
extern template Purse& Account::get();

// Takes the amount, and sends the game what is left. If there isn't enough, it takes nothing, sends what
// there really is, and returns false.
bool pay(Account& me, Money kind, int64_t amount);
// Works as `pay`, but if the player has agreed to it (`sparksHelp`), sparks pay for missing coins or dew.
bool payWithSparks(Account& me, Money kind, int64_t amount, bool sparksHelp);
void earn(Account& me, Money kind, int64_t amount);
// Sends the game how much the player has now of a currency, or of something else with a number in message
// 1006.
void tellAmount(Account& me, uint8_t kind, int32_t amount);

}  // namespace sample
