// What has become of the player's things, for whoever shows it. How many there are of each: CItemMgr::onItem.
#pragma once

#include <cstdint>

#include "Classes/Platform/base/Signal.h"

class Message;

namespace ItemNews {

inline Signal<> cellsBought;
inline Signal<int> callingCards;                 // how many there are now
inline Signal<const Message&> used;              // or sold
inline Signal<int64_t> polished;                 // what makes a weapon's skill shine, for this weapon
inline Signal<const Message&, bool> giftOpened;  // true: by the screen that opens many
inline Signal<> offersChanged;                   // of the item shops
inline Signal<> boughtTodayChanged;              // of goods that are counted each day
inline Signal<const Message&> drawn, specialDrawn;

}  // namespace ItemNews
