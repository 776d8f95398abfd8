// What a player can do with his account on VK: sign in with it, read the game's page there, and invite
// friends.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class VKAlertFrame : public FormBase {
public:
    VKAlertFrame() : FormBase("VKAlert.xml") {}
    static VKAlertFrame* Instance() { return single<VKAlertFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void showLogin();
};
