// Part of `HeroPosyPage`: gives a hero lines and runes, takes them back, and raises his versecraft.
#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/GearUpgrade.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Runes/HeroPosyPage.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextNeedsStars = 44372, TextNeedsLevel = 44374, TextBagFull = 44378 };

struct PopButton {
    const char* name;
    bool shown;
};

// Places the shown buttons side by side in the middle of the pop-up, and hides the others.
void placeButtons(D_Canvas* pop, std::initializer_list<PopButton> buttons) {
    constexpr float distance = 1.12f;  // from a button to the next one, in widths of a button
    // All buttons are equally wide.
    const float width = pop->Find(buttons.begin()->name)->getContentSize().width, step = width * distance;
    const auto count = std::ranges::count(buttons, true, &PopButton::shown);
    float x = (pop->getContentSize().width - step * float(count) + step - width) / 2;
    for (auto [name, shown] : buttons) {
        D_Control* button = pop->Find(name);
        button->setVisible(shown);
        if (!shown) continue;
        button->setPositionX(xFromStart(button, x));
        x += step;
    }
}

// Returns a line in the bag of the same verse and level as `other`; null if there is none.
const T_EquipmentLvlInfo* lineInBag(const T_EquipmentLvlInfo& other, int position) {
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetItemByTypeID(InscriptionGroup, items);
    for (const ItemInfo& item : items) {
        const T_EquipmentLvlInfo* line = item.count ? gearTables().GetEquipmentLvlInfo(item.id) : nullptr;
        if (line && line->Position == position && line->Icon == other.Icon && line->Lvl == other.Lvl)
            return line;
    }
    return nullptr;
}

}  // namespace

void HeroPosyPage::_showPosyItemInfo(uint16_t item) {
    const T_EquipmentLvlInfo* row = gearTables().GetConsumeItemInfo(item);
    const T_EquipmentInfo* family = row ? gearTables().GetEquipmentFamily(item) : nullptr;
    if (!family) return;
    m_item = item;
    D_Canvas* pop = m_info.canvas();
    pop->SetText("TitleLabel", uint32_t(family->NameID));
    showPosy(pop->Find<D_Canvas>("CanvasMain.ItemCanvs_1"), row);
    pop->SetText("CanvasMain.AttackCanvas.Label", std::to_string(row->Attack));
    pop->SetText("CanvasMain.HpCanvas.Label", std::to_string(row->Hp));
    pop->SetText("CanvasMain.LabelTip", teaches(*row));
    const bool carried = hero()->HasPosysById(item);
    placeButtons(pop, {{"UnInlayCanvs", carried},
                       {"ChangeCanvs", carried},
                       {"InlayCanvs", !carried},
                       {"UpgradeCanvs", !carried && canUpgradeGear(item)}});
    showList(false);
    m_info.show();
}

bool HeroPosyPage::canTakeBack(uint16_t item) {
    const T_ItemInfo* row = itemTables().GetItemDBInfo(item);
    return !item || (row && CItemMgr::Instance()->GetItemNumByID(item) < row->StackNum);
}

bool HeroPosyPage::_checkUninlay(uint16_t item) {
    const bool fits = canTakeBack(item);
    if (!fits) say(TextBagFull);
    return fits;
}

// --- Changing the hero's lines and rune

void HeroPosyPage::inlay() {
    const Hero* hero = this->hero();
    const T_EquipmentLvlInfo* row = gearTables().GetConsumeItemInfo(m_item);
    const T_InscriptionLvlInfo* level = hero ? levelOf(*hero) : nullptr;
    if (!row || !level || m_slot == NoSlot) return;
    if (level->LvlMax < row->Lvl) {
        const T_InscriptionLvlInfo* needed = gearTables().GetInscriptionLvlInfoByLvlMax(row->Lvl);
        if (needed) say(formatText(GetTextInfo(TextNeedsLevel), int(needed->Lvl)));
        return;
    }
    const bool hadLines = hero->HasPosys() == LinesWritten;
    const std::vector<uint16_t> replaced = replacedBy(*hero);
    if (!std::ranges::all_of(replaced, _checkUninlay)) return;
    m_info.hide();
    RequestInlayHeroPosy(replaced.empty() ? InlayIntoEmpty : InlayInPlace, int32_t(m_hero), m_item,
                         positionOf(m_slot));
    if (m_tab == Lines && !hadLines) inlayRestOf(*row);
}

// Returns the items that the new one replaces: the line in its slot, or if the hero has a rune or gets one,
// all that he has.
std::vector<uint16_t> HeroPosyPage::replacedBy(const Hero& hero) const {
    const HeroPosys written = hero.HasPosys();
    if (written == NothingWritten) return {};
    if (written == RuneWritten || m_tab == Rune) return {hero.GetPosys().begin(), hero.GetPosys().end()};
    const uint16_t line = hero.GetPosyIdByIndex(uint8_t(m_slot));
    return line ? std::vector{line} : std::vector<uint16_t>();
}

