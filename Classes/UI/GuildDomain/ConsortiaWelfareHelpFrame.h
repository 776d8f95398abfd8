// Explains a part of the welfare house, and its rewards.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"

class ConsortiaWelfareHelpFrame : public FormBase {
public:
    ConsortiaWelfareHelpFrame() : FormBase("ConsortiaWelfareHelp.xml") {}
    static ConsortiaWelfareHelpFrame* Instance() { return single<ConsortiaWelfareHelpFrame>(); }

    // The button "back" leads to `caller`. The tab is an E_ConsortiaWelfareHouseFrameTab.
    void Show(FormBase* caller, int tab);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;

    int m_tab = 1;
    PagedText m_rules, m_rewards;
};
