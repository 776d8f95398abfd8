#include "Classes/UI/Shop/Shop.h"

#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"

void InstallShop() {
    Screens::add("PayAlertFrame", [] { return PayAlertFrame::Instance(); });
    Screens::add("ShopFrame", [] { return ShopFrame::Instance(); });
}
