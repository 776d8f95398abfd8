// The workshop's page on which four equal lines become a better one.
#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Runes/PosyCells.h"

namespace {

constexpr int Result = 5;  // the cell of the better line
constexpr uint32_t TextIsBest = 44373;

}  // namespace

void LinesPage::attach(ComposeHeroPosyFrame& window) {
    WorkshopPage::attach(window);
    // `composeClick` plays a sound of its own.
    onTap(
        m_making->Find(m_places.button), &window, [this] { composeClick(); }, Silent);
}

int LinesPage::needed(const T_EquipmentLvlInfo&) const { return LinesForBetterOne; }

WorkshopPage::Rows LinesPage::_initPosyItemList() {
    Rows rows = linesInBag();
    std::erase_if(rows, [this](const auto* row) { return row->Lvl > m_places.levels; });
    sortReadyFirst(rows);
    return rows;
}

void LinesPage::_selPosyItem(uint16_t id) {
    m_line = id;
    m_made.stop();
    _PosyInitInfo();
}

const T_EquipmentLvlInfo* LinesPage::composed() const {
    return itemsHeld(m_line) < LinesForBetterOne ? nullptr : gearTables().nextGearLevel(m_line);
}

void LinesPage::_PosyInitInfo() {
    const T_EquipmentLvlInfo *row = gearTables().GetEquipmentLvlInfo(m_line), *result = composed();
    const int filled = row ? std::min(itemsHeld(m_line), LinesForBetterOne) : 0;
    for (int i = 1; i <= LinesForBetterOne; ++i) showPosy(cell(i), i <= filled ? row : nullptr);
    showPosy(cell(Result), result);
    showLinks(result ? LinesForBetterOne : filled - 1);
    enableButton(result);
    showCost(result ? result->Essence : 0, GetMainPlayer()->GetRedEssence());
}

int LinesPage::_ReflashMaxNum_PosyUpgrade() const {
    const T_EquipmentLvlInfo* result = composed();
    if (!result) return refuse(TextIsBest);  // if lines are missing, the button is disabled
    int most = itemsHeld(m_line) / LinesForBetterOne;
    if (result->Essence > 0)
        most = std::min(most, int(GetMainPlayer()->GetRedEssence() / uint32_t(result->Essence)));
    if (!most) return refuse(Texts::CostsMore);
    if (const T_ItemInfo* item = itemTables().GetItemDBInfo(result->Id))
        most = std::min(most, item->StackNum - itemsHeld(result->Id));
    return most > 0 ? most : refuse(Texts::NoRoomForBetter);
}

void LinesPage::composeClick() {
    m_made.stop();
    AudioManager::Instance()->PlayEffect(WorkSound);
    const int most = _ReflashMaxNum_PosyUpgrade();
    if (!most) return;
    makeUpTo(most, composed()->Essence, [this](int count) {
        if (!RequestComposeHeroPosy(m_line, count)) return;
        coolDown();
        m_made.play(MadeEffect, cell(Result));
    });
}
