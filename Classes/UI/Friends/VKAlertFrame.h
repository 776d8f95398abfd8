// For the player's account on VK: he signs in with it, opens the game's page there, and invites friends.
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
    void showLogin();  // shows whether the player is signed in; only then can he invite friends
};
