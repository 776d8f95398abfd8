#include "Classes/UI/Shop/PayAlertFrame.h"

#include "Classes/Platform/base/NotBuilt.h"

PayAlertFrame* PayAlertFrame::Instance() {
    static PayAlertFrame frame;
    return &frame;
}

void PayAlertFrame::DoPay(E_PayInfoType, int, int, const std::vector<int>&, BaseFrame*, bool) {
    NOT_BUILT("PayAlertFrame::DoPay");
}
