#include "Classes/UI/Runes/RunesFrame.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemSale.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Levels = 8;
constexpr char Cell[] = "ListRow.CanvasItem_%d";
enum : uint32_t { TextWorkshop = 34666, TextTitle = 42388, TextPrice = 991701, TextNone = 991703 };

std::vector<const T_EquipmentLvlInfo*> held() {
    std::vector<ItemInfo> runes;
    CItemMgr::Instance()->GetRunes(runes);
    std::vector<const T_EquipmentLvlInfo*> rows;
    for (const ItemInfo& rune : runes) {
        const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(rune.id);
        if (row && rune.count && itemTables().GetItemDBInfo(rune.id)) rows.push_back(row);
    }
    return rows;
}

}  // namespace

void RunesFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "CanvasMain.ListBoxItem");
    find(m_details, "CanvasMain.InfoCanvas");
    m_levels.attach(this, "STypeCanvas", "TypeShade");
    onClick("CanvasMain.CanvasTab", [this] {
        m_levels.show();
        const auto runes = held();
        for (int level = 1; level <= Levels; ++level)
            get<D_Image>(formatText("STypeCanvas.Item_%d.Img", level))
                ->SetGray(std::ranges::none_of(runes, [=](const auto* row) { return row->Lvl == level; }));
    });
    onClick("STypeCanvas.TitleItem", [this] { _setItemLvl(0); });
    for (int level = 1; level <= Levels; ++level) {
        const std::string item = formatText("STypeCanvas.Item_%d", level);
        setPicture(item + ".Img", formatText("ui/res/runes/%d.png", level));
        onClick(item, [this, level] { _setItemLvl(level); });
    }
    onClick("CanvasMain.InfoCanvas.ViewCanvs", [this] {
        SetPopFrame(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, m_selected);
    });
    onClick("CanvasMain.InfoCanvas.GoCanvas", [this] {
        ComposeHeroPosyFrame::Instance()->Show(this);
        ComposeHeroPosyFrame::Instance()->ChangeTab(ComposeTabRunes);
    });
    onClick("CanvasMain.InfoCanvas.SellCanvas", [this] { m_amount.sell(m_selected); });
    onClick("CanvasMain.InfoCanvas.MoneyImage", &RunesFrame::_IconClick, Silent);
    m_amount.init(this, m_list);
}

void RunesFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    const std::pair<const char*, uint32_t> texts[] = {{"NullCanvs.Label", TextNone},
                                                      {"STypeCanvas.TitleItem.Label", Texts::All},
                                                      {"CanvasMain.CanvasTab.Label", Texts::All},
                                                      {"CanvasMain.InfoCanvas.SellCanvas.Label", Texts::Sell},
                                                      {"CanvasMain.InfoCanvas.GoCanvas.Label", TextWorkshop},
                                                      {"CanvasMain.InfoCanvas.ShowSellLabel", TextPrice}};
    for (auto [label, text] : texts) setText(label, text);
}

void RunesFrame::_initData() {
    FormBase::_initData();
    m_amount.hide();
    m_levels.hide();
    m_level = m_selected = 0;
    _initListBox();
    showNew();
}

void RunesFrame::goShow() { FormBase::Show(); }

void RunesFrame::newShow() {
    if (!IsShow()) return;
    _initListBox();
    showNew();
    forgetNew();
}

void RunesFrame::Refresh() {
    if (IsShow()) _initListBox();
}

void RunesFrame::_doClose() {
    forgetNew();
    FormBase::_doClose();
}

// --- The list

void RunesFrame::_setItemLvl(int level) {
    m_levels.hide();
    const auto runes = held();
    if (level && std::ranges::none_of(runes, [=](const auto* row) { return row->Lvl == level; }))
        return say(Texts::NoneInBag);
    m_level = level;
    m_selected = 0;
    _initListBox();
}

