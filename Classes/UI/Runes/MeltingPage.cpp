// The workshop's page on which two lines of one level are melted into a random one of that level.
#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int GoodLevel = 3;  // from this level on, the player is asked before lines are melted
constexpr int Result = 3;     // the cell of the new line
enum : uint32_t { TextMade = 34407, TextSameLevel = 34408, TextNoRoomToMelt = 34409 };

const T_EquipmentLvlInfo* lineOf(uint16_t id) { return gearTables().GetEquipmentLvlInfo(id); }
int levelOf(uint16_t id) { return lineOf(id) ? lineOf(id)->Lvl : 0; }

}  // namespace

void MeltingPage::attach(ComposeHeroPosyFrame& window) {
    WorkshopPage::attach(window);
    for (size_t i = 0; i < m_lines.size(); ++i)
        onTap(cell(int(i) + 1), &window, [this, i] {
            m_lines[i] = 0;
            _MeltinginitInfo();
        });
    onTap(m_making->Find(m_places.button), &window, [this] { meltClick(); });
}

WorkshopPage::Rows MeltingPage::_InitMeltingPosyItemList() {
    const Rows rows = linesInBag();
    m_fullLevels.clear();
    for (const T_EquipmentLvlInfo* row : rows)
        if (itemsHeld(row->Id) >= itemTables().GetItemDBInfo(row->Id)->StackNum)
            m_fullLevels.insert(row->Lvl);
    return rows;
}

// If two lines are already chosen, the tapped line replaces the second.
void MeltingPage::_MeltingselPosyItem(uint16_t id) {
    if (!itemsHeld(id)) return;
    const uint16_t other = anyChosen();
    if (!other && m_fullLevels.contains(levelOf(id))) return say(TextNoRoomToMelt);
    if (other && levelOf(id) != levelOf(other))
        return say(formatText(GetTextInfo(TextSameLevel), levelOf(other)));
    if (id == other && itemsHeld(id) < 2) return;
    auto& [first, second] = m_lines;
    (first ? second : first) = id;
    m_made.stop();
    _MeltinginitInfo();
}

void MeltingPage::_MeltinginitInfo() {
    const auto [first, second] = m_lines;
    const bool isComplete = first && second;
    showPosy(cell(1), lineOf(first));
    showPosy(cell(2), lineOf(second));
    const int price =
        anyChosen() ? StaticDB::Instance()->GetHeroPosyMeltingBlueEssence(levelOf(anyChosen())) : 0;
    const int64_t ink = GetMainPlayer()->GetBlueEssence();
    showCost(price, ink);
    _MeltingShowNewPosy(isComplete ? Unknown : Nothing);
    enableButton(isComplete && ink >= price);
}

void MeltingPage::_MeltingShowNewPosy(int id) {
    const T_EquipmentLvlInfo* made = id > 0 ? lineOf(uint16_t(id)) : nullptr;
    showPosy(cell(Result), made);
    showLinks(id == Unknown ? 2 : 0);
    if (id == Unknown) cell(Result)->SetPicture("ItemImg", "icon/Posy/000.png");
    if (!made) return;
    m_made.play(MadeEffect, cell(Result));
    const T_EquipmentInfo* family = gearTables().GetEquipmentFamily(made->Id);
    say(formatText(GetTextInfo(TextMade), GetTextInfo(uint32_t(family->NameID))));
}

// --- Melting

void MeltingPage::meltClick() {
    const auto [first, second] = m_lines;
    m_made.stop();
    if (!first || !second) return;
    // Only the first line is checked. It has to stay so, as all devices do the same.
    if (const int error = playerItemUse->CheckUseItemValid(first))
        return playerItemUse->AlertUseItemError(error, m_window);
    m_asked = m_lines;
    if (levelOf(first) >= GoodLevel) return AlertFrame::Instance()->Show(AlertMeltGood, {}, m_window);
    melt();
}

void MeltingPage::melt() {
    RequestMeltingHeroPosy(m_asked[0], m_asked[1]);
    coolDown();
}

void MeltingPage::agreed() {
    if (m_asked[0] && m_asked[1]) melt();
}

void MeltingPage::restoreChoice() {
    m_lines = m_asked;
    m_choiceIsOld = false;
}

void MeltingPage::showMade(uint16_t line) {
    m_choiceIsOld = false;
    fillList();
    _MeltinginitInfo();
    _MeltingShowNewPosy(line);
}
