#include "Classes/UI/Bag/BagFrame.h"

#include <algorithm>
#include <tuple>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemSale.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/UI/Login/CreateRoleFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr char Cell[] = "ListRow.CanvasItem_%d";
constexpr int LockedCell = -1, EmptyCell = 0;  // tags of cells without an item

enum : uint32_t {
    TextMeltLines = 44413,
    TextThings = 42023,
    TextParcels = 42024,
    TextNeedsHeirloom = 117784,
    TextNothing = 990891,
    TextHurryHouse = 990893,
    TextWaitsInBag = 990894
};
constexpr uint32_t tabTexts[] = {Texts::All, TextThings, TextParcels, Texts::Verses, Texts::Heroes};

// The first and last subgroup of each tab.
struct Sorts {
    int first, last;
};
constexpr Sorts sorts[] = {{}, {1, 5}, {6, 9}, {11, 15}, {16, 18}};
static_assert(std::size(tabTexts) == BagKeepsakes + 1 && std::size(sorts) == BagKeepsakes + 1);
constexpr int SortCells = 6;  // the first is for all sorts of the tab, each other one for a single sort
// "All sorts" of a tab has a number, too: a multiple of `Many`. The numbers of single sorts are lower than
// `Many`.
constexpr int Many = 1000;
constexpr int allSorts(int tab) { return tab > 0 ? tab * Many : 0; }

// The text that explains why the button of an item is grey; 0: the button isn't grey.
uint32_t whyNotHere(const T_ItemInfo& item) {
    if (item.GroupType == InscriptionGroup || item.shop_unsing_limit == UsedInBag) return 0;
    if (item.shop_unsing_limit == NoBagButton)
        return item.ItemType == HourglassKind ? TextHurryHouse : TextWaitsInBag;
    const bool isOver = item.ItemType == FestivalKind && !playerFestivals->IsFestivalItemValid(item.Id);
    return isOver ? Texts::Over : 0;
}

// Returns the tab that lists an item; a number after `BagKeepsakes` if none does.
int tabOf(uint16_t item) { return GetItemLogicType(item) - LogicThing + BagThings; }
static_assert(LogicKeepsake - LogicThing == BagKeepsakes - BagThings);

bool hasItemsOfSort(int sort) {
    for (const auto& [id, item] : itemTables().items())
        if (item->SType == sort) return true;
    return false;
}

}  // namespace

// --- Set-up

void BagFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "ItemListBox");
    find(m_details, "CanvasInfo");
    find(m_sorts, "CanvasType");
    for (int i = 0; i < Tabs; ++i) {
        find(m_tabs[i], formatText("CanvasTab_%d", i + 1));
        m_tabs[i]->setTag(i ? i : BagAll);
        onClick(m_tabs[i], &BagFrame::_tabClick);
    }
    for (int i = 0; i < SortCells; ++i) onClick(formatText("CanvasType.Item_%d", i), &BagFrame::_sortClick);
    onClick("CanvasType", &BagFrame::_sortsAwayClick, Silent);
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
    showSorts(false);
}

// --- Showing

void BagFrame::goShow() {
    FormBase::Show();
    m_keepPlace = false;
    changeTab(BagAll, 0);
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
    showSorts(false);
}

void BagFrame::UpdateGrid() {
    if (!IsShow()) return;
    const CItemMgr* bag = CItemMgr::Instance();
    layout()
        ->Find<D_Label>("CellLabel")
        ->SetText(formatText("%d/%d", int(bag->GetItems().size()), bag->GetItemGridNum()));
    layout()->Find("AddCellBtn")->setVisible(bag->GetItemGridNum() < CItemMgr::maxCells());
}

void BagFrame::RespAddItemGrid() {
    UpdateGrid();
    if (IsShow() && m_tab == BagAll) newShow();
}

// --- Tabs

void BagFrame::changeTab(int tab, int sort) {
    if (tab != BagAll && calcOneTypeItem(tab, sort).empty()) return say(Texts::NoneInBag);
    m_tab = tab;
    m_sort = sort;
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
        const bool oneSort = chosen && m_sort % Many != 0;
        tab->Find("Img")->setVisible(!chosen);
        tab->Find("ImgSelected")->setVisible(chosen);
        tab->Find("Label")->setVisible(!oneSort);
        tab->Show("NumLabel", chosen);
        auto* sort = tab->Find<D_Image>("ImgSType");
        if (oneSort) sort->SetImage(GetSTypeIconRes(uint8_t(m_sort)));
        sort->setVisible(oneSort);
    }
}

