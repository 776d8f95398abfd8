// The workshop's page on which equal runes become a better one. Some also need an item.
#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int Slots = 4;  // cells for equal runes
enum : uint32_t { TextIsBest = 44420 };

// The canvas for runes that are made from equal runes alone, and the one for runes that also take an item.
constexpr char EqualRunes[] = "Top_1", WithItem[] = "Top_2";
// The cell of the better rune in each of these canvases.
constexpr char ResultOfEqual[] = "Top_1.ItemCanvas_5", ResultWithItem[] = "Top_2.ItemCanvas_3";

const T_EquipmentLvlInfo* rune(uint16_t id) { return gearTables().GetRunesLvlInfoById(id); }

// `has` turns red if it is too small: with 2 of 3 the cell shows a red "2" and "/3". Having
// exactly enough is white.
void showNeed(D_Canvas* cell, int has, int needs) {
    auto* number = cell->Find<D_Label>("Num_1");
    number->SetText(std::to_string(has));
    number->SetColor(has < needs ? Red : White);
    cell->SetText("Num_2", formatText("/%d", needs));
}

// Unlike a line, a rune has a background, and a picture of its own for an empty slot.
void showRune(D_Canvas* cell, const T_EquipmentLvlInfo* row, bool gray) {
    showPosy(cell, row, gray);
    if (!row) cell->SetPicture("ItemImg", "ui/res/hero/runes_item_ept.png");
    cell->Show("BkgImg", row);
    cell->Find<D_Image>("BkgImg")->SetGray(gray);
}

// `row`: the rune of which several are needed; null: none is chosen.
void showEqualRunes(D_Canvas* canvas, const T_EquipmentLvlInfo* row) {
    // Cells beyond the number held are grey: with 2 runes, cells 1 and 2 are coloured, 3 and 4
    // grey. Without a chosen rune all four are empty and grey.
    const int has = row ? itemsHeld(row->Id) : 0;
    for (int i = 0; i < Slots; ++i)
        showRune(canvas->Find<D_Canvas>(formatText("ItemCanvas_%d", i + 1)), row, !row || i >= has);
}

void showRuneAndItem(D_Canvas* canvas, const T_EquipmentLvlInfo& row) {
    auto *rune = canvas->Find<D_Canvas>("ItemCanvas_1"), *item = canvas->Find<D_Canvas>("ItemCanvas_2");
    const int has = itemsHeld(row.Id);
    showRune(rune, &row, has < row.RuneNum);
    showNeed(rune, has, row.RuneNum);
    item->Find<D_ItemCanvas>("CanvasItem")
        ->SetItem(uint16_t(row.ItemId), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    showNeed(item, itemsHeld(row.ItemId), row.ItemCount);
}

}  // namespace

void RunesPage::attach(ComposeHeroPosyFrame& window) {
    // Has to run first, since it sets `m_making`, in which the controls below are looked up.
    WorkshopPage::attach(window);
    // `upgradeClick` plays a sound of its own.
    onTap(
        m_making->Find(m_places.button), &window, [this] { upgradeClick(); }, Silent);
    // Looks the rune up at the time of the tap, because the choice changes while the handler
    // stays.
    onTap(m_making->Find("Top_2.ItemCanvas_2"), &window, [this] {
        const T_EquipmentLvlInfo* row = rune(m_rune);
        if (!row || !row->ItemId) return;
        m_window->SetPopFrame(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, uint16_t(row->ItemId));
    });
}

// At least 1, because `_ReflashMaxNum_RunesUpgrade` divides by it and the table may hold 0.
int RunesPage::needed(const T_EquipmentLvlInfo& rune) const { return std::max(rune.RuneNum, 1); }

WorkshopPage::Rows RunesPage::_InitRuneUpgradeItemList() {
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetRunes(items);
    Rows rows;
    for (const ItemInfo& item : items) {
        const T_EquipmentLvlInfo* row =
            item.count && itemTables().GetItemDBInfo(item.id) ? rune(item.id) : nullptr;
        // Runes without a next level can't be improved, so they aren't offered.
        if (row && gearTables().nextGearLevel(row->Id)) rows.push_back(row);
    }
    sortReadyFirst(rows);
    return rows;
}

