#include "Classes/UI/Shop/ShopFrame.h"

#include "Classes/Platform/base/NotBuilt.h"

ShopFrame* ShopFrame::Instance() {
    static ShopFrame frame;
    return &frame;
}

void ShopFrame::Show(int, BaseFrame*) { NOT_BUILT("ShopFrame::Show"); }
void ShopFrame::LoadConfig() { NOT_BUILT("ShopFrame::LoadConfig"); }
void ShopFrame::RefreshCashShop() { NOT_BUILT("ShopFrame::RefreshCashShop"); }
void ShopFrame::RefreshBuildNum(bool) { NOT_BUILT("ShopFrame::RefreshBuildNum"); }
void ShopFrame::RespBuyShopItemEx(uint16_t) { NOT_BUILT("ShopFrame::RespBuyShopItemEx"); }
void ShopFrame::RefreshAll() { NOT_BUILT("ShopFrame::RefreshAll"); }
