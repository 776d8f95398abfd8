// Signals about the player's items, for the screens that show them. For their counts, see `CItemMgr`.
#pragma once

#include <cstdint>

#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_GETITEMGIFT;
struct MSG_RESP_ITEMLOTTERY;
struct MSG_RESP_SPECIALITEMLOTTERY;
struct MSG_RESP_USEITEMINFO;

namespace ItemNews {

inline Signal<> cellsBought;
inline Signal<int> callingCards;                              // how many the player has now
inline Signal<const MSG_RESP_USEITEMINFO&> used;              // an item was used or sold
inline Signal<int64_t> polished;                              // polish was used on this heirloom
inline Signal<const MSG_RESP_GETITEMGIFT&, bool> giftOpened;  // true: by the automatic opening
inline Signal<> offersChanged;                                // of the item shops
inline Signal<> boughtTodayChanged;                           // the number of megaphones bought today
inline Signal<const MSG_RESP_ITEMLOTTERY&> drawn;
inline Signal<const MSG_RESP_SPECIALITEMLOTTERY&> specialDrawn;

}  // namespace ItemNews
