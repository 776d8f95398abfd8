// For what is filled again and again, with every second or every piece of news:
//
//     onTapFor(thief.id, row->Find("StopCanvs"), this, [this, thief] { stop(thief); });
//
// It is bound anew only when it stands for something else than before, so that a finger that lies on it still
// taps.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

// True when that is new; what the control did before is forgotten then.
inline bool rebindFor(D_Control* control, int64_t what) {
    const std::vector<int> parts{int(what), int(what >> 32)};
    if (control->GetData() == parts) return false;
    control->RemoveAllEvent();
    control->SetData(parts);
    return true;
}

inline void onTapFor(int64_t what, D_Control* control, engine::Ref* owner, std::function<void()> tapped) {
    if (rebindFor(control, what)) onTap(control, owner, std::move(tapped));
}
