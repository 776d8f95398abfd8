// Tells the player, at most once a day, what the partner does with his data.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class VelmoraDataTipFrame : public BaseFrame {
public:
    VelmoraDataTipFrame() : BaseFrame("VelmoraDataTip.xml") { m_bCenter = m_bMutex = m_bShade = true; }
    static VelmoraDataTipFrame* Instance() { return single<VelmoraDataTipFrame>(); }

    void Show() override;  // does nothing if the player has seen it today

protected:
    void _initUI() override;
    void _setText() override;
};