void RunesPage::_RunesSelPosyItem(uint16_t id) {
    // The cell may be older than the bag. If the rune is used up, the tap is ignored and the
    // earlier choice stays.
    if (!itemsHeld(id)) return;
    // A rune of the highest level clears the choice, so the left side becomes empty in addition to
    // the message.
    m_rune = gearTables().nextGearLevel(id) ? id : 0;
    if (!m_rune) say(TextIsBest);
    m_made.stop();
    _RunesInitInfo();
}

void RunesPage::_RunesInitInfo() {
    const T_EquipmentLvlInfo* next = gearTables().nextGearLevel(m_rune);
    // A rune without a better one is treated like no choice: empty grey slots, no lines, a price
    // of 0 and a disabled button.
    const T_EquipmentLvlInfo* row = next ? rune(m_rune) : nullptr;
    const bool needsItem = row && row->ItemId;
    m_making->Show(EqualRunes, !needsItem);
    m_making->Show(WithItem, needsItem);
    if (needsItem) {
        showRuneAndItem(m_making->Find<D_Canvas>(WithItem), *row);
        showRune(m_making->Find<D_Canvas>(ResultWithItem), next, false);
    } else {
        showEqualRunes(m_making->Find<D_Canvas>(EqualRunes), row);
        showRune(m_making->Find<D_Canvas>(ResultOfEqual), next, !row);
    }
    showLinks(row ? Slots : 0);
    // Any rune with a next level enables the button unless it is cooling down, even if runes, item
    // or ink are short. Those limits are checked on the tap.
    enableButton(row);
    showCost(row ? row->Essence : 0, GetMainPlayer()->GetRedEssence());
}

// Takes the smallest of several limits. With ink for 5, room for 4 and 7 runes of which 3 are
// needed each time, the result is 7 / 3 = 2. Ink and room are checked first, as they have
// messages; too few runes or items just give 0.
int RunesPage::_ReflashMaxNum_RunesUpgrade() const {
    const T_EquipmentLvlInfo *row = rune(m_rune), *next = gearTables().nextGearLevel(m_rune);
    if (!next) return 0;
    // Stands for "no limit by ink" if the upgrade costs none, which also avoids a division by 0.
    int most = INT32_MAX;
    if (row->Essence > 0) most = int(GetMainPlayer()->GetRedEssence() / uint32_t(row->Essence));
    if (!most) return refuse(Texts::CostsMore);
    // The room is what is left of one stack of the better rune: a stack of 99 with 97 held leaves
    // 2.
    if (const T_ItemInfo* item = itemTables().GetItemDBInfo(next->Id))
        most = std::min(most, item->StackNum - itemsHeld(next->Id));
    if (most <= 0) return refuse(Texts::NoRoomForBetter);
    most = std::min(most, itemsHeld(row->Id) / needed(*row));
    if (row->ItemId) most = std::min(most, itemsHeld(row->ItemId) / std::max(row->ItemCount, 1));
    return most;
}

void RunesPage::upgradeClick() {
    m_made.stop();
    const T_EquipmentLvlInfo* row = rune(m_rune);
    if (!row) return;
    AudioManager::Instance()->PlayEffect(WorkSound);
    const int most = _ReflashMaxNum_RunesUpgrade();
    // Uses the same condition as `_RunesInitInfo`, so the effect plays in the canvas that is
    // visible.
    D_Control* result = m_making->Find(row->ItemId ? ResultWithItem : ResultOfEqual);
    // May be called after the player has answered how many to make, or not at all if `most` is 0.
    makeUpTo(most, row->Essence, [this, result](int count) {
        // If the request isn't made, the button stays enabled and no effect is played, so the
        // player can try again.
        if (!RequestUpgradeRunes(m_rune, count)) return;
        coolDown();
        m_made.play(MadeEffect, result);
    });
}
