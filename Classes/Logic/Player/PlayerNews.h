// What has become of the signed-in player, for whoever shows it. Values that merely change are told by
// PlayerHub::onValue.
#pragma once

#include "Classes/Platform/base/Signal.h"

namespace PlayerNews {

inline Signal<> leaving;  // another one signs in, or the game ends: the last chance to keep his things
inline Signal<> arrived;  // his snapshot has come; the features read theirs next
inline Signal<> named;    // for the first time, or anew
inline Signal<> heroClipsChanged;            // the keepsakes that he holds
inline Signal<> meritChanged, scoreChanged;  // what the server says he has left of them
inline Signal<int> battlePowerAdded;         // by the server, after something that he has done
inline Signal<bool> rankChanged;             // his title or its daily gift; true: the title has risen
inline Signal<> paid;                        // his VIP level may have risen

}  // namespace PlayerNews
