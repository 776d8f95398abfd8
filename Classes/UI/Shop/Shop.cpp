#include "Classes/UI/Shop/Shop.h"

#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"

void InstallShop() {
    Screens::add("PayAlertFrame", [] { return PayAlertFrame::Instance(); });
    Screens::add("ShopFrame", [] { return ShopFrame::Instance(); });
    PlayerHub::onValue([](int type) { ShopFrame::Instance()->UpdatePlayerInfoData(type); });
}
