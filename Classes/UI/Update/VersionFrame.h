// What becomes of the files that a game server wants replaced.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class D_Canvas;
class D_Label;
class D_Progress;

class VersionFrame : public BaseFrame {
public:
    VersionFrame() : BaseFrame("Version.xml") { m_bCenter = m_bShade = true; }
    static VersionFrame* Instance() { return single<VersionFrame>(); }

    // Shows the present state; opens for the first one that the player should see.
    void Fresh();

protected:
    void _initUI() override;
    void _initData() override;

private:
    void _clickEvt(D_Control*);

    D_Canvas *m_tip = nullptr, *m_update = nullptr;
    D_Label *m_tipLabel = nullptr, *m_updateLabel = nullptr;
    D_Progress* m_progress = nullptr;
};
