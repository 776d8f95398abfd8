// Explains one of the three things that a guardian gives (`CampPanel`), and shows its values level by level.
#pragma once

#include <vector>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/HeroCamps/CampPanels.h"

struct T_HeroCamp;

class HeroCampTipFrame : public FormBase {
public:
    HeroCampTipFrame() : FormBase("HeroCampTip.xml") {}
    static HeroCampTipFrame* Instance() { return single<HeroCampTipFrame>(); }

    // `camp`: the guardian's race. If there is a caller, an arrow leads back to it.
    void Show(uint16_t camp, CampPanel panel, BaseFrame* caller);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;
    void findSteps(const T_HeroCamp& camp);  // sets `m_steps` and `m_step`
    void _reflash();                         // shows `m_step`

    uint16_t m_camp = 1;
    CampPanel m_panel = CampStrength;
    std::vector<uint16_t> m_steps;  // the guardian's levels at which this panel rises
    int m_step = 1;                 // which of `m_steps` is shown, counted from 1; 0: none
    CampPanels m_panels;
};
