// Publishes an invitation to the guild on the chat's board.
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
