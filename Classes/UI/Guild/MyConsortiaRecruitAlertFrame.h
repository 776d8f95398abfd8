// Shows a post that looks for members before the guild pays for it.
#pragma once

#include "Classes/UI/Guild/GuildPopFrame.h"

class MyConsortiaRecruitAlertFrame : public GuildPopFrame {
public:
    MyConsortiaRecruitAlertFrame() : GuildPopFrame("MyConsortiaRecruitAlert.xml") {}
    static MyConsortiaRecruitAlertFrame* Instance() { return single<MyConsortiaRecruitAlertFrame>(); }

    // `wealth`: what the guild pays. `unchecked`: new members join without an application.
    void ShowCheck(int32_t wealth, bool unchecked);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void publish();

    int32_t m_wealth = 0;
    bool m_unchecked = false;
};
