#include "Classes/UI/Base/BehindWindows.h"

#include <algorithm>
#include <utility>

#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

static bool isLargeWindowOpen() {
    // The shade shows a picture of the window that is behind a question.
    if (ShadeFrame::Instance()->showsPicture()) return true;
    // The least height of a large window, as a part of the screen's height. Questions are lower.
    constexpr float large = 0.65f;
    const float least = large * D_UI::Instance()->GetScreenSize().height;
    return std::ranges::any_of(FrameManager::Instance()->GetShownFrames(), [least](BaseFrame* frame) {
        const D_Frame* layout = frame->layout();  // visible until its closing animation ends
        return layout && layout->IsVisible() && frame->darkensOthers() && !frame->IsPopFrame() &&
               float(layout->Height()) >= least;
    });
}

void hideBehindWindows(D_Control& part, std::function<bool()> stays) {
    // The control's own schedules would end whenever its screen closes.
    Scheduler::schedule(bind(&part, [&part, stays, hidden = false](float) mutable {
        const bool hides =
            isLargeWindowOpen() && !StepManager::Instance()->IsRunning() && !(stays && stays());
        if (hides == std::exchange(hidden, hides)) return;
        part.setMask(hides ? Node::create() : nullptr);  // an empty mask shows nothing, no mask everything
    }));
}
