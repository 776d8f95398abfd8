// A picture that appears or vanishes like a dial, as if the hand of a clock uncovered it: for cool-downs and
// round progress.
#pragma once

#include "Classes/Widgets/D_Control.h"

namespace engine {
class ProgressTimer;
}

class D_TimerImage : public D_Control {
public:
    D_TimerImage(float width, float height, int timerType = 0);
    ~D_TimerImage() override;

    // Stretches the picture to the control's size. It is invisible until it gets a percentage. If `name` is
    // empty, the old picture stays.
    void SetImage(D_CtrlImgType kind, const std::string& name);
    void ClearImage();
    const Picture& GetImage() const { return m_picture; }
    int GetTimerType() const { return m_timerType; }  // from the layout, for the exporter; it has no effect

    // The visible part, from 0 to 100. Without a picture it is 0, and the calls below do nothing.
    void setPercentage(float percent);
    float getPercentage() const;
    // Lets the visible part grow or shrink to `percent` within `seconds`; 0: at once.
    void SetProgressValue(float percent, float seconds = 0);
    // Shows the whole picture, lets it vanish within `seconds`, and then calls `ended`.
    void RunCDTime(float seconds, const EventHandler& ended = {});
    virtual void setOpacity(uint8_t opacity);
    D_Control* Clone() override;

private:
    engine::Ptr<engine::ProgressTimer> m_timer;  // null without a picture
    Picture m_picture;
    int m_timerType;
};
