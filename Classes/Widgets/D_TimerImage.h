// A picture shown as a turning sector: cool-downs and round progress.
#pragma once

#include "Classes/Widgets/D_Control.h"

namespace engine {
class ProgressTimer;
}

class D_TimerImage : public D_Control {
public:
    D_TimerImage(float width, float height, int timerType = 0);
    ~D_TimerImage() override;

    void SetImage(D_CtrlImgType kind, const std::string& name);
    void ClearImage();
    const Picture& GetImage() const { return m_picture; }
    int GetTimerType() const { return m_timerType; }  // from the layout, for the exporter; it has no effect

    void setPercentage(float percent);
    float getPercentage() const;
    // Lets the sector turn to `percent` within `seconds`; 0: at once.
    void SetProgressValue(float percent, float seconds = 0);
    // Empties the picture within `seconds`, then calls `ended`. Without a picture nothing happens.
    void RunCDTime(float seconds, const EventHandler& ended = {});
    virtual void setOpacity(uint8_t opacity);
    D_Control* Clone() override;

private:
    engine::Ptr<engine::ProgressTimer> m_timer;
    Picture m_picture;
    int m_timerType;
    EventHandler m_ended;
};
