// Shows the rewards of today's check-in: for the guild, and for the member.
#pragma once

#include "Classes/UI/Guild/GuildPopFrame.h"

class MyConsortiaCheckInAlertFrame : public GuildPopFrame {
public:
    MyConsortiaCheckInAlertFrame() : GuildPopFrame("MyConsortiaCheckInAlert.xml") {}
    static MyConsortiaCheckInAlertFrame* Instance() { return single<MyConsortiaCheckInAlertFrame>(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
};
