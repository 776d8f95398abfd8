// Offers the update that a game server has announced, and shows its progress (see VersionManager.h).
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class D_Canvas;
class D_Label;
class D_Progress;

class VersionFrame : public BaseFrame {
public:
    VersionFrame() : BaseFrame("Version.xml") { m_bCenter = m_bShade = true; }
    static VersionFrame* Instance() { return single<VersionFrame>(); }

    // Shows the state of the update. Opens the window while the player has to see it, and closes it
    // afterwards.
    void Fresh();

protected:
    void _initUI() override;
    void _initData() override;

private:
    void _clickEvt(D_Control*);  // downloads the update

    // The button that shows the state, and begins the download.
    D_Canvas* m_tip = nullptr;
    D_Label* m_tipLabel = nullptr;
    // Replaces the button while files are copied.
    D_Canvas* m_update = nullptr;
    D_Label* m_updateLabel = nullptr;
    D_Progress* m_progress = nullptr;
};
