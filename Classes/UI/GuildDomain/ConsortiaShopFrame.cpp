/*
 * Sells goods for the player's pledges and points, with a grid of goods, the details of the one in
 * `m_good`, and a pop-up for the amount. showGoods() draws the grid and ends in
 * _confirmSelectItem(), which marks the chosen cell and fills the details; a tap on a cell and
 * RespGuildShopBuy() go through it too. The details, the pop-up and the request share `m_good`, so
 * it must be set before any of them is used. Buying runs from _doSellUp() through the pop-up to
 * confirm(), which sends the request.
 */
#include "Classes/UI/GuildDomain/ConsortiaShopFrame.h"

#include <algorithm>
#include <map>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildShop.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextBuyToday = 34815,
    TextNoLongerEnough = 115119,
    TextTitle = 115123,
    TextTooPoor = 115124,
    TextShopTooLow = 115129,
    TextWhereFlagsAre = 992518
};
constexpr int MostOfOne = 49'999;  // how many of an item the shop lets a player have
constexpr int Columns = 4;

const std::map<int32_t, T_Consortia_Good_Info>& goods() { return itemShopFile().guildShop; }
int32_t pledges() { return GetMainPlayer()->GetConsortiaWealth(); }
int32_t points() { return GetMainPlayer()->GetGuildIntegral(); }
int boughtToday(uint16_t good) { return playerGuildPurchases->GetGuildShopItemBuyNum(good); }
// What is drawn for a good: for a hero's keepsake, the hero.
Goods pictured(const T_Consortia_Good_Info& good) {
    if (const T_HeroInfo* hero = GetItemMatchHeroDBInfo(good.item.id))
        return {.type = RewardHeroSoul, .id = hero->Id, .amount = good.item.count};
    return {.type = RewardItem, .id = good.item.id, .amount = good.item.count};
}
// Whether the guild's shop has the level that the good needs. `neededLevel` returns a text with that level.
bool isSold(const T_Consortia_Good_Info& good) { return GetConsortiaPlayer()->sells(good.building); }
std::string neededLevel(const T_Consortia_Good_Info& good) {
    return formatText(GetTextInfo(TextShopTooLow), good.building);
}
// Tells which level of the shop the good needs, or that the player has too few points; empty: neither is
// missing. Pledges aren't checked.
std::string missing(const T_Consortia_Good_Info& good) {
    if (!isSold(good)) return neededLevel(good);
    return points() < good.points ? GetTextInfo(TextWhereFlagsAre) : "";
}
// Whether the player can pay for one.
bool isAffordable(const T_Consortia_Good_Info& good) {
    return pledges() >= good.pledges && points() >= good.points;
}
// Cells count from 0 through all rows, but their names start at 1 in each row: index 5 is row 1,
// `CanvasItem_2`.
D_Canvas* cellOf(D_ListBox* list, int index) {
    return list->Data(index / Columns)->Find<D_Canvas>(formatText("CanvasItem_%d", index % Columns + 1));
}
// How many items of the good's kind the player has in his bag.
int held(const T_Consortia_Good_Info& good) { return CItemMgr::Instance()->GetItemNumByID(good.item.id); }

}  // namespace

void ConsortiaShopFrame::_initUI() {
    FormBase::_initUI();
    // These open a text that explains where pledges and points come from.
    for (const char* control : {"HelpImg", "TopCanvs.WealthCanvas", "TopCanvs.TaxItemCanvas"})
        onClick(control, [this] { NormalHelpFrame::Instance()->Show(this, HelpGuildShop); });
    onClick("InfoCanvas.SellCanvas", [this] { _doSellUp(); });
    onClick("InfoCanvas.ViewCanvs", [this] {
        if (const auto* good = GetConsortiaGoodInfo(m_good))
            ItemInfoPopFrame::Instance()->Show(ItemInfoGift, good->item.id, good->item.count);
    });
    m_amountPop.attach(this, "CanvasPop", "ShadeBg");
    m_amount.init(this, get<D_Canvas>("CanvasPop.CanvasCount"), [this] { _updateItemSold(); });
    onClick("CanvasPop.ComfirmBtn", [this] { confirm(); });
    NC::AddListener(NC::GuildPoints, [this] {
        if (IsShow()) showBalance();
    });
}

void ConsortiaShopFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("InfoCanvas.LimitBuyTitle", TextBuyToday);
    setText("InfoCanvas.SellCanvas.Label", Texts::Buy);
    setText("CanvasPop.TitleLabel", Texts::Buy);
    setText("CanvasPop.SumLabel", Texts::YouHave);
    setText("CanvasPop.ComfirmBtn.Label", Texts::Buy);
}

