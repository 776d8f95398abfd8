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
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int Slots = 4;  // cells for equal runes
enum : uint32_t { TextTop = 44420 };

// The canvas for runes that are made from equal runes alone, and the one for runes that also take an item.
constexpr const char *Equal = "Top_1", *WithItem = "Top_2";

const T_EquipmentLvlInfo* rune(uint16_t id) { return gearTables().GetRunesLvlInfoById(id); }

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

}  // namespace

void RunesPage::attach(ComposeHeroPosyFrame& window) {
    WorkshopPage::attach(window);
    onTap(
        m_making->Find(m_places.button), &window, [this] { upgradeClick(); }, Silent);
    onTap(m_making->Find("Top_2.ItemCanvas_2"), &window, [this] {
        const T_EquipmentLvlInfo* row = rune(m_rune);
        if (!row || !row->ItemId) return;
        m_window->SetPopFrame(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, uint16_t(row->ItemId));
    });
}

int RunesPage::needed(const T_EquipmentLvlInfo& rune) const { return std::max(rune.RuneNum, 1); }

WorkshopPage::Rows RunesPage::owned() {
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetRunes(items);
    Rows rows;
    for (const ItemInfo& item : items) {
        const T_EquipmentLvlInfo* row =
            item.count && itemTables().GetItemDBInfo(item.id) ? rune(item.id) : nullptr;
        if (row && nextLevel(row)) rows.push_back(row);
    }
    sortReadyFirst(rows);
    return rows;
}

void RunesPage::choose(uint16_t id) {
    if (!itemsHeld(id)) return;
    m_rune = nextLevel(rune(id)) ? id : 0;
    if (!m_rune) say(TextTop);
    m_made.stop();
    showMaking();
}

void RunesPage::showMaking() {
    const T_EquipmentLvlInfo *row = rune(m_rune), *next = nextLevel(row);
    if (!next) row = nullptr;
    const bool needsThing = row && row->ItemId;
    m_making->Show(Equal, !needsThing);
    m_making->Show(WithItem, needsThing);
    const int has = row ? itemsHeld(row->Id) : 0;
    auto* cells = m_making->Find<D_Canvas>(needsThing ? WithItem : Equal);
    if (needsThing) {
        showRune(cells->Find<D_Canvas>("ItemCanvas_1"), row, has < row->RuneNum);
        showNeed(cells->Find<D_Canvas>("ItemCanvas_1"), has, row->RuneNum);
        cells->Find<D_ItemCanvas>("ItemCanvas_2.CanvasItem")
            ->SetItem(uint16_t(row->ItemId), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
        showNeed(cells->Find<D_Canvas>("ItemCanvas_2"), itemsHeld(row->ItemId), row->ItemCount);
        showRune(cells->Find<D_Canvas>("ItemCanvas_3"), next, false);
    } else {
        for (int i = 0; i < Slots; ++i)
            showRune(cells->Find<D_Canvas>(formatText("ItemCanvas_%d", i + 1)), row, !row || i >= has);
        showRune(cells->Find<D_Canvas>("ItemCanvas_5"), next, !row);
    }
    showLinks(row ? Slots : 0);
    enableButton(row);
    showCost(row ? row->Essence : 0, GetMainPlayer()->GetRedEssence());
}

// Returns how many runes can be made from the player's runes, items and ink, and fit into the bag. If ink or
// room is missing, says so.
int RunesPage::_ReflashMaxNum_RunesUpgrade() const {
    const auto refuse = [](uint32_t why) {
        say(why);
        return 0;
    };
    const T_EquipmentLvlInfo *row = rune(m_rune), *next = nextLevel(row);
    if (!next) return 0;
    int most = INT32_MAX;
    if (row->Essence > 0) most = int(GetMainPlayer()->GetRedEssence() / uint32_t(row->Essence));
    if (!most) return refuse(Texts::CostsMore);
    if (const T_ItemInfo* item = itemTables().GetItemDBInfo(next->Id))
        most = std::min(most, item->StackNum - itemsHeld(next->Id));
    if (most <= 0) return refuse(Texts::NoRoomForBetter);
    most = std::min(most, itemsHeld(row->Id) / std::max(row->RuneNum, 1));
    if (row->ItemId) most = std::min(most, itemsHeld(row->ItemId) / std::max(row->ItemCount, 1));
    return most;
}

void RunesPage::upgradeClick() {
    m_made.stop();
    const T_EquipmentLvlInfo* row = rune(m_rune);
    if (!row) return;
    AudioManager::Instance()->PlayEffect(WorkSound);
    const int most = _ReflashMaxNum_RunesUpgrade();
    D_Control* result = m_making->Find(row->ItemId ? "Top_2.ItemCanvas_3" : "Top_1.ItemCanvas_5");
    const auto make = [this, result](int count) {
        if (!RequestUpgradeRunes(m_rune, count)) return;
        coolDown();
        m_made.play(MadeEffect, result);
    };
    if (most == 1) return make(1);
    if (most > 1) m_window->askHowMany(most, row->Essence, make);
}
