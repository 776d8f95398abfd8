#include "Classes/UI/SandTable/ST_EventShopFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Common/RewardName.h"
#include "Classes/UI/SandTable/TableGoods.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextPedlar = 34428, TextOwned = 42026, TextSold = 42076 };

SandTableEvents& events() { return GetPuzzlePlayer()->events(); }

Goods itemOf(const SandTableGoods& goods) {
    return {.type = RewardItem, .id = goods.item, .amount = goods.count};
}

// Whether the game knows the currency: a server may send any number.
bool isKnown(SandTableGoods::Currency currency) {
    switch (currency) {
        case SandTableGoods::RedInk:
        case SandTableGoods::BlueInk:
        case SandTableGoods::Coins:
        case SandTableGoods::Dew:
        case SandTableGoods::Sparks: return true;
    }
    return false;
}

// Subtracts the price of goods, at most what the player has. The server sends the exact amount later.
void deduct(const SandTableGoods& goods) {
    Player* player = GetMainPlayer();
    const int64_t price = priceOf(goods).amount;
    const auto less = [price](int64_t owned) { return std::max<int64_t>(owned - price, 0); };
    switch (goods.priceType) {
        case SandTableGoods::RedInk: return player->SetRedEssence(uint32_t(less(player->GetRedEssence())));
        case SandTableGoods::BlueInk: return player->SetBlueEssence(uint32_t(less(player->GetBlueEssence())));
        case SandTableGoods::Coins: return player->SetMoney(int32_t(less(player->GetMoney())));
        case SandTableGoods::Dew: return player->SetCrystal(int32_t(less(player->GetCrystal())));
        case SandTableGoods::Sparks: return player->SetCredit(int32_t(less(player->GetCredit())));
    }
}

}  // namespace

void ST_EventShopFrame::_initUI() {
    FormBase::_initUI();
    for (auto [purse, resource] :
         {std::pair("Money", Resource::Coins), {"Crystal", Resource::Dew}, {"Cash", Resource::Sparks}}) {
        const std::string icon = formatText("MainCanvas.ButtomCanvas.%sCanvas.Image", purse);
        get(icon)->setTag(resource);
        onClick(icon, &ST_EventShopFrame::_IconClick, Silent);
    }
    m_details.attach(this, "CanvasPop", "ShadeBg");
    onClick("CanvasPop.ComfirmBtn", [this] { confirm(); });
}

void ST_EventShopFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextPedlar));
    setText("CanvasPop.TitleLabel", Texts::Item);
    setText("CanvasPop.CanvasMain.ShowNumLabel", TextOwned);
}

void ST_EventShopFrame::_initData() {
    FormBase::_initData();
    m_details.hide();
    showBalance();
}

void ST_EventShopFrame::showBalance() {
    if (!IsShow()) return;
    const Player* player = GetMainPlayer();
    setText("MainCanvas.ButtomCanvas.MoneyCanvas.Label", amountText(player->GetMoney()));
    setText("MainCanvas.ButtomCanvas.CrystalCanvas.Label", amountText(player->GetCrystal()));
    setText("MainCanvas.ButtomCanvas.CashCanvas.Label", amountText(player->GetCredit()));
    showAllGoods();
}

void ST_EventShopFrame::showAllGoods() {
    constexpr int rows = 3;
    auto* list = get<D_ListBox>("MainCanvas.SubListBox");
    list->Build(rows);
    for (int row = 0; row < rows; ++row)
        if (D_Canvas* item = list->Data(row)) {
            // `ItemCanvas_2` is on the left.
            showGoods(item->Find<D_Canvas>("ItemCanvas_2"), size_t(2 * row));
            showGoods(item->Find<D_Canvas>("ItemCanvas_1"), size_t(2 * row + 1));
        }
}

void ST_EventShopFrame::Refresh() {
    if (IsShow()) _initData();
}