void ConsortiaShopFrame::_initData() {
    FormBase::_initData();
    m_amountPop.hide();
    // 0 is no valid choice, so showGoods() falls back to the first good, and the window doesn't
    // open on the one chosen last time.
    m_good = 0;
    get<D_ListBox>("ListBoxItem")->RemoveAll();
    showBalance();
    showGoods();
}

// The grid isn't drawn again, since its cells depend on the shop's level and not on purchases. The
// details do change: today's count, the colours of the prices and the button.
void ConsortiaShopFrame::RespGuildShopBuy() {
    if (!IsShow()) return;
    showBalance();
    _confirmSelectItem();
}

void ConsortiaShopFrame::showBalance() {
    setText("TopCanvs.WealthCanvas.LabelNum", amountText(pledges()));
    setText("TopCanvs.TaxItemCanvas.LabelNum", amountText(points()));
}

// Fills the list, which has `Columns` cells in each row.
void ConsortiaShopFrame::showGoods() {
    if (!GetConsortiaGoodInfo(m_good)) m_good = goods().empty() ? 0 : uint16_t(goods().begin()->first);
    auto* list = get<D_ListBox>("ListBoxItem");
    // Rounds up to whole rows: 9 goods give (9 + 3) / 4 = 3 rows, whose last 3 cells are then
    // hidden. Without goods it gives 0 rows.
    buildInPlace(list, int(goods().size() + Columns - 1) / Columns);
    auto good = goods().begin();
    for (int i = 0; i < list->Count() * Columns; ++i) {
        auto* cell = cellOf(list, i);
        // Comes before the check for the end, so a cell that is now hidden loses its old handler
        // as well, and a cell that is used again doesn't collect several.
        cell->RemoveAllEvent();
        cell->setVisible(good != goods().end());
        if (good == goods().end()) continue;
        const T_Consortia_Good_Info& info = good->second;
        showReward(cell, pictured(info));
        cell->setTag(good->first);
        const bool shut = !isSold(info);
        // Grey cells can still be chosen; the details then say through missing() which level the
        // good needs.
        cell->SetGray(shut);
        cell->Show("Shut", shut);
        cell->SetText("Shut.Label", formatText(GetTextInfo(Texts::ShortLevel), info.building));
        onTap(cell, this, [this, id = uint16_t(good->first)] {
            m_good = id;
            _confirmSelectItem();
        });
        ++good;
    }
    _confirmSelectItem();
}

void ConsortiaShopFrame::_confirmSelectItem() {
    const T_Consortia_Good_Info* good = GetConsortiaGoodInfo(m_good);
    const T_ItemInfo* item = good ? itemTables().GetItemDBInfo(good->item.id) : nullptr;
    // Without a good or its item the details are hidden, but the loop below still runs, so the
    // marks keep in step with `m_good`.
    show("InfoCanvas", item);
    auto* list = get<D_ListBox>("ListBoxItem");
    for (int i = 0; i < list->Count() * Columns; ++i) {
        auto* cell = cellOf(list, i);
        // Hidden cells may still carry the tag of a good from an earlier build, hence the test for
        // visibility.
        cell->Show("ChoiceImg", cell->isVisible() && cell->getTag() == m_good);
    }
    if (!item) return;
    describe(*good, *item);
    showPrices(*good);
}

// `good` has to be the entry of `m_good`, because today's purchases are looked up by `m_good` and
// not by the argument. showPrices() relies on the same.
void ConsortiaShopFrame::describe(const T_Consortia_Good_Info& good, const T_ItemInfo& item) {
    const std::string info = "InfoCanvas.";
    showReward(get<D_Canvas>(info + "CanvasItem"), pictured(good), this);
    setText(info + "NameLabel", uint32_t(item.NameId));
    // Inscriptions show their values in place of a description.
    const T_EquipmentLvlInfo* gear =
        item.GroupType == InscriptionGroup ? gearTables().GetConsumeItemInfo(good.item.id) : nullptr;
    show(info + "PosyCanvas", gear);
    show(info + "MinuteLabel", !gear);
    if (gear) {
        setText(info + "PosyCanvas.LabelAttack", formatText("+%d", gear->Attack));
        setText(info + "PosyCanvas.LabelHeart", formatText("+%d", gear->Hp));
    } else {
        setText(info + "MinuteLabel", GetItemDesc(good.item.id, good.item.count));
    }
    const T_Gift* gift = giftIn(item);
    show(info + "ViewCanvs", gear || (gift && gift->Openbag));
    setText(info + "LimitLabel", formatText(GetTextInfo(Texts::YouCanCarry), MostOfOne));
    setText(info + "LimitLabel2", item.TextId2 ? GetTextInfo(uint32_t(item.TextId2)) : "");
    setText(info + "MissingLabel", missing(good));
    setText(info + "LimitBuyLabel", formatText("%d/%d", boughtToday(m_good), good.limit));
}

