// Shows what the use or sale of an item has brought. After a use, the player can use another one here.
#pragma once

#include "Classes/UI/Base/FormBase.h"

struct MSG_RESP_USEITEMINFO;

class ItemInfoAlertFrame : public FormBase {
public:
    ItemInfoAlertFrame() : FormBase("ItemInfoAlert.xml") {}
    static ItemInfoAlertFrame* Instance() { return single<ItemInfoAlertFrame>(); }
    void RespUseItemInfo(const MSG_RESP_USEITEMINFO& result);  // opens the window, or refreshes it

protected:
    void _initUI() override;
    void _setText() override;
    void _doClose() override;

private:
    // Shows a button that uses another piece, instead of the OK button. `left`: how many can still be used.
    void offerMore(int left);
    void _okClick(D_Control*) { Close(true); }
    void _moreClick();

    uint16_t m_item = 0;             // the item that was used or sold
    engine::Weak<BaseFrame> m_from;  // the screen that was open before
};
