#include "Classes/UI/HeroFate/FateUpgradePanel.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Net/HeroFateRecords.h"
#include "Classes/Net/NetCenter/HeroFateMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/HeroFate/HeroFateLvFrame.h"
#include "Classes/UI/HeroFate/HeroFateViewFrame.h"
#include "Classes/UI/Heroes/HeroCostCell.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int CostCells = 2;
enum : uint32_t {
    TextRaise = 117727,
    TextCondition = 123088,
    TextCost = 113046,
    TextMapShort = 123000,
    TextNotBegun = 123019,
    TextBegin = 991499
};

Player_HeroFate& fates() { return *Player_HeroFate::Instance(); }
// Returns the name of the canvas for a `HeroBonus`. The layout numbers these canvases from 1.
std::string canvasOf(int value) { return "AttrCanvs" + std::to_string(value + 1); }

}  // namespace

void FateUpgradePanel::attach(BaseFrame* host, const std::string& canvas, int payAction) {
    m_host = host;
    m_payAction = payAction;
    m_canvas = host->get<D_Canvas>(canvas);
    m_attributes = m_canvas->Find<D_Canvas>("AtrCanvs");
    m_bottom = m_canvas->Find<D_Canvas>("BottomCanvs");
    m_choosing = m_canvas->Find<D_Canvas>("HeroListCanvs");
    m_list = m_choosing->Find<D_ListBox>("HeroListBox");
    for (int value = 0; value < Values; ++value) {
        auto* row = m_attributes->Find<D_Canvas>(canvasOf(value));
        m_places[size_t(value)] = {
            .name = row->Find("Label"), .now = row->Find("CurNum"), .next = row->Find("NewNum")};
    }
    m_seal = m_attributes->Find("StarCanvs.CurImg");

    const auto tap = [this](D_Canvas* in, const char* control, std::function<void()> tapped) {
        onTap(in->Find(control), m_host, std::move(tapped));
    };
    tap(m_attributes, "ViewCanvs", [this] { HeroFateLvFrame::Instance()->Show(m_mark, m_host); });
    tap(m_bottom, "FateNeedCanvs.Img", [this] {
        if (family()) HeroFateViewFrame::Instance()->Show(family()->Map, m_mark, m_host);
    });
    tap(m_bottom, "HeroCanvs", [this] { _changeTab(m_tab == ChoiceTab ? AttributesTab : ChoiceTab); });
    tap(m_bottom, "UpGradeCanvs", [this] { upgrade(); });
    tap(m_choosing, "RtnTermCanvs", [this] { _changeTab(AttributesTab); });
    tap(m_choosing, "BuyItemCanvs", [this] {
        if (family()) buy(family()->ItemNeed.id, 1);
    });
}

void FateUpgradePanel::setText() {
    for (int value = 0; value < Values; ++value)
        m_attributes->SetText(canvasOf(value) + ".Label", Player_HeroFate::GetAttTextID(value + 1));
    m_choosing->SetText("RtnTermCanvs.Label", Texts::Ok);
    m_choosing->SetText("BuyItemCanvs.Label", Texts::Swap);
    m_bottom->SetText("ConditionLabel", TextCondition);
    m_bottom->SetText("CostLabel", TextCost);
    m_bottom->SetText("AsleepLabel", TextNotBegun);
}

// --- The family. Its records may be replaced at any time, so they are looked up each time.

const SingleHeroFateInfo* FateUpgradePanel::fate() const { return fates().GetSingleHeroFateInfo(m_mark); }
const T_HeroFateInfo* FateUpgradePanel::family() const { return heroFateTables().GetHeroFateInfo(m_mark); }
const T_HeroFateLvInfo* FateUpgradePanel::level() const {
    const auto* levels = heroFateTables().GetHeroFateLvVec(m_mark);
    return levels && fate() ? levelRow(*levels, fate()->level) : nullptr;
}

bool FateUpgradePanel::show(uint16_t mark, bool keepsChoice) {
    const bool isShown = std::exchange(m_mark, mark) == mark && !m_choices.empty();
    if (!fate() || !family()) {
        m_choices.clear();
        return false;
    }
    if (keepsChoice && isShown) {
        refresh();
    } else {
        _initHeroChooseCanvas();
        _changeTab(AttributesTab);
    }
    return true;
}

