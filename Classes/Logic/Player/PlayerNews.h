// Events of the player. `PlayerHub::onValue` reports changes of simple values, such as his coins.
#pragma once

#include "Classes/Platform/base/Signal.h"

namespace PlayerNews {

inline Signal<> leaving;           // the account changes, or the game ends: the last chance to save data
inline Signal<> arrived;           // his role snapshot has arrived; next, features read their fields
inline Signal<> named;             // he has got a name, or a new one
inline Signal<> heroClipsChanged;  // the number of his keepsakes
inline Signal<> meritChanged, scoreChanged;  // the server has sent a new value
inline Signal<int> battlePowerAdded;         // how much the server has added
inline Signal<bool> rankChanged;  // his battle power or his rank's gift has changed; true: his rank is higher
inline Signal<> paid;             // his VIP level may have risen

}  // namespace PlayerNews
