/*
 * Does what the workshop's pages have in common: the list with its level buttons, the price, the
 * question how many to make, and the pause after a request. `fillList` gets its rows from the
 * derived page through `owned`, greys them by `needed` and passes taps to `choose`; `showMaking`
 * draws the left side. `attach` must come first, since it sets the window and the canvases used
 * elsewhere. A changed bag just marks the choice as old, and the next `show` drops it before
 * drawing.
 */
#include "Classes/UI/Runes/WorkshopPage.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
constexpr int InARow = 2;     // cells in a row of the list
constexpr int MostLinks = 4;  // lines between the cells of the left side
constexpr float CoolDownSeconds = 2;
}  // namespace

void WorkshopPage::attach(ComposeHeroPosyFrame& window) {
    m_window = &window;
    m_making = window.get<D_Canvas>(m_places.making);
    m_choice = window.get<D_Canvas>(m_places.choice);
    // Starts at `AllLevels`, so the button numbered 0 lists everything: 7 levels make 8 buttons.
    for (int level = AllLevels; level <= m_places.levels; ++level)
        onTap(levelButton(level), &window, [this, level] {
            if (!m_making->isVisible()) return;  // another page, which shares the list, is open
            m_level = level;
            fillList();
        });
}

D_Canvas* WorkshopPage::levelButton(int level) const {
    return m_choice->Find<D_Canvas>(formatText("LvlCanvas_%d", level));
}

// Draws nothing; the new state becomes visible with the next `show`.
void WorkshopPage::reset() {
    m_level = AllLevels;
    m_isCooling = false;
    itemsChanged();
}

void WorkshopPage::show() {
    // Reads and clears the mark in one step, so the choice is dropped once and later calls keep
    // what the player picks. It must precede the drawing, which uses the choice.
    if (std::exchange(m_choiceIsOld, false)) forgetChoice();
    fillList();
    showMaking();
}

// --- The list

void WorkshopPage::fillList() {
    constexpr float selectedScale = 1.05f;
    for (int level = AllLevels; level <= m_places.levels; ++level) {
        D_Canvas* button = levelButton(level);
        button->Show("ImgBkg_Sel", level == m_level);
        button->setScale(level == m_level ? selectedScale : 1);
        button->SetText("Label", level == AllLevels ? GetTextInfo(Texts::All) : levelTextApart(level));
    }
    Rows rows = owned();
    if (m_level != AllLevels) std::erase_if(rows, [this](const auto* row) { return row->Lvl != m_level; });
    auto* list = m_choice->Find<D_ListBox>(m_places.list);
    // Rounds up: 5 rows of data need (5 + 1) / 2 = 3 rows in the list, and the sixth cell is
    // hidden.
    buildInPlace(list, (int(rows.size()) + InARow - 1) / InARow);
    for (int i = 0; i < list->Count() * InARow; ++i) {
        // Cells are numbered from 1 within their row: i = 3 is `ItemCanvas_2` of row 1.
        auto* cell = list->Data(i / InARow)->Find<D_Canvas>(formatText("ItemCanvas_%d", i % InARow + 1));
        cell->setVisible(size_t(i) < rows.size());
        if (size_t(i) >= rows.size()) continue;
        const T_EquipmentLvlInfo& row = *rows[size_t(i)];
        cell->setTag(row.Id);  // by which tests find the cell
        // Grey just tells that there are too few; the cell can still be chosen.
        showPosy(cell, &row, itemsHeld(row.Id) < needed(row));
        cell->SetText("NumLabel", std::to_string(itemsHeld(row.Id)));
        cell->RemoveAllEvent();
        onTap(cell, m_window, [this, id = row.Id] { choose(id); });
    }
}

WorkshopPage::Rows WorkshopPage::linesInBag() {
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetItemByTypeID(InscriptionGroup, items);
    Rows rows;
    // Leaves out empty stacks and ids without a row, so callers get no null pointers.
    for (const ItemInfo& item : items)
        if (const auto* row = item.count ? gearTables().GetEquipmentLvlInfo(item.id) : nullptr)
            rows.push_back(row);
    return rows;
}

void WorkshopPage::sortReadyFirst(Rows& rows) const {
    // `false` sorts before `true`, so those with enough come first. If 4 are needed and the player
    // has 5 of id 12, 1 of id 10 and 4 of id 11, the order is 11, 12, 10.
    std::ranges::stable_sort(rows, {}, [this](const T_EquipmentLvlInfo* row) {
        return std::pair(itemsHeld(row->Id) < needed(*row), row->Id);
    });
}

// --- What is made

D_Canvas* WorkshopPage::cell(int number) const {
    return m_making->Find<D_Canvas>(formatText("ItemCanvas_%d", number));
}

void WorkshopPage::showLinks(int shown) const {
    // A page's layout may lack some of the lines; these are skipped. 0 hides all that exist.
    for (int i = 1; i <= MostLinks; ++i)
        if (D_Control* link = m_making->GetControl(formatText("LineImg_%d", i))) link->setVisible(i <= shown);
}

void WorkshopPage::showCost(int64_t price, int64_t held) const {
    auto* label = m_making->Find<D_Label>(m_places.button + ".NumLabel");
    label->SetText(std::to_string(price));
    label->SetColor(held < price ? Red : White);
}

// The pause wins over the page's wish, so redrawing the left side during it can't enable the
// button early.
void WorkshopPage::enableButton(bool on) { m_making->Enable(m_places.button, on && !m_isCooling); }

int WorkshopPage::refuse(uint32_t text) {
    say(text);
    return 0;
}

// A single one is made without asking. For 0 or less nothing happens here.
void WorkshopPage::makeUpTo(int most, int price, const std::function<void(int)>& make) {
    if (most == 1) make(1);
    if (most > 1) m_window->askHowMany(most, price, make);
}

void WorkshopPage::coolDown() {
    // Set before the button is updated, because `enableButton` reads it.
    m_isCooling = true;
    enableButton(false);
    D_Control* button = m_making->Find(m_places.button);
    // Drops the timer of an earlier pause, which would otherwise end this one too soon.
    button->stopActions();
    button->run(Sequence::create({Delay::create(CoolDownSeconds), Call::create(bind(m_window, [this] {
                                      m_isCooling = false;
                                      // Lets the page decide again whether the button is enabled,
                                      // as the choice may have changed meanwhile. The flag has to
                                      // be cleared first, or the button would stay disabled.
                                      showMaking();
                                  }))}));
}
