// A screen where others wait for the player: whoever closes it has left them. What is asked meanwhile opens in front
// of it, and closes nothing:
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
