// Explains a part of the welfare house, and its rewards.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"

class ConsortiaWelfareHelpFrame : public FormBase {
public:
    ConsortiaWelfareHelpFrame() : FormBase("ConsortiaWelfareHelp.xml") {}
    static ConsortiaWelfareHelpFrame* Instance() { return single<ConsortiaWelfareHelpFrame>(); }

    // The button "back" leads to `caller`. `tab`: an `E_ConsortiaWelfareHouseFrameTab`, whose page is
    // explained.
    void Show(FormBase* caller, int tab);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;

    int m_tab = 1;  // the tab whose page is explained; see `Show`
    PagedText m_rules, m_rewards;
};
