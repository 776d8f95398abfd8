// How far a guide goes, for tests that follow it.
#pragma once

#include <algorithm>
#include <vector>

#include "Classes/Logic/Guide/Guides.h"
#include "Classes/UI/Guide/IGuideFrame.h"

// Whether a step shows a text or points at something. The others only act.
inline bool showsSomething(const GuideStep& step) { return step.text || step.target; }

// Returns the number of the guide's last step that shows something. Steps count from 1.
inline int lastShownStep(Guide guide) {
    const std::vector<GuideStep>& steps = Guides::get(guide)->steps();
    const auto last = std::find_if(steps.rbegin(), steps.rend(), showsSomething);
    return int(steps.rend() - last);
}