// Shows both prices, and makes the button grey if the player can't buy the good.
void ConsortiaShopFrame::showPrices(const T_Consortia_Good_Info& good) {
    const std::string info = "InfoCanvas.";
    const auto price = [&](const char* label, int32_t amount, int32_t has) {
        setText(info + label, std::to_string(amount));
        get<D_Label>(info + label)->SetColor(has < amount ? Red : White);
    };
    price("SellLabel", good.pledges, pledges());
    price("SellLabel1", good.points, points());
    // Counts today's purchases besides what is in the bag, so the button can be grey although more would fit.
    const bool fits = held(good) + int64_t(boughtToday(m_good)) * good.item.count < MostOfOne;
    const bool canBuy = isAffordable(good) && fits && boughtToday(m_good) < good.limit && isSold(good);
    // The colour is a hint; _doSellUp() makes its own checks on a tap.
    get<D_Canvas>(info + "SellCanvas")->Find("Bkg")->SetGray(!canBuy);
}

// --- Choosing the amount

void ConsortiaShopFrame::_doSellUp() {
    const T_Consortia_Good_Info* good = GetConsortiaGoodInfo(m_good);
    if (!good) return;
    // The checks run from the shop's level over the price to today's limit and the room in the
    // bag, and the first that fails is the one the player is told. The bag is tested for a single
    // purchase here; confirm() tests the chosen count.
    if (!isSold(*good)) return say(neededLevel(*good));
    if (!isAffordable(*good)) return say(TextTooPoor);
    if (boughtToday(m_good) >= good->limit) return say(Texts::NoMoreOfThis);
    CItemMgr* bag = CItemMgr::Instance();
    if (const ADDITEM_ERROR error = bag->CheckAddItemToBagValid(good->item.id, good->item.count))
        return bag->ShowAddItemErrorTip(error, this);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(good->item.id);
    if (!item) return;
    showReward(get<D_Canvas>("CanvasPop.CanvasItem"), pictured(*good));
    setText("CanvasPop.NameLabel", uint32_t(item->NameId));
    m_amountPop.show();
    // Passes at least 1, even when most() gives 0. confirm() asks most() again, and if that is
    // still 0, no request goes out.
    m_amount.start(std::max(most(), 1));
}

// Returns how many of the good the player can buy. A price of 0 doesn't limit this number.
int ConsortiaShopFrame::most() const {
    const T_Consortia_Good_Info* good = GetConsortiaGoodInfo(m_good);
    if (!good) return 0;
    // The smallest bound wins, counted in purchases and not in items. With a limit of 10 and 4
    // bought today, 6 remain; 900 pledges at 200 each allow 4, and 50 points at 10 each allow 5.
    // With 5 items per purchase and 49,980 held, (49,999 - 49,980) / 5 = 3, so the result is 3.
    int64_t count = good->limit - boughtToday(m_good);
    if (good->pledges > 0) count = std::min<int64_t>(count, pledges() / good->pledges);
    if (good->points > 0) count = std::min<int64_t>(count, points() / good->points);
    // Keeps the next line from dividing by 0 if a good has a count of 0.
    const int64_t pack = std::max<int64_t>(good->item.count, 1);
    // A bound is negative if the player holds more than `MostOfOne` or has passed today's limit;
    // the outer max turns that into 0.
    return int(std::max<int64_t>(std::min(count, (MostOfOne - held(*good)) / pack), 0));
}

void ConsortiaShopFrame::_updateItemSold() {
    const T_Consortia_Good_Info* good = GetConsortiaGoodInfo(m_good);
    if (!good) return;
    const int64_t count = m_amount.count();
    setText("CanvasPop.WealthCanvas.LabelNum", std::to_string(count * good->pledges));
    setText("CanvasPop.TaxItemCanvas.LabelNum", std::to_string(count * good->points));
    setText("CanvasPop.NumLabel_2", formatText("%d/%d", held(*good), MostOfOne));
}

void ConsortiaShopFrame::confirm() {
    const T_Consortia_Good_Info* good = GetConsortiaGoodInfo(m_good);
    // The balances may have changed while the pop-up was open, so the count is limited again. If
    // `good` is null, most() returns 0, and the test after hiding the pop-up leaves.
    const int count = std::min(m_amount.count(), most());
    m_amountPop.hide();
    if (!good || !isAffordable(*good)) return say(TextNoLongerEnough);
    // The bag is checked for items, but the request counts purchases: 3 purchases of a good with 5
    // items are checked as 15 and sent as 3.
    if (count > 0 && !CItemMgr::Instance()->CheckItemIsFull(good->item.id, count * good->item.count, this))
        RequestGuildShopBuy(Guild::record().guildId, m_good, uint16_t(count));
}
