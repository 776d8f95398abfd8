// Part of `ComposeHeroPosyFrame`: makes a rune from the lines of a whole verse.
#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Slots = 4;
enum : uint32_t { TextLevels = 123, TextWholeVerse = 34982 };

const std::string top = "MeltingMainCanvs.CanvsTop_Exchange.", pop = "PopCanvs_Exchange.CanvasMain.";

}  // namespace

void ComposeHeroPosyFrame::initExchange() {
    onClick(top + "ComposeCanvs", [this] { exchangeClick(); });
    m_exchangePop.attach(this, "PopCanvs_Exchange", "ShadeBg");
    m_exchangeCount.init(this, get<D_Canvas>(pop + "CanvasMore"), [] {});
    m_exchangeCount.setHoldStep(10, 5);
    onClick(
        pop + "OkCanvs", [this] { exchange(); }, Silent);
}

// Chooses the first rune whose formula contains this line.
void ComposeHeroPosyFrame::_ExchangeSelPosyItem(uint16_t id) {
    if (!itemsHeld(id)) return;
    gearTables().GetRunesLvlInfoById(0);  // loads the table
    for (const T_EquipmentInfo& family : gearTables().runes())
        for (const T_EquipmentLvlInfo& row : family.Levels) {
            if (!std::ranges::count(row.FormulaID, id)) continue;
            m_exchange = row.Id;
            m_made.stop();
            m_exchangePop.hide();
            return _ExchangeInitInfo();
        }
    say(TextWholeVerse);
}

void ComposeHeroPosyFrame::_ExchangeInitInfo() {
    const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(m_exchange);
    const std::vector<int32_t> formula = row ? row->FormulaID : std::vector<int32_t>();
    const bool all =
        !formula.empty() && std::ranges::all_of(formula, [](int32_t id) { return itemsHeld(id) > 0; });
    for (int i = 0; i < Slots; ++i) {
        const int id = size_t(i) < formula.size() ? formula[size_t(i)] : 0;
        showPosy(get<D_Canvas>(top + formatText("ItemCanvas_%d", i + 1)),
                 gearTables().GetEquipmentLvlInfo(uint16_t(id)), !itemsHeld(id));
    }
    auto* result = get<D_Canvas>(top + "ItemCanvas_5");
    showPosy(result, row, !all);
    if (!row) result->SetPicture("ItemImg", "ui/res/hero/runes_item_ept.png");
    result->Find<D_Image>("BkgImg")->SetGray(!all);
    showLines(top, Slots, all ? Slots : 0);
    enable(top + "ComposeCanvs", all && !isCooling(top + "ComposeCanvs"));
}

int ComposeHeroPosyFrame::_ReflashMaxNum_Exchange() const {
    const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(m_exchange);
    const T_ItemInfo* item = row ? itemTables().GetItemDBInfo(m_exchange) : nullptr;
    if (!row || row->FormulaID.empty()) return 0;
    int most = item ? item->StackNum - itemsHeld(m_exchange) : INT32_MAX;
    // A formula can contain the same line twice.
    for (int32_t id : row->FormulaID)
        most = std::min(most, itemsHeld(id) / int(std::ranges::count(row->FormulaID, id)));
    return std::max(most, 0);
}

bool ComposeHeroPosyFrame::hasRoomForRune() const {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_exchange);
    if (!item || itemsHeld(m_exchange) < item->StackNum) return true;
    say(Texts::NoRoomForBetter);
    return false;
}

void ComposeHeroPosyFrame::exchangeClick() {
    if (m_exchange && hasRoomForRune() && _ReflashMaxNum_Exchange() > 0) _ShowExchangeInfoPop();
}

void ComposeHeroPosyFrame::_ShowExchangeInfoPop() {
    const T_EquipmentLvlInfo& row = *gearTables().GetRunesLvlInfoById(m_exchange);
    int attack = 0, hp = 0;
    for (int32_t id : row.FormulaID)
        if (const T_EquipmentLvlInfo* line = gearTables().GetEquipmentLvlInfo(uint16_t(id)))
            attack += line->Attack, hp += line->Hp;
    setText(pop + "AttackCanvas.Label", formatText("+%d", attack));
    setText(pop + "HpCanvas.Label", formatText("+%d", hp));
    setText(pop + "AttackLabel", formatText("+%d", row.Attack));
    setText(pop + "HpLabel", formatText("+%d", row.Hp));

    // If the rune can reach higher levels than the lines, shows the levels of both.
    const auto firstId = uint16_t(row.FormulaID.front());
    const T_EquipmentLvlInfo* first = gearTables().GetEquipmentLvlInfo(firstId);
    const T_EquipmentInfo *lines = gearTables().GetEquipmentFamily(firstId),
                          *runes = gearTables().GetEquipmentFamily(row.Id);
    const bool further = first && lines && runes && lines->Levels.size() < runes->Levels.size();
    show(pop + "CanvasLvl", further);
    if (further) {
        setText(pop + "CanvasLvl.OldLvl",
                formatText(GetTextInfo(TextLevels), int(first->Lvl), int(lines->Levels.size())));
        setText(pop + "CanvasLvl.NewLvl",
                formatText(GetTextInfo(TextLevels), int(row.Lvl), int(runes->Levels.size())));
    }
    m_exchangePop.show();
    m_exchangeCount.start(_ReflashMaxNum_Exchange());
}

void ComposeHeroPosyFrame::exchange() {
    m_made.stop();
    m_exchangePop.hide();
    const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(m_exchange);
    if (!row || !hasRoomForRune()) return;
    AudioManager::Instance()->PlayEffect(WorkSound);
    if (!RequestExchangeRunes(row->FormulaID, m_exchangeCount.count())) return;
    coolDown(top + "ComposeCanvs", &ComposeHeroPosyFrame::_ExchangeInitInfo);
    m_made.play(MadeEffect, get(top + "ItemCanvas_5"));
}
