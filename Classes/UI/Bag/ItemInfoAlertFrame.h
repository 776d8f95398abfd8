// What the use or the sale of an item has brought, and one more of it.
#pragma once

#include "Classes/UI/Base/FormBase.h"

struct MSG_RESP_USEITEMINFO;

class ItemInfoAlertFrame : public FormBase {
public:
    ItemInfoAlertFrame() : FormBase("ItemInfoAlert.xml") {}
    static ItemInfoAlertFrame* Instance() { return single<ItemInfoAlertFrame>(); }
    void RespUseItemInfo(const MSG_RESP_USEITEMINFO& result);

protected:
    void _initUI() override;
    void _setText() override;
    void _doClose() override;

private:
    void offerMore(bool more, int left);
    void _okClick(D_Control*) { Close(true); }
    void _moreClick();

    uint16_t m_item = 0;
    engine::Weak<BaseFrame> m_from;  // where it was used
};