void BagFrame::_tabClick(D_Control* tab) {
    const int tapped = tab->getTag();
    if (tapped == m_tab && tapped != BagAll)
        showSorts(true);
    else
        changeTab(tapped, allSorts(tapped));
}

void BagFrame::showSorts(bool shown) {
    m_sorts->setVisible(shown);
    m_list->SetEnabled(!shown);
    if (!shown || m_tab < BagThings) return;
    const Sorts own = sorts[m_tab];
    for (int i = 0; i < SortCells; ++i) {
        auto* entry = m_sorts->Find<D_Canvas>(formatText("Item_%d", i));
        const int sort = i ? own.first + i - 1 : allSorts(m_tab);
        entry->setTag(sort);
        entry->setVisible(i == 0 || (sort <= own.last && hasItemsOfSort(sort)));
        auto* label = entry->Find<D_Label>("Label");
        label->SetText(i ? std::string() : GetTextInfo(tabTexts[0]));
        auto* picture = entry->Find<D_Image>("Img");
        picture->setVisible(i != 0);
        if (!i) continue;
        picture->SetImage(GetSTypeIconRes(uint8_t(sort)));
        picture->SetGray(calcOneTypeItem(m_tab, sort).empty());
    }
}

void BagFrame::_sortClick(D_Control* entry) {
    showSorts(false);
    changeTab(m_tab, entry->getTag());
}

// --- The list

std::vector<ItemInfo> BagFrame::calcOneTypeItem(int tab, int sort) const {
    std::vector<ItemInfo> found;
    for (const auto& [id, item] : CItemMgr::Instance()->GetItems()) {
        if (!item.count) continue;
        const T_ItemInfo* row = itemTables().GetItemDBInfo(id);
        const bool fits = row && tabOf(id) == tab && (sort == allSorts(tab) || row->SType == sort);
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
    m_items = calcOneTypeItem(m_tab, m_sort);
    UpdateGrid();
    m_tabs[std::max(m_tab, 0)]->SetText("NumLabel", formatText("(%d)", int(m_items.size())));
    const CItemMgr* bag = CItemMgr::Instance();
    const bool all = m_tab == BagAll;
    const size_t empty = all ? size_t(bag->GetEmptyItemGridNum()) : 0;
    const bool more = all && bag->GetItemGridNum() < CItemMgr::maxCells();
    const size_t inRow = m_list->CellsInRow(Cell);
    const size_t rows = (m_items.size() + empty + more + inRow - 1) / inRow;
    if (!m_selected && !m_items.empty()) m_selected = m_items[0].id;
    if (m_keepPlace)
        buildInPlace(m_list, int(rows));
    else
        m_list->Build(int(rows));
    for (size_t i = 0; i < rows * inRow; ++i) {
        const std::string name = formatText(Cell, int(i % inRow) + 1);
        fillCell(m_list->Data(int(i / inRow))->Find<D_ItemCanvas>(name), i, m_items, empty, more);
    }
    show("Empty", rows == 0);
    showDetails();
}

void BagFrame::fillCell(D_ItemCanvas* cell, size_t index, const std::vector<ItemInfo>& items, size_t empty,
                        bool more) {
    cell->ClearItemInfo();
    cell->setVisible(index < items.size() + empty + more);
    cell->setTag(EmptyCell);
    onClick(cell, &BagFrame::_cellClick);
    if (index < items.size()) {
        const uint16_t id = items[index].id;
        cell->SetItem(id);
        cell->setTag(id);
        cell->SetSelect(id == m_selected);
        cell->Find("PointCanvas")->setVisible(m_tab != BagAll && CItemMgr::Instance()->IsNewItem(id));
        return;
    }
    const bool locked = index >= items.size() + empty;
    if (locked) cell->setTag(LockedCell);
    cell->SetIcon(locked ? "ui/res/bag/lock.png" : "ui/res/bag/noitem.png");
    cell->Find("ImgIcon")->setVisible(true);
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

// If the selected item is used up, selects the last item of the kinds before it.
void BagFrame::keepSelection() {
    if (!m_selected || CItemMgr::Instance()->GetItemNumByID(m_selected)) return;
    const T_ItemInfo* gone = itemTables().GetItemDBInfo(m_selected);
    m_selected = 0;
    for (ItemInfo item : m_items) {
        const T_ItemInfo* row = itemTables().GetItemDBInfo(item.id);
        if (gone && row && row->ItemType != -1 && row->ItemType < gone->ItemType) m_selected = item.id;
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
    for (ItemInfo item : calcOneTypeItem(m_tab, allSorts(m_tab)))
        CItemMgr::Instance()->RemoveNewItemFlag(item.id);
    m_tabs[m_tab]->Find("NumCanvas")->setVisible(false);
}

// --- The selected item

void BagFrame::showDetails() {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_selected);
    const bool known = item && CItemMgr::Instance()->GetItemNumByID(m_selected);
    m_details->setVisible(known);
    if (!known) return;
    m_details->Find<D_ItemCanvas>("CanvasItem")->SetItem(m_selected);
    auto text = [this](const char* label, const std::string& value) {
        m_details->Find<D_Label>(label)->SetText(value);
    };
    text("NameLabel", GetTextInfo(uint32_t(item->NameId)));
    const bool inscription = item->GroupType == InscriptionGroup;
    const T_EquipmentLvlInfo* line = inscription ? gearTables().GetEquipmentLvlInfo(m_selected) : nullptr;
    text("ContentLabel", line ? nameAndGain(GetTextInfo(Texts::Damage), amountText(line->Attack)) + "\n" +
                                    nameAndGain(GetTextInfo(Texts::HitPoints), amountText(line->Hp))
                              : GetItemDesc(m_selected, 1));
    text("Content2Label", item->TextId2 ? GetTextInfo(uint32_t(item->TextId2)) : "");
    text("LimitLabel", formatText(GetTextInfo(Texts::YouCanCarry), item->StackNum));

    const int resource = resourceOfSale(*item);
    const bool sells = item->SellValue > 0 && resource;
    for (const char* part : {"SellBtn", "CoinImg", "SellNumLabel"}) m_details->Find(part)->setVisible(sells);
    text("SellNumLabel", std::to_string(item->SellValue));
    auto* coin = m_details->Find<D_Image>("CoinImg");
    if (sells) coin->SetImage(GetResIco(resource));
    coin->setTag(resource);

    const T_Gift* gift = giftIn(*item);
    m_details->Find("ViewCanvs")->setVisible((gift && gift->Openbag) || item->GroupType == InscriptionGroup);
    auto* button = m_details->Find<D_Canvas>("GoBtn");
    button->Find<D_Label>("Label")->SetTextId(inscription ? uint32_t(TextMeltLines) : Texts::Use);
    button->Find<D_Image>("ImgBkg")->SetGray(whyNotHere(*item));
}

void BagFrame::_viewClick(D_Control*) {
    SetPopFrame(ItemInfoPopFrame::Instance());
    ItemInfoPopFrame::Instance()->Show(ItemInfoGift, m_selected);
}

void BagFrame::_sellClick(D_Control*) { m_amount.sell(m_selected); }

void BagFrame::_goClick(D_Control*) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_selected);
    if (!item || !CItemMgr::Instance()->GetItemNumByID(m_selected)) return;
    if (const uint32_t why = whyNotHere(*item)) return say(why);
    if (item->shop_unsing_limit == UsedInBag) return use(*item);
    if (item->GroupType == InscriptionGroup)
        return Screens::show("ComposeHeroPosyFrame", {.tab = ComposeTabMelting});
    const bool skin = item->ItemType >= FirstSkinKind && item->ItemType <= LastSkinKind;
    Shortcuts::go(From::Bag, item->ItemType, {.id = skin ? item->Data : 0}, this);
}

