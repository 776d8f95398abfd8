#include "Classes/UI/Shop/ShopFrame.h"

#include "Classes/Platform/base/NotBuilt.h"

ShopFrame* ShopFrame::Instance() {
    static ShopFrame frame;
    return &frame;
}

void ShopFrame::Show(int, BaseFrame*) { NOT_BUILT("ShopFrame::Show"); }