void FateUpgradePanel::refresh() {
    if (!m_lock.isTaken() && fate() && family()) _changeTab(m_tab);
}

void FateUpgradePanel::_changeTab(E_HFUpgradeFrameTab tab) {
    m_tab = tab;
    m_attributes->setVisible(tab == AttributesTab);
    m_choosing->setVisible(tab == ChoiceTab);
    if (tab == ChoiceTab) {
        showChoices();
    } else {
        if (m_shown) m_shown();
        _refreshAttrCanvas();
    }
    _refreshBottomCanvas();
}

// --- Choosing the cards, or substitutes for them

int FateUpgradePanel::ratio() const { return family() ? family()->ItemNeed.count : 0; }

int FateUpgradePanel::chosen() const {
    int sum = 0;
    for (const ChooseObj& choice : m_choices) sum += choice.chosen;
    return sum;
}

int FateUpgradePanel::lacking() const { return level() ? std::max(level()->HeroNO - chosen(), 0) : 0; }

int FateUpgradePanel::available(size_t choice) const {
    return choice == Substitutes ? Player_HeroFate::substitutes(m_mark)
                                 : CItemMgr::Instance()->GetItemNumByID(m_choices[choice].item);
}

D_Canvas* FateUpgradePanel::slotOf(size_t choice) const {
    return m_list->Data(int(choice / SlotsInRow))
        ->Find<D_Canvas>("HeroCanvs" + std::to_string(choice % SlotsInRow + 1));
}

