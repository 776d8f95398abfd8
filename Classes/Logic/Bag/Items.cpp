// Installs the player's items: their messages, daily changes, purchases and questions.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Player/Expeditions.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextDrinkTalentTea = 34491,
    TextUseTicket = 34849,
    TextUseSmithyPolish = 34933,
    TextUseThing = 42019,
    TextStaminaNearlyFull = 122001,
    TextOpenOneMoreChest = 124060,
    TextUseDoubleStamp = 125518
};

// Returns the question that the player is asked before an item is used. `value`: see `ItemUse::itemOf`.
std::string useItemText(int /*target*/, int value) {
    const uint16_t item = ItemUse::itemOf(value);
    if (item == StrongTea) return GetTextInfo(TextDrinkTalentTea);
    if (item == OldPolish) return GetTextInfo(TextUseSmithyPolish);
    const T_ItemInfo* info = itemTables().GetItemDBInfo(item);
    const int owned = CItemMgr::Instance()->GetItemNumByID(item);
    if (!info) return {};
    const std::string& name = GetTextInfo(uint32_t(info->NameId));
    if (item == ContestTicket)
        return formatText(GetTextInfo(TextUseTicket), name, owned, GetMainPlayer()->racingNum);
    if (item == ChestTicket) return formatText(GetTextInfo(TextOpenOneMoreChest), owned);
    if (item == TrailSnack) {  // `wouldBeWasted` in ItemInfoAlertFrame.cpp has the same condition
        const UnchartedSettings* rules = StaticDB_Uncharted::Instance()->GetMightLim();
        if (rules && unchartedProgress().stamina + info->Data > rules->AfLim)
            return formatText(GetTextInfo(TextStaminaNearlyFull), owned);
    }
    return formatText(GetTextInfo(TextUseThing), name, owned);
}

void installAlerts() {
    Alerts::ok(AlertBuyHeroPlace, [](const AlertArgs& a) {
        FunctionHelp::useAtOnce(HeroPlaceItem, a.caller);
        return true;
    });
    Alerts::ok(AlertSellItem, [](const AlertArgs& a) {  // item, count
        if (a.size() == 2) RequestSellItem(uint16_t(a[0]), uint16_t(a[1]));
    });
    Alerts::text(AlertItemUse, useItemText);
    Alerts::ok(AlertTeaForGoodTalent, [](const AlertArgs& a) {  // item
        if (a.size() == 1) FunctionHelp::WantToDo(HelpUseItem, int(a[0]), a.caller);
    });
    Alerts::ok(AlertItemUse, [](const AlertArgs& a) { return playerItemUse->ConfirmUseFromAlert(a.values); });
    Alerts::text(AlertUseDoubleStamp, [](uint16_t stamp) {
        return formatText(GetTextInfo(TextUseDoubleStamp), CItemMgr::Instance()->GetItemNumByID(stamp));
    });
}

void installPayments() {
    PaidActions::on(PayHeroPlace, [](const PaidArgs&) {
        if (HeroPlaces::canBuy()) RequestAddHeroGrid();
    });
    PaidActions::on(PayDraw, [](E_ItemDraw draws) { RequestItemLottery(draws); });
    PaidActions::on(PayRefreshShop,
                    [](int /*done*/, int /*most*/, int shop) { playerItemShops->ReqRefreshShopItem(shop); });
    PaidActions::on(PayBagCells, [](const PaidArgs&) { RequestAddItemGrid(); });
}

void fill(const MSG_RESP_ROLEINFO& role) {
    CItemMgr::Instance()->fill(role);
    playerItemUse->fill(role);
    playerItemShops->fill(role);
}

void newDay() {
    playerItemUse->SetItemUseLimit(NewTaskSlip, 0);
    playerItemShops->newDay();
}

void RespUpateOneItem(const MSG_RESP_UPDATEONEITEM& message) {
    CItemMgr::Instance()->UpdateOneItem(message.item);
}

void installMessages() {
    CItemMgr& items = *CItemMgr::Instance();
    Messages::on(items, &CItemMgr::InitAllItem);
    Messages::on(items, &CItemMgr::InitRunes);
    Messages::on<MSG_RESP_UPDATEONEITEM>(RespUpateOneItem);
    Messages::on(items, &CItemMgr::RespAddItemGrid);
    Messages::on(*playerItemUse, &ItemUse::RespUseItemInfo);
    Messages::on(2506, *playerItemGifts, &ItemGifts::RespGetGiftItem);
    Messages::on(2522, *playerItemGifts, &ItemGifts::RespGetGiftItemEx);
    Messages::on(*playerItemShops, &ItemShops::RespShopItemInfo);
    Messages::on(*playerItemShops, &ItemShops::RespBuyShopItemEx);
    Messages::on(*playerItemShops, &ItemShops::RespItemLottery);
    Messages::on(*playerItemShops, &ItemShops::RespItemLotteryTime);
    Messages::on(*playerItemShops, &ItemShops::RespSpecialItemLottery);
    Messages::on(*playerItemShops, &ItemShops::RespSpecialItemInfo);
}

}  // namespace

// Player_Res.h declares it. It is defined here, since it also counts items.
bool IsPlayerTypeResEnough(const TypeResInfo* cost) {
    if (!cost) return false;
    if (cost->type == RewardItem)
        return CItemMgr::Instance()->GetItemNumByID(uint16_t(cost->id)) >= cost->amount;
    return kindOfResource(cost->type) && IsPlayerResEnough(kindOfResource(cost->type), cost->amount);
}

void InstallItems() {
    PlayerHub::on(PlayerHub::Clear::ItemBag, [] { CItemMgr::Instance()->Clear(); });
    PlayerHub::on(PlayerHub::Snapshot::ItemBag, fill);
    PlayerHub::on(PlayerHub::Tick::ItemBag, [](float seconds) { playerItemShops->update(seconds); });
    PlayerHub::on(PlayerHub::Daily::ItemBag, newDay);
    PlayerNews::meritChanged.listen([] { playerItemShops->settled(PropsShop); });
    PlayerNews::scoreChanged.listen([] { playerItemShops->settled(Best3Shop); });
    ItemUse::onUsed(ChampionshipTicket, [] { Screens::show("HeroChampionshipFrame"); });
    installAlerts();
    installPayments();
    installMessages();
}
