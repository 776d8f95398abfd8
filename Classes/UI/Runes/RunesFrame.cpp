/*
 * Shows the kinds of runes the player holds, of all levels or of one, with the details of the
 * selected rune. `_initListBox` rebuilds the list from the bag: it fills `m_runes`, whose order is
 * also the order of the cells, and ends in `select`, which draws selection, marks and details. A
 * tap on a cell goes to `select` without a rebuild. If the chosen level or the selected rune is
 * gone from the bag, the rebuild falls back to all levels or to the first rune. Whether a rune is
 * new is kept by `CItemMgr`, so drawing has to come before the flags are removed if the marks are
 * to be seen.
 */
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

using Rows = std::vector<const T_EquipmentLvlInfo*>;

constexpr int Levels = 8;  // levels that runes can have
constexpr int AllLevels = 0;
constexpr char Cell[] = "ListRow.CanvasItem_%d";
enum : uint32_t { TextWorkshop = 34666, TextTitle = 42388, TextPrice = 991701, TextNone = 991703 };

// The kinds of runes that the player has.
Rows heldRunes() {
    std::vector<ItemInfo> runes;
    CItemMgr::Instance()->GetRunes(runes);
    Rows rows;
    for (const ItemInfo& rune : runes) {
        const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(rune.id);
        // Empty stacks and ids that lack a row in either table are left out, so the rest of the
        // window can use the rows without null checks.
        if (row && rune.count && itemTables().GetItemDBInfo(rune.id)) rows.push_back(row);
    }
    return rows;
}

// For `AllLevels` this looks for a rune of level 0. `_setItemLvl` therefore tests for `AllLevels`
// first, while `_initListBox` answers a "no" by setting `AllLevels`, which changes nothing if it
// was set already.
bool hasLevel(const Rows& runes, int level) {
    return std::ranges::any_of(runes, [=](const auto* row) { return row->Lvl == level; });
}

std::string levelPicture(int level) { return formatText("ui/res/runes/%d.png", level); }
std::string levelButton(int level) { return formatText("STypeCanvas.Item_%d", level); }

}  // namespace

void RunesFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "CanvasMain.ListBoxItem");
    find(m_details, "CanvasMain.InfoCanvas");
    m_levelMenu.attach(this, "STypeCanvas", "TypeShade");
    // Which levels are grey is worked out at each opening of the menu, since the bag may have
    // changed. Just the picture turns grey: a tap on the button still reaches `_setItemLvl`, which
    // then says that there are none.
    onClick("CanvasMain.CanvasTab", [this] {
        m_levelMenu.show();
        const Rows runes = heldRunes();
        for (int level = 1; level <= Levels; ++level)
            get<D_Image>(levelButton(level) + ".Img")->SetGray(!hasLevel(runes, level));
    });
    onClick("STypeCanvas.TitleItem", [this] { _setItemLvl(AllLevels); });
    for (int level = 1; level <= Levels; ++level) {
        setPicture(levelButton(level) + ".Img", levelPicture(level));
        onClick(levelButton(level), [this, level] { _setItemLvl(level); });
    }
    // The handlers read `m_selected` when they are tapped, so they needn't be set again when the
    // selection changes.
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
    m_levelMenu.hide();
    // Level and selection must be reset before `_initListBox`, which reads both. A selection of 0
    // makes it take the first rune.
    m_level = AllLevels;
    m_selected = 0;
    _initListBox();
    // With an empty bag `_initListBox` returns before it gets to `select`, so the count has to be
    // updated here as well.
    showNewCount();
}

void RunesFrame::goShow() { FormBase::Show(); }

void RunesFrame::newShow() {
    if (!IsShow()) return;
    // Draws while the flags are still set; after `forgetNew` no rune would be shown as new. The
    // next `select` finds the flags gone and takes the points and the count away.
    _initListBox();
    showNewCount();
    forgetNew();  // doesn't remove the marks that are already shown
}

void RunesFrame::Refresh() {
    if (IsShow()) _initListBox();
}

void RunesFrame::_doClose() {
    // Covers all held runes, also those of levels that weren't listed and those that weren't
    // tapped.
    forgetNew();
    FormBase::_doClose();
}

// --- The list

void RunesFrame::_setItemLvl(int level) {
    m_levelMenu.hide();
    // Refuses before anything is changed, so the old list and selection stay. Without this check
    // `_initListBox` would quietly switch to all levels.
    if (level != AllLevels && !hasLevel(heldRunes(), level)) return say(Texts::NoneInBag);
    m_level = level;
    m_selected = 0;
    _initListBox();
}

