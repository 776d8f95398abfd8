// Part of `HeroPosyPage`: gives a hero lines and runes, takes them back, and raises his versecraft.
#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/GearUpgrade.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Runes/HeroPosyPage.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextNeedsStars = 44372, TextNeedsLevel = 44374, TextBagFull = 44378 };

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
    const std::pair<const char*, bool> buttons[] = {{"UnInlayCanvs", carried},
                                                    {"ChangeCanvs", carried},
                                                    {"InlayCanvs", !carried},
                                                    {"UpgradeCanvs", !carried && canUpgradeGear(item)}};
    const float width = pop->Find("InlayCanvs")->getContentSize().width, step = width * 1.12f;
    const auto count = std::ranges::count(buttons, true, &std::pair<const char*, bool>::second);
    float x = (pop->getContentSize().width - step * float(count) + step - width) / 2;
    for (auto [name, shown] : buttons) {
        D_Control* button = pop->Find(name);
        button->setVisible(shown);
        if (!shown) continue;
        button->setPositionX(xFromStart(button, x));
        x += step;
    }
    showList(false);
    m_info.show();
}

// Whether the bag has space for an item that the hero gives back.
bool HeroPosyPage::canTakeBack(uint16_t item) {
    const T_ItemInfo* row = itemTables().GetItemDBInfo(item);
    return !item || (row && CItemMgr::Instance()->GetItemNumByID(item) < row->StackNum);
}

bool HeroPosyPage::_checkUninlay(uint16_t item) {
    if (!canTakeBack(item)) say(TextBagFull);
    return canTakeBack(item);
}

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
    const int before = hero->HasPosys();
    const std::vector<uint16_t> replaced = replacedBy(*hero);
    if (!std::ranges::all_of(replaced, _checkUninlay)) return;
    m_info.hide();
    RequestInlayHeroPosy(replaced.empty() ? InlayIntoEmpty : InlayInPlace, int32_t(m_hero), m_item,
                         m_slot + 1);
    if (m_tab == Lines && before != LinesWritten) inlayRestOf(*row);
}

// Returns the items that the new one replaces: the line in its slot, or all that the hero has if he had a
// rune or gets one.
std::vector<uint16_t> HeroPosyPage::replacedBy(const Hero& hero) const {
    const int written = hero.HasPosys();
    if (written && (written == RuneWritten || m_tab == Rune))
        return {hero.GetPosys().begin(), hero.GetPosys().end()};
    const uint16_t there = hero.GetPosyIdByIndex(uint8_t(m_slot));
    return there ? std::vector{there} : std::vector<uint16_t>();
}

// If the bag has all other lines of the verse at the same level, gives them to the hero, too.
void HeroPosyPage::inlayRestOf(const T_EquipmentLvlInfo& first) {
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetItemByTypeID(InscriptionGroup, items);
    std::vector<const T_EquipmentLvlInfo*> others;
    for (int position = 1; position <= Slots; ++position) {
        if (position == m_slot + 1) continue;
        for (const ItemInfo& item : items) {
            const T_EquipmentLvlInfo* line = item.count ? gearTables().GetEquipmentLvlInfo(item.id) : nullptr;
            if (!line || line->Position != position || line->Icon != first.Icon || line->Lvl != first.Lvl)
                continue;
            others.push_back(line);
            break;
        }
    }
    if (others.size() < Slots - 1) return;
    for (const T_EquipmentLvlInfo* line : others)
        RequestInlayHeroPosy(InlayIntoEmpty, int32_t(m_hero), line->Id, line->Position);
}

void HeroPosyPage::remove(int slot) {
    const uint16_t item = itemIn(slot);
    if (item && _checkUninlay(item)) RequestInlayHeroPosy(InlayRemove, int32_t(m_hero), item, slot + 1);
}

void HeroPosyPage::removeAll() {
    bool any = false;
    for (int slot = 0; slot < Slots; ++slot) {
        if (!itemIn(slot) || !canTakeBack(itemIn(slot))) continue;
        remove(slot);
        any = true;
    }
    if (!any) say(TextBagFull);
}

void HeroPosyPage::_posyMenuClickEvt(int action) {
    hidePops();
    switch (MenuAction(action)) {
        case MenuRemove: return remove(m_slot);
        case MenuChange: return _showPosyItemList(m_slot);
        case MenuInfo: return _showPosyItemInfo(itemIn(m_slot));
        case MenuRemoveAll: return removeAll();
    }
}

void HeroPosyPage::RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& m) {
    if (!m_page || !m_page->IsVisibleEx() || uint32_t(m.hero) != m_hero || !hero()) return;
    if (const T_EquipmentLvlInfo* row =
            gearTables().GetEquipmentLvlInfo(hero()->GetPosyIdByIndex(uint8_t(m.position - 1))))
        m_verse = row->Icon;
    m_slot = NoSlot;
    _showPosyInfo();
    const T_InscriptionLvlInfo* level = levelOf(*hero());
    if (m_tab != Lines || !level || !level->LvlMax) return;
    for (int slot = 0; slot < Slots; ++slot)
        if (!itemIn(slot)) return _posyItemClickEvt(slot);
}

// --- The next level of versecraft

void HeroPosyPage::_showUpgradePosy() {
    const Hero* hero = this->hero();
    if (!hero) return;
    limitedPacks->reportLack(m_hero, MSG_REQUEST_TRIGGERGIFT_LACK::Inscription);
    const T_InscriptionLvlInfo* next = levelOf(*hero, 1);
    if (!next) return;
    const T_InscriptionLvlInfo none, *now = levelOf(*hero);
    if (!now) now = &none;
    D_Canvas* pop = m_upgrade.canvas();
    pop->SetText("TitleLabel", levelText(now->Lvl) + " - " + levelText(next->Lvl));
    pop->SetText("AttackCanvas.Label", formatText("+%d", now->Attack));
    pop->SetText("HpCanvas.Label", formatText("+%d", now->Hp));
    pop->SetText("AttackLabel", formatText("+%d", next->Attack));
    pop->SetText("HpLabel", formatText("+%d", next->Hp));
    const std::tuple<const char*, int, int64_t> prices[] = {
        {"CanvasEssence", next->Essence, player().GetBlueEssence()},
        {"CanvasCrystal", next->Crystal, player().GetCrystal()}};
    for (auto [canvas, price, held] : prices) {
        auto* label = pop->Find<D_Label>(std::string(canvas) + ".Num");
        label->SetText(std::to_string(price));
        label->SetColor(held < price ? Red : White);
    }
    m_upgrade.show();
}

void HeroPosyPage::upgrade() {
    const Hero* hero = this->hero();
    const T_InscriptionLvlInfo* next = hero ? levelOf(*hero, 1) : nullptr;
    if (!next) return;
    if (int64_t(player().GetBlueEssence()) < next->Essence || player().GetCrystal() < next->Crystal)
        return say(Texts::CostsMore);
    if (hero->GetHeroInfo()->Star < next->StarNeed)
        return say(formatText(GetTextInfo(TextNeedsStars), int(next->StarNeed)));
    RequestUpgradePosy(int32_t(m_hero));
}
