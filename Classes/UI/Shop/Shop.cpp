// Installs the shop and the windows in which the player pays.
#include <functional>
#include <utility>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Shop/BuySkinFrame.h"
#include "Classes/UI/Shop/ItemShopFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Shop/PayWithItemFrame.h"
#include "Classes/UI/Shop/SceneSkinAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"

namespace {

// Takes `StorePackage` off its shelf until the store's products are read again.
void removeStorePackage() {
    StaticDB::Instance()->RemoveCashShopInfo(StorePackage);
    ShopFrame::Instance()->RefreshCashShop();
}

// Whether the player is asked to pay for winning a lost battle. The battle's report is behind the question,
// and the back key must not skip it.
bool isAskedByReport() {
    return PayAlertFrame::Instance()->isOpenFor({PaySandTableSnatch, PayUnchartedForce});
}

std::function<void()> offered;  // called when the price of `askSparks` was paid

}  // namespace

void PaidActions::askSparks(int price, std::function<void()> paid, FormBase* caller) {
    if (PayAlertFrame::Instance()->IsShow()) return;
    offered = std::move(paid);
    ask(PayCredits, price, PayOffer, {}, caller);
}

void InstallShop() {
    StageHub::get().backKeyBlocks.push_back(isAskedByReport);
    PaidActions::on(PayOffer, [](const PaidArgs&) {
        if (const auto paid = std::exchange(offered, nullptr)) paid();
    });
    TownNews::housesCounted.listen([] { ShopFrame::Instance()->RefreshBuildNum(); });
    InfoFeeds::productsKnown.listen([] { ShopFrame::Instance()->RefreshCashShop(); });
    GameLogic::languageChanged.listen([] { ShopFrame::Instance()->RefreshAll(); });
    Messages::on(607, [] { removeStorePackage(); });  // the player has bought `StorePackage`
    PlayerHub::on(PlayerHub::Clear::CashShop, removeStorePackage);
    ItemNews::offersChanged.listen([] { ItemShopFrame::Instance()->RespShopItem(); });
    ItemNews::boughtTodayChanged.listen([] { ShopFrame::Instance()->RefreshCashShop(); });
    Screens::add("PayAlertFrame", [] { return PayAlertFrame::Instance(); });
    Screens::add("ShopFrame", [] { return ShopFrame::Instance(); });
    Screens::add("ItemShopFrame", [] { return ItemShopFrame::Instance(); });
    Screens::add("PayItemAlertFrame", [] { return PayItemAlertFrame::Instance(); });
    Screens::add("PayWithItemFrame", [] { return PayWithItemFrame::Instance(); });
    Screens::add("SceneSkinAlertFrame", [] { return SceneSkinAlertFrame::Instance(); });
    Screens::add("BuySkinFrame", [] { return BuySkinFrame::Instance(); });
    PlayerHub::onValue([](int type) { ShopFrame::Instance()->UpdatePlayerInfoData(type); });
    PlayerHub::onRefreshUI([](float) { ShopFrame::Instance()->Update(); });
    offersChanged.listen(
        [](bool) { ShopFrame::Instance()->RefreshOnPlacementContentStatus(); });  // offers to watch videos
}