void HeroPosyPage::inlayRestOf(const T_EquipmentLvlInfo& first) {
    std::vector<const T_EquipmentLvlInfo*> others;
    for (int slot = 0; slot < Slots; ++slot) {
        if (slot == m_slot) continue;
        const T_EquipmentLvlInfo* line = lineInBag(first, positionOf(slot));
        if (!line) return;
        others.push_back(line);
    }
    for (const T_EquipmentLvlInfo* line : others)
        RequestInlayHeroPosy(InlayIntoEmpty, int32_t(m_hero), line->Id, line->Position);
}

void HeroPosyPage::remove(int slot) {
    const uint16_t item = itemIn(slot);
    if (item && _checkUninlay(item))
        RequestInlayHeroPosy(InlayRemove, int32_t(m_hero), item, positionOf(slot));
}

void HeroPosyPage::removeAll() {
    bool anyFits = false;
    for (int slot = 0; slot < Slots; ++slot) {
        if (!itemIn(slot) || !canTakeBack(itemIn(slot))) continue;
        remove(slot);
        anyFits = true;
    }
    if (!anyFits) say(TextBagFull);
}

void HeroPosyPage::_posyMenuClickEvt(MenuAction action) {
    hidePops();
    switch (action) {
        case MenuRemove: return remove(m_slot);
        case MenuChange: return _showPosyItemList(m_slot);
        case MenuInfo: return _showPosyItemInfo(itemIn(m_slot));
        case MenuRemoveAll: return removeAll();
    }
}

void HeroPosyPage::RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& answer) {
    if (!m_page || !m_page->IsVisibleEx() || uint32_t(answer.hero) != m_hero || !hero()) return;
    const uint16_t item = hero()->GetPosyIdByIndex(uint8_t(answer.position - 1));
    if (const T_EquipmentLvlInfo* line = gearTables().GetEquipmentLvlInfo(item)) m_verse = line->Icon;
    m_slot = NoSlot;
    _showPosyInfo();
    // Shows the lines for the next empty slot, so that the player can go on.
    const T_InscriptionLvlInfo* level = levelOf(*hero());
    if (m_tab != Lines || !level || !level->LvlMax) return;
    for (int slot = 0; slot < Slots; ++slot)
        if (!itemIn(slot)) return _posyItemClickEvt(slot);
}

// --- The next level of versecraft

void HeroPosyPage::_showUpgradePosy() {
    const Hero* hero = this->hero();
    if (!hero) return;
    // This report is sent whenever the player looks at the price, even if he can pay it.
    limitedPacks->reportLack(m_hero, MSG_REQUEST_TRIGGERGIFT_LACK::Inscription);
    const T_InscriptionLvlInfo *own = levelOf(*hero), *next = nextLevelOf(*hero);
    if (!next) return;
    const T_InscriptionLvlInfo now = own ? *own : T_InscriptionLvlInfo();
    D_Canvas* pop = m_upgrade.canvas();
    pop->SetText("TitleLabel", levelText(now.Lvl) + " - " + levelText(next->Lvl));
    pop->SetText("AttackCanvas.Label", formatText("+%d", now.Attack));
    pop->SetText("HpCanvas.Label", formatText("+%d", now.Hp));
    pop->SetText("AttackLabel", formatText("+%d", next->Attack));
    pop->SetText("HpLabel", formatText("+%d", next->Hp));
    struct Price {
        const char* canvas;
        int amount;
        int64_t held;
    };
    const Price prices[] = {
        {.canvas = "CanvasEssence", .amount = next->Essence, .held = player().GetBlueEssence()},
        {.canvas = "CanvasCrystal", .amount = next->Crystal, .held = player().GetCrystal()}};
    for (auto [canvas, amount, held] : prices) {
        auto* label = pop->Find<D_Label>(std::string(canvas) + ".Num");
        label->SetText(std::to_string(amount));
        label->SetColor(held < amount ? Red : White);
    }
    m_upgrade.show();
}

void HeroPosyPage::upgrade() {
    const Hero* hero = this->hero();
    const T_InscriptionLvlInfo* next = hero ? nextLevelOf(*hero) : nullptr;
    if (!next) return;
    if (int64_t(player().GetBlueEssence()) < next->Essence || player().GetCrystal() < next->Crystal)
        return say(Texts::CostsMore);
    if (hero->GetHeroInfo()->Star < next->StarNeed)
        return say(formatText(GetTextInfo(TextNeedsStars), int(next->StarNeed)));
    RequestUpgradePosy(int32_t(m_hero));
}