void ST_EventShopFrame::showGoods(D_Canvas* canvas, size_t index) {
    const auto all = events().goods();
    const bool isThere =
        index < all.size() && all[index].isThere() && itemTables().GetItemDBInfo(all[index].item);
    canvas->setVisible(isThere);
    if (!isThere) return;
    const SandTableGoods& goods = all[index];
    showReward(canvas->Find<D_Canvas>("Reward"), itemOf(goods));
    canvas->SetText("NameLabel", rewardName(itemOf(goods)));
    showPrice(canvas->Find<D_Canvas>("Price"), priceOf(goods));
    canvas->Show("Price", !goods.sold);
    canvas->Show("SoldOutLabel", goods.sold);
    canvas->SetText("SoldOutLabel", TextSold);
    canvas->Find("Reward")->SetGray(goods.sold);
    canvas->RemoveAllEvent();
    onTap(canvas, this, [this, index] { showDetails(index); });
}

void ST_EventShopFrame::showDetails(size_t index) {
    const SandTableGoods& goods = events().goods()[index];
    m_chosen = index;
    showReward(get<D_Canvas>("CanvasPop.CanvasMain.Reward"), itemOf(goods));
    setText("CanvasPop.CanvasMain.NameLabel", rewardName(itemOf(goods)));
    constexpr int one = 1;  // the text describes a single item, whatever the amount
    setText("CanvasPop.CanvasMain.TipLabel", GetItemDesc(goods.item, one));
    const T_ItemInfo* item = itemTables().GetItemDBInfo(goods.item);
    setText("CanvasPop.CanvasMain.haveNum",
            formatText("%d / %d", CItemMgr::Instance()->GetItemNumByID(goods.item),
                       item ? int(item->StackNum) : 0));
    show("CanvasPop.ComfirmBtn", !goods.sold);
    showPrice(get<D_Canvas>("CanvasPop.ComfirmBtn.Price"), priceOf(goods));
    m_details.show();
}

// Buys goods for ink at once; for another price, asks first. If the player can't pay, tells him so.
void ST_EventShopFrame::confirm() {
    m_details.hide();
    if (m_chosen >= events().goods().size()) return;
    const SandTableGoods& goods = events().goods()[m_chosen];
    if (!isKnown(goods.priceType)) return;
    // If the bag is full, the player is told so.
    if (CItemMgr::Instance()->CheckItemIsFull(goods.item, goods.count, this)) return;
    const Player& player = *GetMainPlayer();
    const Goods price = priceOf(goods);
    // After paying, `BuyItem` is called.
    const auto ask = [&](E_PayInfoType currency) {
        PayAlertFrame::Instance()->DoPay(currency, price.amount, PaySandTableEvent, {int64_t(m_chosen)},
                                         this);
    };
    const auto sayTooLittle = [&] { say(formatText(GetTextInfo(Texts::NeedMore), rewardName(price))); };
    // Sparks can pay for missing coins and dew. If there are too few sparks, missing coins have a text of
    // their own.
    const auto sparksSuffice = [&](E_PayInfoType currency, int owned) {
        const int missing = price.amount - owned;
        return missing <= 0 || Player::ProduceExchange(missing, currency) <= player.GetCredit();
    };
    switch (goods.priceType) {
        case SandTableGoods::RedInk:
        case SandTableGoods::BlueInk:
            if (!IsPlayerTypeResEnough(&price)) return sayTooLittle();
            return BuyItem(m_chosen);
        case SandTableGoods::Coins:
            if (!sparksSuffice(PayMoney, player.GetMoney())) return say(Texts::NotWithSparks);
            return ask(PayMoney);
        case SandTableGoods::Dew:
            if (!sparksSuffice(PayCrystal, player.GetCrystal())) return sayTooLittle();
            return ask(PayCrystal);
        case SandTableGoods::Sparks:
            if (player.GetCredit() < price.amount) return say(Texts::NeedSparks);
            return ask(PayCredits);
    }
}

void ST_EventShopFrame::BuyItem(size_t index) {
    const auto all = events().goods();
    if (index >= all.size() || all[index].sold) return;
    events().markSold(index);
    RequestRandomShopBuyItem(all[index].id);
    deduct(all[index]);
    Refresh();
}