void FateUpgradePanel::_initHeroChooseCanvas() {
    m_choices = {{.item = family()->ItemNeed.id}};
    if (const uint16_t card = Player_HeroFate::_getHeroCardIDByHeroMark(m_mark))
        m_choices.push_back({.item = card});
    m_list->Build(int((m_choices.size() + SlotsInRow - 1) / SlotsInRow));
    for (size_t i = 0; i < size_t(m_list->Count()) * SlotsInRow; ++i) {
        D_Canvas* slot = slotOf(i);
        const bool offered = i < m_choices.size() && m_choices[i].item;
        slot->setVisible(offered);
        slot->RemoveAllEvent();
        if (!offered) continue;
        slot->Find<D_ItemCanvas>("CanvasItem")
            ->SetItem(m_choices[i].item, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
        onTap(slot, m_host, [this, i] { choose(i); });
    }
}

void FateUpgradePanel::showChoices() {
    for (size_t i = 0; i < m_choices.size(); ++i) {
        D_Canvas* slot = slotOf(i);
        const ChooseObj& choice = m_choices[i];
        const int itemsForOne = i == Substitutes ? ratio() : 1;
        const int held = CItemMgr::Instance()->GetItemNumByID(choice.item);
        slot->Show("ChoiceImg", choice.chosen);
        auto* number = slot->Find<D_Label>("ItemNum");
        if (choice.chosen)
            number->SetText(std::to_string(choice.chosen * itemsForOne));
        else if (i == Substitutes)
            number->SetText(formatText("%d/%d", lacking() * itemsForOne, held));
        else
            number->SetText(std::to_string(held));
        number->SetColor(choice.chosen || held >= lacking() * itemsForOne ? White : Red);
    }
}

// Chooses as many items of this kind as are lacking. If some are already chosen, removes them instead.
void FateUpgradePanel::choose(size_t choice) {
    ChooseObj& items = m_choices[choice];
    if (items.chosen) {
        items.chosen = 0;
    } else {
        if (!lacking()) return;
        const int most = available(choice);
        if (!most) return say(GetTextInfo(Texts::NoneLeft));
        items.chosen = uint8_t(std::min(lacking(), most));
    }
    showChoices();
    _refreshBottomCanvas();
}

// --- Values of this level and the next

void FateUpgradePanel::_refreshAttrCanvas() {
    const uint8_t now = fate()->level;
    const bool last = level() && !level()->Fate;  // there is no next level
    spreadValues(last);
    m_attributes->SetText("StarCanvs.CurNum", std::to_string(now));
    m_attributes->SetText("StarCanvs.NewNum", std::to_string(now + 1));
    m_attributes->Show("StarCanvs.NewNum", !last);
    m_attributes->Show("StarCanvs.NewImg", !last);
    // At the last level, there is no column for the next one, so the other columns move inwards.
    constexpr float nameShift = 75;  // units of layouts
    const float toMiddle = last ? (m_places[0].next.x() - m_places[0].now.x()) / 2 : 0;
    const float nameToMiddle = last ? onwards(uiScaled(nameShift)) : 0;
    for (const char* seal : {"StarCanvs.CurImg", "StarCanvs.CurNum"})
        m_attributes->Find(seal)->setPositionX(m_seal.x() + toMiddle);
    uint32_t current[Values], next[Values];
    fates().GetHeroFateAttr(current, m_mark, now);
    fates().GetHeroFateAttr(next, m_mark, uint8_t(now + 1));
    for (int value = 0; value < Values; ++value) {
        auto* row = m_attributes->Find<D_Canvas>(canvasOf(value));
        const ValuePlaces& places = m_places[size_t(value)];
        row->setVisible(value != BonusHitDamage);  // the panel doesn't show this value
        row->SetText("CurNum", std::to_string(current[value]));
        row->SetText("NewNum", std::to_string(next[value]));
        row->Find<D_Label>("NewNum")->SetColor(next[value] > current[value] ? Green : White);
        row->Show("NewNum", !last);
        row->Show("Arrow", !last);
        row->Find("Label")->setPositionX(places.name.x() + nameToMiddle);
        row->Find("CurNum")->setPositionX(places.now.x() + toMiddle);
    }
}

// Spreads the values over the space where cards are chosen on the other tab. At the last level there is
// nothing to pay, and they get the whole page.
void FateUpgradePanel::spreadValues(bool wholePage) {
    const float top = m_choosing->getPositionY() + m_choosing->getContentSize().height;
    const float low = (wholePage ? m_bottom : m_choosing)->getPositionY();
    const Size before = m_attributes->getContentSize();
    const float times = (top - low) / before.height;
    for (D_Control* part : m_attributes->controls()) {
        const float half = part->getContentSize().height / 2;
        part->setPositionY((part->getPositionY() + half) * times - half);
    }
    m_attributes->setPositionY(low);
    m_attributes->setContentSize({before.width, top - low});
    m_attributes->Find("Ground")->setContentSize({before.width, top - low});
    m_attributes->Find("Ground")->setPositionY(0);
}

// --- Costs, and the upgrade

void FateUpgradePanel::_refreshBottomCanvas() {
    const uint8_t now = fate()->level;
    for (D_Control* part : m_bottom->controls()) part->setVisible(false);
    if (now >= Player_HeroFate::GetMaxLv(m_mark)) return;
    auto* button = m_bottom->Find<D_Canvas>("UpGradeCanvs");
    button->SetText("Label", now ? TextRaise : TextBegin);
    button->setVisible(true);
    m_bottom->Show("Ground");
    m_bottom->Show("AsleepLabel", !now);
    if (!now) return _enableUpgradeBtn(FateReady);
    const T_HeroFateLvInfo* row = level();
    if (!row) return;
    m_bottom->Show("ConditionLabel");
    m_bottom->Show("FateNeedCanvs", row->Fate);
    showHaveAndNeed(m_bottom->Find<D_Canvas>("FateNeedCanvs"), fates().GetMapTotleHeroFate(family()->Map),
                    row->Fate);
    showCosts(row->costs);
    // No heroes are needed for this level: closes the page where they are chosen.
    if (!row->HeroNO && m_tab == ChoiceTab) return _changeTab(AttributesTab);
    showNeededHeroes(row->HeroNO);
    _enableUpgradeBtn(getUpgradeCostStatus());
}

// Shows resources and items. A tap on an item that is sold lets the player buy it.
void FateUpgradePanel::showCosts(const std::vector<Goods>& costs) {
    m_bottom->Show("CostLabel", !costs.empty());
    for (size_t i = 0; i < CostCells; ++i) {
        auto* cell = m_bottom->Find<D_Canvas>("CostCanvs" + std::to_string(i + 1));
        const Goods* cost = i < costs.size() ? &costs[i] : nullptr;
        showHeroCost(cell, cost, m_host);
        if (!cost || cost->type != CostItem) continue;
        const bool sold = playerItemShops->GetGoodsDBInfo(Best3Shop, uint16_t(cost->id));
        cell->Show("ItemCanvs.ImgPlus", sold);
        if (!sold) continue;
        for (const char* part : {"ItemCanvs.CanvasItem", "ItemCanvs.ImgPlus"}) {
            cell->Find(part)->RemoveAllEvent();
            onTap(cell->Find(part), m_host, [this, wanted = *cost] {
                buy(uint16_t(wanted.id), std::max(int(wanted.amount - heldForCost(wanted)), 1));
            });
        }
    }
}

void FateUpgradePanel::showNeededHeroes(int needed) {
    auto* heroes = m_bottom->Find<D_Canvas>("HeroCanvs");
    heroes->setVisible(needed);
    showHaveAndNeed(heroes, chosen(), needed);
    const T_ItemInfo* card = cards() ? itemTables().GetItemDBInfo(cards()->item) : nullptr;
    if (card)
        heroes->SetPicture("HeadImg", card->IconPath);
    else
        heroes->Find<D_Image>("HeadImg")->ClearImage();
}

FateUpgradePanel::ERROR_FATE_UPGRADE FateUpgradePanel::getUpgradeCostStatus() const {
    const T_HeroFateLvInfo* row = level();
    if (!row || !row->Fate) return FateAtEnd;
    if (fates().GetMapTotleHeroFate(family()->Map) < row->Fate) return FateOfMapShort;
    if (chosen() < row->HeroNO) return FateNeedsMore;
    switch (stateOfCosts(row->costs)) {
        case CostsMet: return FateReady;
        case MoneyShort: return FateMoneyShort;
        case CrystalShort: return FateCrystalShort;
        case CostsShort: return FateNeedsMore;
    }
    return FateNeedsMore;
}

void FateUpgradePanel::_enableUpgradeBtn(ERROR_FATE_UPGRADE status) {
    auto* button = m_bottom->Find<D_Canvas>("UpGradeCanvs");
    // Sparks can replace missing coins or dew.
    const bool payable = status == FateReady || status == FateMoneyShort || status == FateCrystalShort;
    button->SetTouchEnable(!m_lock.isTaken());
    button->SetGray(m_lock.isTaken() || !payable);
}

int32_t FateUpgradePanel::costOf(E_CostType kind) const {
    if (const T_HeroFateLvInfo* row = level())
        for (const Goods& cost : row->costs)
            if (cost.type == kind) return std::max(cost.amount, 0);
    return 0;
}

void FateUpgradePanel::upgrade() {
    if (!fate() || !family()) return;
    constexpr bool withSparks = false;
    if (!fate()->level) return DoReqUpgrade(withSparks);
    const auto offerSparks = [this](E_PayInfoType with, E_CostType kind) {
        PayAlertFrame::Instance()->DoPay(with, costOf(kind), m_payAction, {}, m_host);
    };
    switch (getUpgradeCostStatus()) {
        case FateReady: return DoReqUpgrade(withSparks);
        case FateAtEnd: return;
        case FateOfMapShort: return say(formatText(GetTextInfo(TextMapShort), level()->Fate));
        case FateMoneyShort: return offerSparks(PayMoney, CostMoney);
        case FateCrystalShort: return offerSparks(PayCrystal, CostCrystal);
        case FateNeedsMore: return say(GetTextInfo(Texts::RedIsMissing));
    }
}

void FateUpgradePanel::DoReqUpgrade(bool withSparks) {
    if (!fate() || !family()) return;
    const bool sent = m_lock.ask([&] {
        if (!fate()->level) return RequestHeroFateActivate(fate()->hero);
        const HeroFateHelp help{.substitutes = m_choices[Substitutes].chosen,
                                .cards = cards() ? cards()->chosen : uint8_t(0)};
        return RequestHeroFateUpgrade(fate()->hero, help, withSparks);
    });
    if (sent && m_sent) m_sent();
}

bool FateUpgradePanel::RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer) {
    m_lock.release();
    if (answer.result != answer.Done) return true;
    m_bottom->markAsNew();  // taps for this level must not buy the next
    const T_HeroInfo* hero = heroTables().GetHeroInfo(answer.hero);
    return hero && show(hero->Mark);
}

void FateUpgradePanel::buy(uint16_t item, int count) const {
    ItemBatchBuyPopFrame::Instance()->BuyItem(Best3Shop, item, uint16_t(count));
}
