// The player's currencies, and how he pays and earns them.
#pragma once

#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "server/Account.h"

namespace sample {

enum Money : uint8_t {
    Coins = AmountOfCoins,
    Ribbons = AmountOfRibbons,
    Dew = AmountOfDew,
    Sparks = AmountOfSparks,
    Keepsakes = AmountOfKeepsakes,
    GuildWealth = AmountOfPledges,
    Thanks = AmountOfThanks,
    BlueInk = AmountOfBlueInk,
    Receipts = AmountOfReceipts,
    RedInk = AmountOfRedInk,
    GuildPoints = AmountOfGuildPoints,
};

constexpr int RichLevel = 20;  // accounts that begin at this level or above have more money and items

struct Purse {
    explicit Purse(Account& owner);
    int32_t amounts[32] = {};  // the player's amounts, by `Money`
    int32_t& operator[](Money kind) { return amounts[kind]; }
};
extern template Purse& Account::get();

// Takes the amount, and sends the game what is left. If there isn't enough, it takes nothing, sends what
// there really is, and returns false.
bool pay(Account& me, Money kind, int64_t amount);
// Works as `pay`. But with `sparksHelp`, sparks pay for coins or dew that the player lacks.
bool payWithSparks(Account& me, Money kind, int64_t amount, bool sparksHelp);
void earn(Account& me, Money kind, int64_t amount);
// Sends the game how much the player has now. `kind`: an `AmountKind`.
void tellAmount(Account& me, uint8_t kind, int32_t amount);

}  // namespace sample
