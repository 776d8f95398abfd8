// A player whom a notice has brought back is greeted with something.
#pragma once

#include "Classes/Net/Message.h"
#include "Classes/UI/Base/FormBase.h"

void InstallWelcomeBack();

struct MSG_RESP_PUSHUSER_REWARD {  // 6005
    struct Item {
        uint16_t count, id;
        uint8_t type, spare;
    };
    MsgHead head;
    uint8_t itemCount, spare5[3];
    int32_t value;
    uint8_t spare12[4];
    char title[128], text[128], spare272[128];
    Item items[6];
    uint8_t spare436[12];
};
static_assert(sizeof(MSG_RESP_PUSHUSER_REWARD) == 448);

class PlayerBackAlertFrame : public FormBase {
public:
    PlayerBackAlertFrame() : FormBase("PlayerBackAlert.xml") {}
    static PlayerBackAlertFrame* Instance() { return single<PlayerBackAlertFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
};
