// Binds taps on controls that are refreshed again and again, every second or with every message:
//
//     onTapFor(thief.id, row->Find("StopCanvs"), this, [this, thief] { stop(thief); });
//
// A control is only bound again if it shows something else than before, so that a tap counts even if the
// control is refreshed while the finger is on it.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "Classes/UI/Base/BaseFrame.h"

// `what` identifies what the control shows, such as a player's id. If `what` has changed since the last call,
// removes the old handlers, and returns true.
inline bool rebindFor(D_Control* control, int64_t what) {
    const std::vector<int> parts{int(what), int(what >> 32)};  // controls store numbers of 32 bits
    if (control->GetData() == parts) return false;
    control->RemoveAllEvent();
    control->SetData(parts);
    return true;
}

inline void onTapFor(int64_t what, D_Control* control, engine::Ref* owner, std::function<void()> tapped) {
    if (rebindFor(control, what)) onTap(control, owner, std::move(tapped));
}