void BagFrame::use(const T_ItemInfo& item) {
    CItemMgr* bag = CItemMgr::Instance();
    if (int error = playerItemUse->CheckUseItemValid(item.Id))
        return playerItemUse->AlertUseItemError(error, this);
    if (item.ItemType == PolishKind) {
        const Player_SoulArms& heirlooms = *Player_SoulArms::Instance();
        if (!heirlooms.IsSoulArmsHallBuilding()) return say(whyNoHouse(Houses::Smithy));
        if (!heirlooms.hasFinished()) return say(TextNeedsHeirloom);
    }
    if (item.ItemType == TalentKind && HeroTalentRefreshFrame::Instance()->hasDrawnGood())
        return AlertFrame::Instance()->Show(AlertTeaForGoodTalent, std::vector<int64_t>{item.Id}, this);
    if (item.ItemType == NamePlateKind) {
        Close();
        CreateRoleFrame::Instance()->Show();
        return CreateRoleFrame::Instance()->UpadatePlayerName();
    }
    if (playerItemUse->CheckBatchUseItem(item.Id) >= 1) return m_amount.use(item.Id);
    if (bag->GetItemNumByID(item.Id) > 1 && playerItemGifts->IsBatchOpenGift(item.Id))
        return m_amount.openGifts(item.Id);
    FunctionHelp::WantToDo(HelpUseItem, item.Id, this);
}
