// The workshop's page on which a rune is made from the lines of a whole verse.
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

using engine::formatText;

namespace {

constexpr int Slots = 4;   // cells for the lines of a verse
constexpr int Result = 5;  // the cell of the rune
enum : uint32_t { TextLevels = 123, TextVerseBecomesRune = 34982 };

// If the rune can reach higher levels than its lines, shows the levels of both.
void showLevels(D_Canvas* pop, const T_EquipmentLvlInfo& rune) {
    const auto lineId = uint16_t(rune.FormulaID.front());
    const T_EquipmentLvlInfo* line = gearTables().GetEquipmentLvlInfo(lineId);
    const T_EquipmentInfo *lines = gearTables().GetEquipmentFamily(lineId),
                          *runes = gearTables().GetEquipmentFamily(rune.Id);
    const bool reachesMore = line && lines && runes && lines->Levels.size() < runes->Levels.size();
    pop->Show("CanvasLvl", reachesMore);
    if (!reachesMore) return;
    pop->SetText("CanvasLvl.OldLvl",
                 formatText(GetTextInfo(TextLevels), int(line->Lvl), int(lines->Levels.size())));
    pop->SetText("CanvasLvl.NewLvl",
                 formatText(GetTextInfo(TextLevels), int(rune.Lvl), int(runes->Levels.size())));
}

}  // namespace

void ExchangePage::attach(ComposeHeroPosyFrame& window) {
    WorkshopPage::attach(window);
    onTap(m_making->Find(m_places.button), &window, [this] { exchangeClick(); });
    m_pop.attach(&window, "PopCanvs_Exchange", "ShadeBg");
    m_count.init(&window, m_pop.canvas()->Find<D_Canvas>("CanvasMain.CanvasMore"), [] {});
    constexpr int more = 10, less = 5;
    m_count.setHoldStep(more, less);
    onTap(
        m_pop.canvas()->Find("CanvasMain.OkCanvs"), &window, [this] { exchange(); }, Silent);
}

WorkshopPage::Rows ExchangePage::owned() { return linesInBag(); }

// Chooses the first rune whose formula contains this line.
void ExchangePage::_ExchangeSelPosyItem(uint16_t id) {
    if (!itemsHeld(id)) return;
    gearTables().GetRunesLvlInfoById(0);  // loads the table
    for (const T_EquipmentInfo& family : gearTables().runes())
        for (const T_EquipmentLvlInfo& row : family.Levels) {
            if (!std::ranges::count(row.FormulaID, id)) continue;
            m_rune = row.Id;
            m_made.stop();
            m_pop.hide();
            return _ExchangeInitInfo();
        }
    say(TextVerseBecomesRune);
}

void ExchangePage::_ExchangeInitInfo() {
    const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(m_rune);
    const std::vector<int32_t> formula = row ? row->FormulaID : std::vector<int32_t>();
    const bool hasAllLines =
        !formula.empty() && std::ranges::all_of(formula, [](int32_t id) { return itemsHeld(id) > 0; });
    for (int i = 0; i < Slots; ++i) {
        const int id = size_t(i) < formula.size() ? formula[size_t(i)] : 0;
        showPosy(cell(i + 1), gearTables().GetEquipmentLvlInfo(uint16_t(id)), !itemsHeld(id));
    }
    D_Canvas* result = cell(Result);
    showPosy(result, row, !hasAllLines);
    if (!row) result->SetPicture("ItemImg", "ui/res/hero/runes_item_ept.png");
    result->Find<D_Image>("BkgImg")->SetGray(!hasAllLines);
    showLinks(hasAllLines ? Slots : 0);
    enableButton(hasAllLines);
}

int ExchangePage::_ReflashMaxNum_Exchange() const {
    const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(m_rune);
    const T_ItemInfo* item = row ? itemTables().GetItemDBInfo(m_rune) : nullptr;
    if (!row || row->FormulaID.empty()) return 0;
    // The bag holds no more than one stack of a rune.
    int most = item ? item->StackNum - itemsHeld(m_rune) : INT32_MAX;
    // A formula can contain the same line twice.
    for (int32_t id : row->FormulaID)
        most = std::min(most, itemsHeld(id) / int(std::ranges::count(row->FormulaID, id)));
    return std::max(most, 0);
}

bool ExchangePage::hasRoomForRune() const {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_rune);
    if (!item || itemsHeld(m_rune) < item->StackNum) return true;
    say(Texts::NoRoomForBetter);
    return false;
}

void ExchangePage::exchangeClick() {
    if (m_rune && hasRoomForRune() && _ReflashMaxNum_Exchange() > 0) _ShowExchangeInfoPop();
}

void ExchangePage::_ShowExchangeInfoPop() {
    const T_EquipmentLvlInfo& rune = *gearTables().GetRunesLvlInfoById(m_rune);
    int attack = 0, hp = 0;  // sums of the lines' values
    for (int32_t id : rune.FormulaID)
        if (const T_EquipmentLvlInfo* line = gearTables().GetEquipmentLvlInfo(uint16_t(id))) {
            attack += line->Attack;
            hp += line->Hp;
        }
    auto* pop = m_pop.canvas()->Find<D_Canvas>("CanvasMain");
    pop->SetText("AttackCanvas.Label", formatText("+%d", attack));
    pop->SetText("HpCanvas.Label", formatText("+%d", hp));
    pop->SetText("AttackLabel", formatText("+%d", rune.Attack));
    pop->SetText("HpLabel", formatText("+%d", rune.Hp));
    showLevels(pop, rune);
    m_pop.show();
    m_count.start(_ReflashMaxNum_Exchange());
}

void ExchangePage::exchange() {
    m_made.stop();
    m_pop.hide();
    const T_EquipmentLvlInfo* row = gearTables().GetRunesLvlInfoById(m_rune);
    if (!row || !hasRoomForRune()) return;
    AudioManager::Instance()->PlayEffect(WorkSound);
    if (!RequestExchangeRunes(row->FormulaID, m_count.count())) return;
    coolDown();
    m_made.play(MadeEffect, cell(Result));
}
