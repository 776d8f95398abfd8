// Shows that a soul arm is finished.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlaceBehind.h"

struct SoulArmsInfoNode;

class SoulArmsPromotionEffectFrame : public BaseFrame {
public:
    SoulArmsPromotionEffectFrame();
    static SoulArmsPromotionEffectFrame* Instance() { return single<SoulArmsPromotionEffectFrame>(); }

    void RespAdvanceSuccess(const SoulArmsInfoNode& arms);  // opens the screen for this soul arm
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showFinished();

    uint16_t m_id = 0;        // the soul arm
    LayoutPosition m_ribbon;  // where the ribbon ends that flies in
    Effects m_effect;
};
