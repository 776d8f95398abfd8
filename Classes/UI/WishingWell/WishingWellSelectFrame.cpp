#include "Classes/UI/WishingWell/WishingWellSelectFrame.h"

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/WishingWellTable.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/WishingWell/WishingWellFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextHeroes = 34752,
    TextThings = 42023,
    TextParcels = 42024,
    TextHint = 116002,
    TextTitle = 993701
};

constexpr int AllWishes = 0;  // the group with all wishes; the others are those of a `Type`
constexpr uint32_t groupNames[] = {Texts::All, TextThings, TextParcels, TextHeroes};

constexpr char Cell[] = "CanvasItem_%d";  // in a row of the list, from 1

// Whether the wish is offered to players with this battle power.
bool isFor(const T_WishingWellItem& item, uint32_t power) {
    return item.Limit[0] <= power && (!item.Limit[1] || item.Limit[1] >= power);
}

}  // namespace

void WishingWellSelectFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "ListBoxItem");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"});
    m_tabs.onChoose([this](int tab) { chooseTab(tab); });
    onClick("InfoCanvas.SelectButton", [this] { takeChosen(); });
}

void WishingWellSelectFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("InfoCanvas.SelectButton.Label", Texts::Ok);
    setText("TipLabel", TextHint);
}

void WishingWellSelectFrame::_initData() {
    FormBase::_initData();
    if (m_nShowUserId != ownId()) m_offset.reset();
    groupWishes();
    showTabs();
    chooseTab(0);
    if (m_offset) m_list->AdjustViewOffset(*m_offset);
}

void WishingWellSelectFrame::groupWishes() {
    m_groups = {{AllWishes, {}}};
    const T_WishingWellTheme* theme = wishingWellTable().GetWishingWellTheme(WishingWell::ChosenTheme);
    if (!theme) return;
    for (const T_WishingWellItem& wish : theme->items) {
        if (!isFor(wish, uint32_t(ownBattlePower()))) continue;
        m_groups[AllWishes].push_back(&wish);
        m_groups[wish.Type].push_back(&wish);
    }
}

void WishingWellSelectFrame::showTabs() {
    m_shownGroups.clear();
    for (const auto& [group, wishes] : m_groups) m_shownGroups.push_back(group);
    for (int tab = 0; tab < Tabs; ++tab) {
        const bool shown = size_t(tab) < m_shownGroups.size();
        m_tabs.show(tab, shown);
        if (!shown) continue;
        const int group = m_shownGroups[size_t(tab)];
        const std::string name = GetTextInfo(size_t(group) < std::size(groupNames) ? groupNames[group] : 0);
        m_tabs.tab(tab)->SetText("Label", nameAndCount(name, int64_t(m_groups[group].size())));
    }
}

const WishingWellSelectFrame::WishList& WishingWellSelectFrame::shownWishes() const {
    return m_groups.at(m_shownGroups[size_t(m_tabs.selected())]);
}

void WishingWellSelectFrame::chooseTab(int tab) {
    m_tabs.select(tab);
    const WishList& wishes = shownWishes();
    const size_t inRow = m_list->CellsInRow(Cell);
    m_list->Build(int((wishes.size() + inRow - 1) / inRow));
    for (int row = 0; row < m_list->Count(); ++row)
        for (size_t i = 0; i < inRow; ++i) {
            const size_t at = size_t(row) * inRow + i;
            auto* cell = m_list->Data(row)->Find<D_Canvas>(formatText(Cell, int(i) + 1));
            cell->setVisible(at < wishes.size());
            if (at >= wishes.size()) continue;
            showReward(cell->Find<D_Canvas>("Reward"), goodsOf(*wishes[at]));
            cell->RemoveAllEvent();
            onTap(cell, this, [this, at] { choose(at); });
        }
    choose(0);
}

void WishingWellSelectFrame::choose(size_t index) {
    m_chosen = index;
    const size_t inRow = m_list->CellsInRow(Cell);
    for (int row = 0; row < m_list->Count(); ++row)
        for (size_t i = 0; i < inRow; ++i)
            m_list->Data(row)->Show(formatText(Cell, int(i) + 1) + ".Sel", size_t(row) * inRow + i == index);
    const bool exists = index < shownWishes().size();
    show("InfoCanvas", exists);
    if (exists) showInfo(*shownWishes()[index]);
}

void WishingWellSelectFrame::showInfo(const T_WishingWellItem& wish) {
    const bool isItem = goodsOf(wish).type == RewardItem;
    const T_ItemInfo* item = isItem ? itemTables().GetItemDBInfo(wish.PropId) : nullptr;
    showReward(get<D_Canvas>("InfoCanvas.Reward"), goodsOf(wish), this);
    setText("InfoCanvas.NameLabel", nameOfWish(wish));
    // Items that strengthen a hero show their values in place of a text.
    const T_EquipmentLvlInfo* gear = isItem ? gearTables().GetConsumeItemInfo(wish.PropId) : nullptr;
    const bool isStrong = gear && (gear->Attack || gear->Hp);
    show("InfoCanvas.PosyCanvas", isStrong);
    setText("InfoCanvas.MinuteLabel", isStrong ? std::string() : tipOfWish(wish));
    if (isStrong) {
        setText("InfoCanvas.PosyCanvas.LabelAttack", formatText("+%d", gear->Attack));
        setText("InfoCanvas.PosyCanvas.LabelHeart", formatText("+%d", gear->Hp));
    }
    setText("InfoCanvas.LimitLabel2", item && item->TextId2 ? GetTextInfo(uint32_t(item->TextId2)) : "");
    setText("InfoCanvas.LimitLabel", item ? formatText(GetTextInfo(Texts::YouCanCarry), item->StackNum) : "");
}

void WishingWellSelectFrame::takeChosen() {
    if (m_chosen >= shownWishes().size()) return;
    const uint8_t mark = shownWishes()[m_chosen]->Mark;
    m_offset = m_list->GetViewOffset();
    Close();
    WishingWellFrame::Instance()->ShowSelectWishingItem(WishingWell::ChosenTheme, mark);
}

void WishingWellSelectFrame::_closeClickEvt(D_Control*) {
    m_offset = m_list->GetViewOffset();
    Close();
    WishingWellFrame::Instance()->Show();
}
