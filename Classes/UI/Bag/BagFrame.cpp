#include "Classes/UI/Bag/BagFrame.h"

#include <algorithm>
#include <iterator>
#include <tuple>
#include <utility>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr char Cell[] = "ListRow.CanvasItem_%d";
// Tags of cells. A cell with an item has the item's id.
constexpr int LockedCell = -1;  // a tap on it buys more cells
constexpr int EmptyCell = 0;

enum : uint32_t { TextThings = 42023, TextParcels = 42024, TextNothing = 990891 };
constexpr uint32_t tabTexts[] = {Texts::All, TextThings, TextParcels, Texts::Verses, Texts::Heroes};

// The first and last `SType` of each tab's items.
struct Shelves {
    int first, last;
};
constexpr Shelves shelves[] = {{}, {1, 5}, {6, 9}, {11, 15}, {16, 18}};
static_assert(std::size(tabTexts) == BagKeepsakes + 1 && std::size(shelves) == BagKeepsakes + 1);
constexpr int ShelfEntries = 6;  // the first is for all shelves of the tab, each other one for a single shelf

// Returns the tab that lists an item; a number after `BagKeepsakes` if none does.
int tabOf(uint16_t item) { return GetItemLogicType(item) - LogicThing + BagThings; }
static_assert(LogicKeepsake - LogicThing == BagKeepsakes - BagThings);

// Whether the game has items for a shelf.
bool isUsed(int shelf) {
    for (const auto& [id, item] : itemTables().items())
        if (item->SType == shelf) return true;
    return false;
}

}  // namespace

// --- Set-up

void BagFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "ItemListBox");
    find(m_details, "CanvasInfo");
    find(m_shelves, "CanvasType");
    for (int i = 0; i < Tabs; ++i) {
        find(m_tabs[i], formatText("CanvasTab_%d", i + 1));
        m_tabs[i]->setTag(i ? i : BagAll);
        onClick(m_tabs[i], &BagFrame::_tabClick);
    }
    for (int i = 0; i < ShelfEntries; ++i)
        onClick(formatText("CanvasType.Item_%d", i), &BagFrame::_shelfClick);
    onClick("CanvasType", &BagFrame::_shelvesAwayClick, Silent);
    onClick("AddCellBtn", &BagFrame::_moreCellsClick, Silent);
    onClick("CanvasInfo.ViewCanvs", &BagFrame::_viewClick);
    onClick("CanvasInfo.SellBtn", &BagFrame::_sellClick);
    onClick("CanvasInfo.GoBtn", &BagFrame::_goClick);
    onClick("CanvasInfo.CoinImg", &BagFrame::_IconClick, Silent);
    m_amount.init(this, m_list);
}

void BagFrame::_setText() {
    FormBase::_setText();
    setText("Empty.Label", TextNothing);
    SetTitle(GetTextInfo(Texts::Bag));
    for (int i = 0; i < Tabs; ++i) m_tabs[i]->Find<D_Label>("Label")->SetTextId(tabTexts[i]);
    m_details->Find<D_Label>("SellBtn.Label")->SetTextId(Texts::Sell);
}

void BagFrame::_initData() {
    FormBase::_initData();
    m_amount.hide();
    showShelves(false);
}

void BagFrame::onBackKey() {
    if (m_amount.isShown()) return m_amount.hide();
    if (m_shelves->isVisible()) return showShelves(false);
    FormBase::onBackKey();
}

// --- Showing

void BagFrame::goShow() {
    FormBase::Show();
    changeTab(BagAll, AllShelves);
    showNew();
}

void BagFrame::newShow() {
    FormBase::Show();
    keepSelection();
    if (m_tab == BagNever) m_tab = BagAll;
    m_keepPlace = true;
    updateTab();
    list();
    showNew();
    forgetNew();
}

void BagFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (IsShow()) newShow();
    showShelves(false);
}

void BagFrame::UpdateGrid() {
    if (!IsShow()) return;
    const CItemMgr* bag = CItemMgr::Instance();
    layout()
        ->Find<D_Label>("CellLabel")
        ->SetText(formatText("%d/%d", int(bag->GetItems().size()), bag->GetItemGridNum()));
    layout()->Find("AddCellBtn")->setVisible(bag->canGrow());
}

