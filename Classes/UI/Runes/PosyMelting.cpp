// Part of `ComposeHeroPosyFrame`: melts two lines of one level into a random one of that level.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Levels = 5, GoodLevel = 3;  // from `GoodLevel` on, the player is asked before lines are melted
constexpr int Unknown = 0, Nothing = -1;  // in place of the new line
enum : uint32_t { TextMade = 34407, TextSameLevel = 34408, TextFull = 34409 };

const std::string top = "MeltingMainCanvs.CanvsTop.", list = "MeltingMainCanvs.PosyListCanvs.";

const T_EquipmentLvlInfo* line(uint16_t id) { return gearTables().GetEquipmentLvlInfo(id); }
int levelOf(uint16_t id) { return line(id) ? line(id)->Lvl : 0; }

}  // namespace

void ComposeHeroPosyFrame::initMelting() {
    for (int i = 0; i <= Levels; ++i)
        onClick(list + formatText("LvlCanvas_%d", i), [this, i] {
            (m_tab == ComposeTabExchange ? m_exchangeLevel : m_meltLevel) = i;
            _InitMeltingPosyItemList();
        });
    for (size_t i = 0; i < m_melt.size(); ++i)
        onClick(top + formatText("ItemCanvas_%d", int(i) + 1), [this, i] {
            m_melt[i] = 0;
            _MeltinginitInfo();
        });
    onClick(top + "ComposeCanvs", [this] { meltClick(); });
}

void ComposeHeroPosyFrame::_InitMeltingPosyItemList() {
    const int level = m_tab == ComposeTabExchange ? m_exchangeLevel : m_meltLevel;
    showFilter(list, Levels, level);
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetItemByTypeID(InscriptionGroup, items);
    Rows rows;
    m_fullLevels.clear();
    for (const ItemInfo& item : items) {
        const T_EquipmentLvlInfo* row = item.count ? line(item.id) : nullptr;
        const T_ItemInfo* kind = row ? itemTables().GetItemDBInfo(item.id) : nullptr;
        if (!kind) continue;
        if (item.count >= kind->StackNum) m_fullLevels.insert(row->Lvl);
        if (!level || row->Lvl == level) rows.push_back(row);
    }
    fill(get<D_ListBox>(list + "ListBoxPosy"), rows, 1,
         m_tab == ComposeTabExchange ? &ComposeHeroPosyFrame::_ExchangeSelPosyItem
                                     : &ComposeHeroPosyFrame::_MeltingselPosyItem);
}

void ComposeHeroPosyFrame::_MeltingselPosyItem(uint16_t id) {
    if (!itemsHeld(id)) return;
    auto& [a, b] = m_melt;
    const uint16_t other = a ? a : b;
    if (!other && m_fullLevels.contains(levelOf(id))) return say(TextFull);
    if (other && levelOf(id) != levelOf(other))
        return say(formatText(GetTextInfo(TextSameLevel), levelOf(other)));
    if (id == other && itemsHeld(id) < 2) return;
    (a ? b : a) = id;
    m_made.stop();
    _MeltinginitInfo();
}

void ComposeHeroPosyFrame::_MeltinginitInfo() {
    const auto [a, b] = m_melt;
    showPosy(get<D_Canvas>(top + "ItemCanvas_1"), line(a));
    showPosy(get<D_Canvas>(top + "ItemCanvas_2"), line(b));
    const uint16_t any = a ? a : b;
    const int price = any ? StaticDB::Instance()->GetHeroPosyMeltingBlueEssence(levelOf(any)) : 0;
    const bool affordable = int64_t(GetMainPlayer()->GetBlueEssence()) >= price, both = a && b;
    auto* label = get<D_Label>(top + "ComposeCanvs.NumLabel");
    label->SetText(std::to_string(price));
    label->SetColor(affordable ? White : Red);
    _MeltingShowNewPosy(both ? Unknown : Nothing);
    enable(top + "ComposeCanvs", both && affordable && !isCooling(top + "ComposeCanvs"));
}

void ComposeHeroPosyFrame::_MeltingShowNewPosy(int id) {
    auto* cell = get<D_Canvas>(top + "ItemCanvas_3");
    const T_EquipmentLvlInfo* made = id > 0 ? line(uint16_t(id)) : nullptr;
    showPosy(cell, made);
    showLines(top, 2, id == Unknown ? 2 : 0);
    if (id == Unknown) cell->SetPicture("ItemImg", "icon/Posy/000.png");
    if (!made) return;
    m_made.play(MadeEffect, cell);
    const T_EquipmentInfo* family = gearTables().GetEquipmentFamily(made->Id);
    say(formatText(GetTextInfo(TextMade), GetTextInfo(uint32_t(family->NameID))));
}

void ComposeHeroPosyFrame::meltClick() {
    const auto [a, b] = m_melt;
    m_made.stop();
    if (!a || !b) return;
    if (const int error = playerItemUse->CheckUseItemValid(a))
        return playerItemUse->AlertUseItemError(error, this);
    m_asked = m_melt;
    if (levelOf(a) >= GoodLevel) return AlertFrame::Instance()->Show(AlertMeltGood, {}, this);
    melt();
}

void ComposeHeroPosyFrame::melt() {
    RequestMeltingHeroPosy(m_asked[0], m_asked[1]);
    coolDown(top + "ComposeCanvs", &ComposeHeroPosyFrame::_MeltinginitInfo);
}

void ComposeHeroPosyFrame::MeltingAgreed() {
    if (m_asked[0] && m_asked[1]) melt();
}

void ComposeHeroPosyFrame::MeltingSetSelectedItem() {
    if (!layout()) return;
    m_melt = m_asked;
    m_dirty[ComposeTabMelting] = false;
    if (IsShow()) showTab();
}

void ComposeHeroPosyFrame::MeltingRefresh(uint16_t made) {
    m_melt = m_asked = {};
    if (!IsShow()) return;
    _SetRefresh();
    m_dirty[ComposeTabMelting] = false;
    if (m_tab != ComposeTabMelting) return showTab();
    _InitMeltingPosyItemList();
    _MeltinginitInfo();
    _MeltingShowNewPosy(made);
}
