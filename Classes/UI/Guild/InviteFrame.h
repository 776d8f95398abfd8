// A line in the world's chat that calls people into the guild.
#pragma once

#include "Classes/UI/Guild/GuildPopFrame.h"

class InviteFrame : public GuildPopFrame {
public:
    InviteFrame() : GuildPopFrame("InviteFrame.xml") {}
    static InviteFrame* Instance() { return single<InviteFrame>(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
};