void BagFrame::RespAddItemGrid() {
    UpdateGrid();
    if (IsShow() && m_tab == BagAll) newShow();
}

// --- Tabs

void BagFrame::changeTab(int tab, int shelf) {
    if (tab != BagAll && calcOneTypeItem(tab, shelf).empty()) return say(Texts::NoneInBag);
    m_tab = tab;
    m_shelf = shelf;
    m_selected = 0;
    m_keepPlace = false;
    updateTab();
    list();
    forgetNew();
    m_amount.hide();
}

void BagFrame::updateTab() {
    for (D_Canvas* tab : m_tabs) {
        const bool chosen = tab->getTag() == m_tab;
        const bool oneShelf = chosen && m_shelf != AllShelves;
        tab->Find("Img")->setVisible(!chosen);
        tab->Find("ImgSelected")->setVisible(chosen);
        tab->Find("Label")->setVisible(!oneShelf);
        tab->Show("NumLabel", chosen);
        auto* picture = tab->Find<D_Image>("ImgSType");
        if (oneShelf) picture->SetImage(GetSTypeIconRes(uint8_t(m_shelf)));
        picture->setVisible(oneShelf);
    }
}

void BagFrame::_tabClick(D_Control* tab) {
    const int tapped = tab->getTag();
    if (tapped == m_tab && tapped != BagAll)
        showShelves(true);
    else
        changeTab(tapped, AllShelves);
}

void BagFrame::showShelves(bool shown) {
    m_shelves->setVisible(shown);
    m_list->SetEnabled(!shown);
    if (!shown || m_tab < BagThings) return;
    const Shelves own = shelves[m_tab];
    for (int i = 0; i < ShelfEntries; ++i) {
        const bool all = i == 0;
        const int shelf = all ? AllShelves : own.first + i - 1;
        auto* entry = m_shelves->Find<D_Canvas>(formatText("Item_%d", i));
        entry->setTag(shelf);
        entry->setVisible(all || (shelf <= own.last && isUsed(shelf)));
        entry->SetText("Label", all ? GetTextInfo(Texts::All) : "");
        auto* picture = entry->Find<D_Image>("Img");
        picture->setVisible(!all);
        if (all) continue;
        picture->SetImage(GetSTypeIconRes(uint8_t(shelf)));
        picture->SetGray(calcOneTypeItem(m_tab, shelf).empty());
    }
}

void BagFrame::_shelfClick(D_Control* entry) {
    showShelves(false);
    changeTab(m_tab, entry->getTag());
}

// --- The list

std::vector<ItemInfo> BagFrame::calcOneTypeItem(int tab, int shelf) const {
    std::vector<ItemInfo> found;
    for (const auto& [id, item] : CItemMgr::Instance()->GetItems()) {
        if (!item.count) continue;
        const T_ItemInfo* row = itemTables().GetItemDBInfo(id);
        const bool fits = row && tabOf(id) == tab && (shelf == AllShelves || row->SType == shelf);
        if (tab == BagAll || fits) found.push_back(item);
    }
    // Items without a kind are listed last.
    auto rank = [](ItemInfo item) {
        const T_ItemInfo* row = itemTables().GetItemDBInfo(item.id);
        const int32_t kind = row ? row->ItemType : -1;
        return std::tuple(kind == -1, kind, item.id);
    };
    std::sort(found.begin(), found.end(), [&](ItemInfo a, ItemInfo b) { return rank(a) < rank(b); });
    return found;
}

