// Part of `ComposeHeroPosyFrame`: makes a better rune from several equal ones. Some also need an item.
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

using namespace engine;

namespace {

constexpr int Levels = 7, Slots = 4;
enum : uint32_t { TextTop = 44420 };

const std::string top = "RuneUpgradeCanvs.CanvsTop.", list = "RuneUpgradeCanvs.RunesListCanvs.";

const T_EquipmentLvlInfo* rune(uint16_t id) { return gearTables().GetRunesLvlInfoById(id); }

void showNeed(D_Canvas* cell, int has, int needs) {
    auto* number = cell->Find<D_Label>("Num_1");
    number->SetText(std::to_string(has));
    number->SetColor(has < needs ? Red : White);
    cell->SetText("Num_2", formatText("/%d", needs));
}

// Unlike a line, a rune has a background, and an empty slot shows no position in a verse.
void showRune(D_Canvas* cell, const T_EquipmentLvlInfo* row, bool gray) {
    showPosy(cell, row, gray);
    if (!row) cell->SetPicture("ItemImg", "ui/res/hero/runes_item_ept.png");
    cell->Show("BkgImg", row);
    cell->Find<D_Image>("BkgImg")->SetGray(gray);
}

}  // namespace

void ComposeHeroPosyFrame::initRunes() {
    filterBy(list, Levels, m_runeLevel, &ComposeHeroPosyFrame::_InitRuneUpgradeItemList);
    onClick(
        top + "UpgradeBtn", [this] { upgradeClick(); }, Silent);
    onClick(top + "Top_2.ItemCanvas_2", [this] {
        const T_EquipmentLvlInfo* row = rune(m_rune);
        if (!row || !row->ItemId) return;
        SetPopFrame(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, uint16_t(row->ItemId), 0, {});
    });
}

void ComposeHeroPosyFrame::_InitRuneUpgradeItemList() {
    showFilter(list, Levels, m_runeLevel);
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetRunes(items);
    Rows rows;
    for (const ItemInfo& item : items) {
        const T_EquipmentLvlInfo* row =
            item.count && itemTables().GetItemDBInfo(item.id) ? rune(item.id) : nullptr;
        if (row && nextLevel(row) && (!m_runeLevel || row->Lvl == m_runeLevel)) rows.push_back(row);
    }
    std::stable_sort(rows.begin(), rows.end(), [](const auto* a, const auto* b) {
        return std::pair(itemsHeld(a->Id) < a->RuneNum, a->Id) <
               std::pair(itemsHeld(b->Id) < b->RuneNum, b->Id);
    });
    fill(get<D_ListBox>(list + "ListBoxRunes"), rows, 0, &ComposeHeroPosyFrame::_RunesSelPosyItem);
}

void ComposeHeroPosyFrame::_RunesSelPosyItem(uint16_t id) {
    if (!itemsHeld(id)) return;
    m_rune = nextLevel(rune(id)) ? id : 0;
    if (!m_rune) say(TextTop);
    m_made.stop();
    _RunesInitInfo();
}

void ComposeHeroPosyFrame::_RunesInitInfo() {
    const T_EquipmentLvlInfo *row = rune(m_rune), *next = nextLevel(row);
    if (!next) row = nullptr;
    const bool needsThing = row && row->ItemId;
    show(top + "Top_1", !needsThing);
    show(top + "Top_2", needsThing);
    const int has = row ? itemsHeld(row->Id) : 0;
    if (needsThing) {
        auto* cells = get<D_Canvas>(top + "Top_2");
        showRune(cells->Find<D_Canvas>("ItemCanvas_1"), row, has < row->RuneNum);
        showNeed(cells->Find<D_Canvas>("ItemCanvas_1"), has, row->RuneNum);
        cells->Find<D_ItemCanvas>("ItemCanvas_2.CanvasItem")
            ->SetItem(uint16_t(row->ItemId), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
        showNeed(cells->Find<D_Canvas>("ItemCanvas_2"), itemsHeld(row->ItemId), row->ItemCount);
        showRune(cells->Find<D_Canvas>("ItemCanvas_3"), next, false);
    } else {
        for (int i = 0; i < Slots; ++i)
            showRune(get<D_Canvas>(top + formatText("Top_1.ItemCanvas_%d", i + 1)), row, !row || i >= has);
        showRune(get<D_Canvas>(top + "Top_1.ItemCanvas_5"), next, !row);
    }
    showLines(top, Slots, row ? Slots : 0);
    enable(top + "UpgradeBtn", row && !isCooling(top + "UpgradeBtn"));
    auto* price = get<D_Label>(top + "UpgradeBtn.NumLabel");
    price->SetText(std::to_string(row ? row->Essence : 0));
    price->SetColor(row && int64_t(GetMainPlayer()->GetRedEssence()) < row->Essence ? Red : White);
}

int ComposeHeroPosyFrame::_ReflashMaxNum_RunesUpgrade(bool tell) const {
    const auto refuse = [=](uint32_t why) { return tell ? say(why) : void(), 0; };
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

void ComposeHeroPosyFrame::upgradeClick() {
    m_made.stop();
    const T_EquipmentLvlInfo* row = rune(m_rune);
    if (!row) return;
    AudioManager::Instance()->PlayEffect(WorkSound);
    const int most = _ReflashMaxNum_RunesUpgrade(true);
    const auto make =
        [this, result = top + (row->ItemId ? "Top_2.ItemCanvas_3" : "Top_1.ItemCanvas_5")](int count) {
            if (!RequestUpgradeRunes(m_rune, count)) return;
            coolDown(top + "UpgradeBtn", &ComposeHeroPosyFrame::_RunesInitInfo);
            m_made.play(MadeEffect, get(result));
        };
    if (most == 1) return make(1);
    if (most > 1) askHowMany(most, row->Essence, make);
}
