#include "Classes/UI/Base/BehindWindows.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {

// A control that is hidden behind large windows.
struct Part {
    Weak<D_Control> control;
    std::function<bool()> stays;
    bool hidden = false;
};

std::vector<Part>& parts() {
    static auto* all = new std::vector<Part>;  // never deleted: screens still use it while the program ends
    return *all;
}

bool isLargeWindowOpen() {
    // The shade shows a picture of the window that is behind a question.
    if (ShadeFrame::Instance()->showsPicture()) return true;
    // The least height of a large window, as a part of the screen's height. Questions are lower.
    constexpr float large = 0.65f;
    const float least = large * D_UI::Instance()->GetScreenSize().height;
    // Some windows shrink into their icon, which has to be seen then. The usual closing animation shrinks less.
    constexpr float shrunk = 0.9f;
    return std::ranges::any_of(FrameManager::Instance()->GetShownFrames(), [least](BaseFrame* frame) {
        const D_Frame* layout = frame->layout();  // visible until its closing animation ends
        return layout && layout->IsVisible() && frame->darkensOthers() && !frame->IsPopFrame() &&
               float(layout->Height()) >= least && layout->GetRoot()->getScale() > shrunk;
    });
}

}  // namespace

void hideBehindWindows(D_Control& part, std::function<bool()> stays) {
    // A guide can begin, and `stays` can change, while no window opens or closes. The control's own schedules
    // would end whenever its screen closes.
    if (parts().empty())
        Scheduler::schedule(bind(FrameManager::Instance(), [](float) { updateBehindWindows(); }));
    parts().push_back({.control = &part, .stays = std::move(stays)});
}

void updateBehindWindows() {
    if (parts().empty()) return;
    const bool covered = isLargeWindowOpen() && !StepManager::Instance()->IsRunning();
    for (Part& part : parts()) {
        const bool hides = covered && !(part.stays && part.stays());
        if (!part.control.get() || hides == std::exchange(part.hidden, hides)) continue;
        // An empty mask shows nothing, no mask everything.
        part.control->setMask(hides ? Node::create() : nullptr);
    }
}