void BagFrame::list() {
    m_items = calcOneTypeItem(m_tab, m_shelf);
    UpdateGrid();
    m_tabs[std::max(m_tab, 0)]->SetText("NumLabel", formatText("(%d)", int(m_items.size())));
    if (!m_selected && !m_items.empty()) m_selected = m_items[0].id;

    std::vector<int> contents;  // the tag of each cell
    for (ItemInfo item : m_items) contents.push_back(item.id);
    if (m_tab == BagAll) {
        const CItemMgr* bag = CItemMgr::Instance();
        contents.insert(contents.end(), size_t(bag->GetEmptyItemGridNum()), EmptyCell);
        if (bag->canGrow()) contents.push_back(LockedCell);
    }
    const size_t inRow = m_list->CellsInRow(Cell);
    const size_t rows = (contents.size() + inRow - 1) / inRow;
    if (m_keepPlace)
        buildInPlace(m_list, int(rows));
    else
        m_list->Build(int(rows));
    for (size_t i = 0; i < rows * inRow; ++i) {
        const std::string name = formatText(Cell, int(i % inRow) + 1);
        auto* cell = m_list->Data(int(i / inRow))->Find<D_ItemCanvas>(name);
        cell->setVisible(i < contents.size());
        fillCell(cell, i < contents.size() ? contents[i] : EmptyCell);
    }
    show("Empty", rows == 0);
    showDetails();
}

// `content` becomes the cell's tag.
void BagFrame::fillCell(D_ItemCanvas* cell, int content) {
    cell->ClearItemInfo();
    cell->setTag(content);
    onClick(cell, &BagFrame::_cellClick);
    if (content > EmptyCell) {
        const auto item = uint16_t(content);
        cell->SetItem(item);
        cell->SetSelect(item == m_selected);
        cell->Find("PointCanvas")->setVisible(m_tab != BagAll && CItemMgr::Instance()->IsNewItem(item));
    } else {
        cell->SetIcon(content == LockedCell ? "ui/res/bag/lock.png" : "ui/res/bag/noitem.png");
        cell->Find("ImgIcon")->setVisible(true);
    }
}

void BagFrame::_cellClick(D_Control* cell) {
    if (cell->getTag() == LockedCell) return _moreCellsClick(cell);
    if (cell->getTag() > EmptyCell) select(uint16_t(cell->getTag()));
}

void BagFrame::select(uint16_t item) {
    const int before = std::exchange(m_selected, item);
    for (int row = 0; row < m_list->Count(); ++row)
        for (size_t i = 1; i <= m_list->CellsInRow(Cell); ++i) {
            auto* cell = m_list->Data(row)->Find<D_ItemCanvas>(formatText(Cell, int(i)));
            if (cell->getTag() <= EmptyCell) continue;
            cell->SetSelect(cell->getTag() == item);
            if (cell->getTag() == before) cell->Find("PointCanvas")->setVisible(false);  // no longer new
        }
    showDetails();
}

// If the selected item is used up, selects the last item of the kinds before it, or else none.
void BagFrame::keepSelection() {
    if (!m_selected || CItemMgr::Instance()->GetItemNumByID(m_selected)) return;
    const T_ItemInfo* usedUp = itemTables().GetItemDBInfo(m_selected);
    m_selected = 0;
    for (ItemInfo item : m_items) {
        const T_ItemInfo* row = itemTables().GetItemDBInfo(item.id);
        if (usedUp && row && row->ItemType != -1 && row->ItemType < usedUp->ItemType) m_selected = item.id;
    }
}

void BagFrame::_moreCellsClick(D_Control*) { CItemMgr::Instance()->ReqUnLockItemGrid(this); }

// --- New items

void BagFrame::showNew() {
    playerItemUse->bagIsSeen();
    int counts[Tabs] = {};
    for (const auto& [id, item] : CItemMgr::Instance()->GetItems()) {
        const int tab = tabOf(id);
        if (tab <= BagKeepsakes && CItemMgr::Instance()->IsNewItem(id)) ++counts[tab];
    }
    for (int tab = 0; tab < Tabs; ++tab) {
        auto* badge = m_tabs[tab]->Find<D_Canvas>("NumCanvas");
        badge->setVisible(counts[tab] > 0);
        badge->Find<D_Label>("Label")->SetText(std::to_string(counts[tab]));
    }
}

void BagFrame::forgetNew() {
    if (m_tab < BagThings) return;
    for (ItemInfo item : calcOneTypeItem(m_tab, AllShelves)) CItemMgr::Instance()->RemoveNewItemFlag(item.id);
    m_tabs[m_tab]->Find("NumCanvas")->setVisible(false);
}
