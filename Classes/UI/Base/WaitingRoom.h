// A screen in which other players wait, such as a team's room. If it closed, the player would leave them. So
// questions open in front of it, and don't close it:
//     class TeamFrame : public FormBase, public WaitingRoom {
#pragma once

#include <algorithm>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/FrameManager.h"

class WaitingRoom {
public:
    static bool isShown() {
        return std::ranges::any_of(FrameManager::Instance()->GetShownFrames(), [](const BaseFrame* frame) {
            return frame->IsShow() && dynamic_cast<const WaitingRoom*>(frame);
        });
    }

protected:
    ~WaitingRoom() = default;
};
