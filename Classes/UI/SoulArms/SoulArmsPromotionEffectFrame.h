// The screen that opens when the player has finished a soul arm, and shows the soul arm with effects.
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
    void showFinished();  // shows the soul arm, once the ribbon has arrived

    uint16_t m_id = 0;        // the soul arm
    LayoutPosition m_ribbon;  // the place at which the flying ribbon arrives
    Effects m_effect;
};
