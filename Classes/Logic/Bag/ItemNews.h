// What has become of the player's things, for whoever shows it. How many there are of each: CItemMgr::onCountChanged.
#pragma once

#include <cstdint>

#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_GETITEMGIFT;
struct MSG_RESP_ITEMLOTTERY;
struct MSG_RESP_SPECIALITEMLOTTERY;
struct MSG_RESP_USEITEMINFO;

namespace ItemNews {

inline Signal<> cellsBought;
inline Signal<int> callingCards;                 // how many there are now
inline Signal<const MSG_RESP_USEITEMINFO&> used;  // or sold
inline Signal<int64_t> polished;                 // what makes a weapon's skill shine, for this weapon
inline Signal<const MSG_RESP_GETITEMGIFT&, bool> giftOpened;  // true: by the screen that opens many
inline Signal<> offersChanged;                   // of the item shops
inline Signal<> boughtTodayChanged;              // of goods that are counted each day
inline Signal<const MSG_RESP_ITEMLOTTERY&> drawn;
inline Signal<const MSG_RESP_SPECIALITEMLOTTERY&> specialDrawn;

}  // namespace ItemNews
