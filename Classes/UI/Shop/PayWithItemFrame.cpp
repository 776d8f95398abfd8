#include "Classes/UI/Shop/PayWithItemFrame.h"

#include "Classes/Platform/base/NotBuilt.h"

PayWithItemFrame* PayWithItemFrame::Instance() {
    static PayWithItemFrame frame;
    return &frame;
}

void PayWithItemFrame::DoPay(E_PayWithItemType, const std::vector<int64_t>&, BaseFrame*) {
    NOT_BUILT("PayWithItemFrame::DoPay");
}