void RunesFrame::_initListBox() {
    const Rows runes = heldRunes();
    // If the player has no more runes of the chosen level, all are listed.
    if (!hasLevel(runes, m_level)) m_level = AllLevels;
    m_runes.clear();
    for (const T_EquipmentLvlInfo* row : runes)
        if (m_level == AllLevels || row->Lvl == m_level) m_runes.push_back(row->Id);
    show("NullCanvs", runes.empty());
    show("CanvasMain", !runes.empty());
    if (runes.empty()) return;
    // Keeps the selection if it is still listed. `front` needs a list that isn't empty: there are
    // runes at this point, and a level without runes was replaced by `AllLevels` above.
    if (!std::ranges::count(m_runes, m_selected)) m_selected = m_runes.front();
    const int inRow = int(m_list->CellsInRow(Cell));
    // Rounds up to whole rows: 9 runes with 4 cells in a row give (9 + 3) / 4 = 3 rows, and the
    // last 3 of the 12 cells are hidden below.
    buildInPlace(m_list, (int(m_runes.size()) + inRow - 1) / inRow);
    const std::vector<D_ItemCanvas*> cells = this->cells();
    for (size_t i = 0; i < cells.size(); ++i) {
        D_ItemCanvas* cell = cells[i];
        cell->setVisible(i < m_runes.size());
        if (i >= m_runes.size()) continue;
        const uint16_t id = m_runes[i];
        cell->SetItem(id);
        // A cell that is used again would otherwise keep its earlier handler, and one tap would
        // also select the rune it showed before.
        cell->RemoveAllEvent();
        onTap(cell, this, [this, id] {
            // The rune that was selected before may be new, too, since the first one is selected without a
            // tap.
            for (uint16_t seen : {m_selected, id}) CItemMgr::Instance()->RemoveNewItemFlag(seen);
            // Comes after the flags are removed, so that `select` redraws the cells without their
            // points and lowers the count.
            select(id);
        });
    }
    _updateTab();
    // Must come last, because `select` pairs the cells with `m_runes` by index.
    select(m_selected);
}

// Returns the cells of the list, row by row. The last row can have more of them than there are runes.
std::vector<D_ItemCanvas*> RunesFrame::cells() const {
    // Uses the same row length as `_initListBox`, so index i here belongs to `m_runes[i]`. With 4
    // cells in a row, cell 2 of the second row has index 5.
    const int inRow = int(m_list->CellsInRow(Cell));
    std::vector<D_ItemCanvas*> cells;
    for (int row = 0; row < m_list->Count(); ++row)
        for (int number = 1; number <= inRow; ++number)
            cells.push_back(m_list->Data(row)->Find<D_ItemCanvas>(formatText(Cell, number)));
    return cells;
}

void RunesFrame::_updateTab() {
    auto* tab = get<D_Canvas>("CanvasMain.CanvasTab");
    tab->SetText("NumLabel", formatText("(%d)", int(m_runes.size())));
    tab->Show("Label", m_level == AllLevels);
    tab->Show("ImgSType", m_level != AllLevels);
    // `AllLevels` has a text instead of a picture, so a picture is set just for a real level.
    if (m_level != AllLevels) tab->SetPicture("ImgSType", levelPicture(m_level));
}

void RunesFrame::select(uint16_t rune) {
    m_selected = rune;
    const std::vector<D_ItemCanvas*> cells = this->cells();
    // Goes through all listed runes, not just the new selection, so that the previous one loses
    // its frame. The smaller size is the limit because the last row can have spare cells.
    for (size_t i = 0; i < std::min(cells.size(), m_runes.size()); ++i) {
        cells[i]->SetSelect(m_runes[i] == rune);
        cells[i]->Find("PointCanvas")->setVisible(CItemMgr::Instance()->IsNewItem(m_runes[i]));
    }
    showNewCount();
    _confirmSelectItem();
}

// --- The chosen rune

void RunesFrame::_confirmSelectItem() {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_selected);
    const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(m_selected);
    m_details->setVisible(item && row);
    // Without both rows there is nothing to show, so the details stay hidden and their old
    // contents aren't touched.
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
    m_details->Find("MoneyImage")->setTag(resource);  // a tap on it explains this resource
}

// --- New runes

void RunesFrame::showNewCount() {
    const Rows runes = heldRunes();
    // Counts kinds, not pieces, and ignores the chosen level: a new stack of 10 equal runes adds
    // 1, even if the list shows another level.
    const auto count = std::ranges::count_if(
        runes, [](const auto* row) { return CItemMgr::Instance()->IsNewItem(row->Id); });
    show("CanvasMain.CanvasTab.NumCanvas", count > 0);
    setText("CanvasMain.CanvasTab.NumCanvas.NumLabel", std::to_string(count));
}

void RunesFrame::forgetNew() {
    for (const T_EquipmentLvlInfo* row : heldRunes()) CItemMgr::Instance()->RemoveNewItemFlag(row->Id);
}
