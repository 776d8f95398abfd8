// A player's items. `take` and `put` change their counts; features install here what using an item does.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Classes/Data/Goods.h"
#include "server/Account.h"

struct MSG_REQUEST_USEITEM;
enum E_UseItem : int32_t;

namespace sample {

struct Bag {
    explicit Bag(Account& owner);
    std::map<uint16_t, uint16_t> counts;  // by item
    auto fields() { return std::tie(counts); }
};

uint16_t countOf(Account& me, uint16_t item);
int mostOf(uint16_t item);  // the highest count that a player can have
// Removes items, and sends the client the new count. False, and nothing is removed, if there are fewer than
// `count`.
bool take(Account& me, uint16_t item, int count = 1);
// Adds items, up to `mostOf`, and sends the client the new count.
void put(Account& me, uint16_t item, int count = 1);

// --- BagUse.cpp

bool hasRoomFor(Account& me, const std::vector<ItemInfo>& items);  // whether all of them fit together

// Installs what using an item does, for example a feature's ticket: `count` of them are removed from the bag,
// then `help` is called.
void whenUsed(uint16_t item, std::function<void(Account& me, int count)> help);
// For items that can't always be used, or need an answer of their own: they stay in the bag until `use`
// removes them.
using UseThings = std::function<void(Account& me, const MSG_REQUEST_USEITEM& m)>;
void whenUseRequested(uint16_t item, UseThings use);
// Installs a way of using items that works for many kinds, such as reading books.
void whenUsedBy(E_UseItem way, UseThings use);
// Confirms to the client that the items were used, and removes them. `way` is an `E_UseItem`; 0: `UseOne`.
void useUp(Account& me, ItemInfo item, int32_t way = 0);

}  // namespace sample
