// A gift for a player whom a notification has brought back to the game.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class PlayerBackAlertFrame : public FormBase {
public:
    PlayerBackAlertFrame() : FormBase("PlayerBackAlert.xml") {}
    static PlayerBackAlertFrame* Instance() { return single<PlayerBackAlertFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
};
