// The player's things, and the two ways in which they change.
#pragma once

#include <functional>

#include "Classes/Data/Goods.h"
#include "server/Account.h"

struct MSG_REQUEST_USEITEM;

namespace sample {

struct Bag {
    explicit Bag(Account& owner);
    std::map<uint16_t, uint16_t> counts;  // by item
    auto fields() { return std::tie(counts); }
};

uint16_t countOf(Account& me, uint16_t item);
// Takes them and tells the game what is left. False, and nothing is taken, if there aren't enough.
bool take(Account& me, uint16_t item, int count = 1);
void put(Account& me, uint16_t item, int count = 1);
bool hasRoomFor(Account& me, const std::vector<ItemInfo>& items);  // for all of them
int mostOf(uint16_t item);                                         // that anybody can have

// A feature's tickets, and whatever else helps there: what so many of them do for whoever uses them up.
void whenUsed(uint16_t item, std::function<void(Account& me, int count)> help);
// What only helps at times, or is answered in words of its own: it stays in the bag until the feature takes it.
using UseThings = std::function<void(Account& me, const MSG_REQUEST_USEITEM& m)>;
void whenTried(uint16_t item, UseThings use);
// A way in which things of many kinds are used, as books are read.
void whenUsedBy(int32_t way, UseThings use);
// It has helped.
void useUp(Account& me, ItemInfo item, int32_t way = 0);

}  // namespace sample
