// Signals about login and loading.
#pragma once

#include <string>

#include "Classes/Platform/base/Signal.h"

// What `AnnounceFrame` shows.
enum E_AnnounceType {
    AnnounceNone = 0,
    AnnounceMaintenance = 1,
    AnnounceUpdate = 2,  // can be postponed
    AnnounceMustUpdate = 3,
    AnnounceBulletin = 4,  // news, in the town
    AnnounceUntitled = 5,  // not used now
};

namespace StartNews {

inline Signal<const std::string&> said;  // a text about the login's progress
inline Signal<int> loaded;               // percent
// What `AnnounceFrame` has to show, and its text.
inline Signal<E_AnnounceType, const std::string&> announced;
inline Signal<> accountLinked;  // the player can now open his town from other devices

}  // namespace StartNews