void RunesFrame::_initListBox() {
    const auto runes = held();
    // If the player has no more runes of the chosen level, all are listed.
    if (m_level && std::ranges::none_of(runes, [=, this](const auto* row) { return row->Lvl == m_level; }))
        m_level = 0;
    m_runes.clear();
    for (const T_EquipmentLvlInfo* row : runes)
        if (!m_level || row->Lvl == m_level) m_runes.push_back(row->Id);
    show("NullCanvs", runes.empty());
    show("CanvasMain", !runes.empty());
    if (runes.empty()) return;
    if (!std::ranges::count(m_runes, m_selected)) m_selected = m_runes.front();
    const int inRow = int(m_list->CellsInRow(Cell));
    buildInPlace(m_list, (int(m_runes.size()) + inRow - 1) / inRow);
    for (int i = 0; i < m_list->Count() * inRow; ++i) {
        auto* cell = m_list->Data(i / inRow)->Find<D_ItemCanvas>(formatText(Cell, i % inRow + 1));
        cell->setVisible(size_t(i) < m_runes.size());
        if (size_t(i) >= m_runes.size()) continue;
        const uint16_t id = m_runes[size_t(i)];
        cell->SetItem(id);
        cell->setTag(id);
        cell->RemoveAllEvent();
        onTap(cell, this, [this, id] {
            for (uint16_t seen : {m_selected, id}) CItemMgr::Instance()->RemoveNewItemFlag(seen);
            select(id);
        });
    }
    _updateTab();
    select(m_selected);
}

void RunesFrame::_updateTab() {
    auto* tab = get<D_Canvas>("CanvasMain.CanvasTab");
    tab->SetText("NumLabel", formatText("(%d)", int(m_runes.size())));
    tab->Show("Label", !m_level);
    tab->Show("ImgSType", m_level);
    if (m_level) tab->SetPicture("ImgSType", formatText("ui/res/runes/%d.png", m_level));
}

void RunesFrame::select(uint16_t rune) {
    m_selected = rune;
    const int inRow = int(m_list->CellsInRow(Cell));
    for (int i = 0; i < m_list->Count() * inRow && size_t(i) < m_runes.size(); ++i) {
        auto* cell = m_list->Data(i / inRow)->Find<D_ItemCanvas>(formatText(Cell, i % inRow + 1));
        cell->SetSelect(cell->getTag() == rune);
        cell->Find("PointCanvas")->setVisible(CItemMgr::Instance()->IsNewItem(uint16_t(cell->getTag())));
    }
    showNew();
    _confirmSelectItem();
}

// --- The chosen rune

void RunesFrame::_confirmSelectItem() {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_selected);
    const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(m_selected);
    m_details->setVisible(item && row);
    if (!item || !row) return;
    m_details->Find<D_ItemCanvas>("CanvasItem")->SetItem(m_selected);
    m_details->SetText("NameLabel", uint32_t(item->NameId));
    m_details->SetText("PosyCanvas.LabelAttack", formatText("+%d", row->Attack));
    m_details->SetText("PosyCanvas.LabelHeart", formatText("+%d", row->Hp));
    m_details->SetText("LimitLabel", formatText(GetTextInfo(Texts::YouCanCarry), item->StackNum));
    m_details->SetText("LimitLabel2", item->TextId ? GetTextInfo(uint32_t(item->TextId)) : "");
    m_details->SetText("SellLabel", std::to_string(item->SellValue));
    const int resource = resourceOfSale(*item);
    m_details->SetPicture("MoneyImage", GetResIco(resource));
    m_details->Find("MoneyImage")->setTag(resource);
}

// --- New runes

void RunesFrame::showNew() {
    const auto runes = held();
    const auto count = std::ranges::count_if(
        runes, [](const auto* row) { return CItemMgr::Instance()->IsNewItem(row->Id); });
    show("CanvasMain.CanvasTab.NumCanvas", count > 0);
    setText("CanvasMain.CanvasTab.NumCanvas.NumLabel", std::to_string(count));
}

void RunesFrame::forgetNew() {
    for (const T_EquipmentLvlInfo* row : held()) CItemMgr::Instance()->RemoveNewItemFlag(row->Id);
}
