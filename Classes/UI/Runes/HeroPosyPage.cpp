#include "Classes/UI/Runes/HeroPosyPage.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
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
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Slots = 4, NeededStars = 3;
constexpr char Cell[] = "ItemCanvas_%d";
constexpr uint8_t LineGroup = 3;
constexpr uint32_t NeededPower = 10'000;
enum MenuAction { MenuRemove = 0, MenuChange = 1, MenuInfo = 2, MenuRemoveAll = 3 };
enum : uint32_t {
    TextNothing = 34332,
    TextRemove = 34333,
    TextLook = 34335,
    TextMaterial = 34338,
    TextRemoveAll = 34378,
    TextLines = 34665,
    TextRunesTab = 42388,
    TextLevel = 44369,
    TextFewStars = 44370,
    TextLocked = 44371,
    TextNeedsStars = 44372,
    TextNeedsLevel = 44374,
    TextTeaches = 44375,
    TextBagFull = 44378,
    TextHasRune = 44412,
    TextCompose = 34406,
    TextNextLevelCosts = 44415,
    TextRunes = 44419,
    TextLinesTab = 44421,
    TextNothingHere = 44424,
    TextPutOn = 991700
};

// Only to compare two of them.
int _getPosyGs(const T_EquipmentLvlInfo* row) { return row ? row->Attack * 12 + row->Hp : 0; }

std::string teaches(const T_EquipmentLvlInfo& row) {
    const T_SkillInfo* skill = skillTables().GetSkillInfo(row.SkillId[0]);
    return formatText(GetTextInfo(TextTeaches), skill ? GetTextInfo(uint32_t(skill->TextId)).c_str() : "");
}

bool canWrite(const Hero& hero) { return hero.fights() && hero.GetHeroInfo()->Star > NeededStars; }
const T_InscriptionLvlInfo* levelOf(const Hero& hero, int more = 0) {
    return canWrite(hero) ? gearTables().GetInscriptionLvlInfo(uint8_t(hero.GetPosyLvl() + more)) : nullptr;
}

}  // namespace

void HeroPosyPage::attach(BaseFrame* frame, D_Canvas* page) {
    m_frame = frame;
    m_page = page;
    const std::string root = "HeroInfoCanvs.HeroPosyCanvs.";
    m_tabs.attach(frame, {root + "CanvsTop.TabCanvs.Tab_1", root + "CanvsTop.TabCanvs.Tab_2"});
    m_tabs.setText(Lines, TextLinesTab);
    m_tabs.setText(Rune, TextRunesTab);
    m_tabs.onChoose([this](int tab) {
        m_tab = SubTab(tab);
        m_slot = -1;
        _showPosyInfo();
    });
    m_menu.attach(frame, root + "CanvasItemMenu", root + "MenuShade");
    m_runeMenu.attach(frame, root + "CanvasItemMenu_Runes", root + "MenuShade");
    m_info.attach(frame, root + "InfoPopCanvs");
    m_upgrade.attach(frame, root + "UpgradePosyPopCanvs", root + "UpgradeShade");
    for (int slot = 0; slot < Slots; ++slot)
        onTap(page->Find(formatText("CanvsPosyItems.ItemCanvs_%d", slot + 1)), frame,
              [this, slot] { _posyItemClickEvt(slot); });
    onTap(page->Find("RunesItem"), frame, [this] { _posyItemClickEvt(0); });
    onTap(page->Find("PosyListCanvs.CloseImg"), frame, [this] {
        m_slot = -1;
        _showPosyInfo();
    });
    onTap(page->Find("MeltigCanvs"), frame, [this] { _goMelting(); });
    onTap(page->Find("Canvs_2.UpgradeCanvs"), frame, [this] { _showUpgradePosy(); });
    onTap(page->Find("UpgradePosyPopCanvs.ComfirmBtn"), frame, [this] {
        m_upgrade.hide();
        upgrade();
    });

    attachMenus();
    attachInfo();
    constexpr int crystal = 2, blueEssence = 7;
    for (auto [icon, resource] : {std::pair("CanvasEssence", blueEssence), {"CanvasCrystal", crystal}})
        onTap(page->Find(formatText("UpgradePosyPopCanvs.%s.ImagePro", icon)), frame,
              [this, resource = resource] {
                  m_frame->SetPopFrame(ResTipInfoPopFrame::Instance());
                  ResTipInfoPopFrame::Instance()->Show(resource);
              });
    page->SetText("UpgradePosyPopCanvs.PriceTitle", TextNextLevelCosts);
    page->SetText("MeltigCanvs.Label", TextCompose);
    page->SetText("UpgradePosyPopCanvs.ComfirmBtn.Label", Texts::Upgrade);
}

void HeroPosyPage::attachMenus() {
    const std::tuple<const char*, uint32_t, int> actions[] = {
        {"CanvasUnInlay", TextRemove, MenuRemove},
        {"CanvasChange", Texts::Change, MenuChange},
        {"CanvasInfo", TextLook, MenuInfo},
        {"CanvasUnloadAll", TextRemoveAll, MenuRemoveAll}};
    for (const char* menu : {"CanvasItemMenu", "CanvasItemMenu_Runes"})
        for (auto [button, text, action] : actions) {
            const std::string path = formatText("%s.%s", menu, button);
            if (action == MenuRemoveAll && menu != std::string("CanvasItemMenu")) continue;
            m_page->SetText(path + ".Label", text);
            onTap(m_page->Find(path), m_frame, [this, action = action] { _posyMenuClickEvt(action); });
        }
}

void HeroPosyPage::attachInfo() {
    const std::pair<const char*, uint32_t> buttons[] = {{"UnInlayCanvs", TextRemove},
                                                        {"ChangeCanvs", Texts::Change},
                                                        {"InlayCanvs", TextPutOn},
                                                        {"UpgradeCanvs", Texts::Upgrade}};
    for (auto [button, text] : buttons)
        m_page->SetText(std::string("InfoPopCanvs.") + button + ".Label", text);
    onTap(m_page->Find("InfoPopCanvs.InlayCanvs"), m_frame, [this] { inlay(); });
    onTap(m_page->Find("InfoPopCanvs.UnInlayCanvs"), m_frame, [this] { remove(m_slot); });
    onTap(m_page->Find("InfoPopCanvs.ChangeCanvs"), m_frame, [this] {
        if (_checkUninlay(itemIn(m_slot))) _showPosyItemList(m_slot);
    });
    onTap(m_page->Find("InfoPopCanvs.UpgradeCanvs"), m_frame, [this] { _goMelting(); });
}

const Hero* HeroPosyPage::hero() const { return player().GetHeroById(m_hero); }

void HeroPosyPage::show(const Hero* hero) {
    m_page->setVisible(hero && hero->GetHeroInfo());
    if (!m_page->isVisible()) return m_upgrade.hide(), hidePops();
    if (m_hero != uint32_t(hero->GetID())) m_slot = -1, m_verse = 0;
    m_hero = uint32_t(hero->GetID());
    _showPosyInfo();
    if (canWrite(*hero) && player().GetBattlePower() >= NeededPower)
        StepManager::Instance()->CheckGuideByFormShow(Guide::HeroPosy);
}

// --- What he carries

void HeroPosyPage::hidePops() {
    for (InnerPop* pop : {&m_menu, &m_runeMenu, &m_info}) pop->hide();
    showList(false);
}

// In front of the slots.
void HeroPosyPage::showList(bool shown) {
    m_page->Show("PosyListCanvs", shown);
    m_page->Show("CanvsPosyItems", !shown && m_tab == Lines);
    for (const char* part : {"RunesBkg", "RunesItem"}) m_page->Show(part, !shown && m_tab == Rune);
}

void HeroPosyPage::_showPosyInfo() {
    const Hero& hero = *this->hero();
    hidePops();
    m_tabs.select(m_tab);
    const T_InscriptionLvlInfo* level = levelOf(hero);
    showLevel(level);
    const bool locked = !level || !level->LvlMax;
    m_tab == Lines ? showLines(locked) : showRune(locked);
}

void HeroPosyPage::showLevel(const T_InscriptionLvlInfo* level) {
    const Hero& hero = *this->hero();
    auto* panel = m_page->Find<D_Canvas>("Canvs_2");
    const bool writes = canWrite(hero);
    panel->SetText("Label",
                   level ? nameAndLevel(GetTextInfo(TextLevel), level->Lvl) : GetTextInfo(TextLevel));
    for (const char* part : {"AttackAddLabel", "HpAddLabel", "ImgAttack", "ImgHert", "UpgradeCanvs"})
        panel->Show(part, writes);
    panel->Show("TipLabel", !writes);
    panel->SetText("TipLabel", hero.GetHeroInfo()->UnFight ? TextMaterial : TextFewStars);
    panel->SetText("AttackAddLabel", formatText("+%d", level ? level->Attack : 0));
    panel->SetText("HpAddLabel", formatText("+%d", level ? level->Hp : 0));
    const bool more = levelOf(hero, 1);
    panel->SetText("UpgradeCanvs.TxtLabel", more ? Texts::Upgrade : Texts::AtMost);
    panel->Enable("UpgradeCanvs", more);
}

void HeroPosyPage::showSums(int attack, int hp, const std::string& tip) {
    auto* panel = m_page->Find<D_Canvas>("Canvs_1");
    panel->SetText("AttackAddLabel", formatText("+%d", attack));
    panel->SetText("HpAddLabel", formatText("+%d", hp));
    panel->SetText("TipLabel", tip);
}

// Who has begun to raise it learns how far he has to go.
static std::string lockedTip(const Hero& hero) {
    constexpr uint16_t lowest = 1;
    const T_InscriptionLvlInfo* opens =
        levelOf(hero) ? gearTables().GetInscriptionLvlInfoByLvlMax(lowest) : nullptr;
    return opens ? formatText(GetTextInfo(TextNeedsLevel), int(opens->Lvl)) : GetTextInfo(TextLocked);
}

void HeroPosyPage::showLines(bool locked) {
    const Hero& hero = *this->hero();
    const bool hasLines = hero.HasPosys() == LinesWritten;
    int attack = 0, hp = 0;
    for (int slot = 0; slot < Slots; ++slot) {
        auto* cell = m_page->Find<D_Canvas>(formatText("CanvsPosyItems.ItemCanvs_%d", slot + 1));
        const T_EquipmentLvlInfo* row =
            hasLines && !locked ? gearTables().GetEquipmentLvlInfo(hero.GetPosyIdByIndex(uint8_t(slot)))
                                : nullptr;
        cell->SetTouchEnable(!locked);
        cell->Show("SelImg", slot == m_slot);
        cell->SetPicture("ItemImg", row      ? posyPicture(*row)
                                    : locked ? "ui/res/hero/posy_item_lock.png"
                                             : formatText("ui/res/hero/posy_item_ept_%d.png", slot + 1));
        cell->Show("LvlImg", row);
        cell->SetText("LvlLabel", row ? std::to_string(row->Lvl) : "");
        if (row) attack += row->Attack, hp += row->Hp;
    }
    const T_EquipmentLvlInfo* lowest = hasLines ? hero.GetEquipmentLvlInfoAdd() : nullptr;
    const bool whole = lowest && std::ranges::count(hero.GetPosys(), 0) == 0;
    showSums(attack, hp,
             whole    ? teaches(*lowest)
             : locked ? lockedTip(hero)
                      : GetTextInfo(hero.HasPosys() == RuneWritten ? TextHasRune : TextNothing));
}

void HeroPosyPage::showRune(bool locked) {
    const Hero& hero = *this->hero();
    auto* cell = m_page->Find<D_Canvas>("RunesItem");
    const T_EquipmentLvlInfo* row = !locked && hero.HasPosys() == RuneWritten
                                        ? gearTables().GetRunesLvlInfoById(hero.GetPosyIdByIndex(0))
                                        : nullptr;
    cell->SetTouchEnable(!locked);
    cell->Show("SelImg", m_slot == 0);
    cell->SetPicture("ItemImg", row      ? posyPicture(*row)
                                : locked ? "ui/res/hero/runes_item_lock.png"
                                         : "ui/res/hero/runes_item_ept.png");
    cell->Show("LvlImg", row);
    cell->SetText("LvlLabel", row ? std::to_string(row->Lvl) : "");
    showSums(row ? row->Attack : 0, row ? row->Hp : 0,
             row      ? teaches(*row)
             : locked ? lockedTip(hero)
                      : GetTextInfo(hero.HasPosys() == LinesWritten ? TextHasRune : TextNothing));
}

uint16_t HeroPosyPage::itemIn(int slot) const {
    if (!hero() || slot < 0 || hero()->HasPosys() != (m_tab == Lines ? LinesWritten : RuneWritten)) return 0;
    return hero()->GetPosyIdByIndex(uint8_t(slot));
}

void HeroPosyPage::_posyItemClickEvt(int slot) {
    m_slot = slot;
    _showPosyInfo();
    if (!itemIn(slot)) return _showPosyItemList(slot);
    const std::string cell =
        m_tab == Lines ? formatText("CanvsPosyItems.ItemCanvs_%d", slot + 1) : "RunesItem";
    (m_tab == Lines ? m_menu : m_runeMenu).showBelow(m_page->Find(cell));
}

// --- What the bag has for the place

// The verse that he carries already, or the one that was begun last.
int HeroPosyPage::_getPriorityChosenPosy() const {
    int first = 0;
    for (uint16_t id : hero()->GetPosys()) {
        const T_EquipmentLvlInfo* row = gearTables().GetEquipmentLvlInfo(id);
        if (!row) continue;
        if (row->Icon == m_verse) return m_verse;
        if (!first) first = row->Icon;
    }
    return first;
}

void HeroPosyPage::_showPosyItemList(int slot) {
    m_info.hide();
    std::vector<const T_EquipmentLvlInfo*> rows;
    std::vector<ItemInfo> items;
    if (m_tab == Lines) {
        CItemMgr::Instance()->GetItemByTypeID(LineGroup, items);
        for (const ItemInfo& item : items)
            if (const T_EquipmentLvlInfo* row = gearTables().GetEquipmentLvlInfo(item.id);
                row && item.count && row->Position == slot + 1)
                rows.push_back(row);
        std::stable_partition(rows.begin(), rows.end(), [verse = _getPriorityChosenPosy()](const auto* row) {
            return row->Icon == verse;
        });
    } else {
        CItemMgr::Instance()->GetRunes(items);
        for (const ItemInfo& item : items)
            if (const T_EquipmentLvlInfo* row =
                    item.count ? gearTables().GetRunesLvlInfoById(item.id) : nullptr)
                rows.push_back(row);
    }
    auto* canvas = m_page->Find<D_Canvas>("PosyListCanvs");
    showList(true);
    canvas->SetText("TitleLabel", m_tab == Lines ? TextLines : TextRunes);
    canvas->Show("NullLabel", rows.empty());
    canvas->SetText("NullLabel", TextNothingHere);
    auto* list = canvas->Find<D_ListBox>("ListBoxPosy");
    const int inRow = int(list->CellsInRow(Cell));
    list->Build((int(rows.size()) + inRow - 1) / inRow);
    for (int i = 0; i < list->Count() * inRow; ++i) {
        auto* cell = list->Data(i / inRow)->Find<D_Canvas>(formatText(Cell, i % inRow + 1));
        cell->setVisible(size_t(i) < rows.size());
        if (size_t(i) < rows.size()) fillCell(cell, *rows[size_t(i)]);
    }
}

void HeroPosyPage::fillCell(D_Canvas* cell, const T_EquipmentLvlInfo& row) {
    cell->setTag(row.Id);
    showPosy(cell, &row);
    cell->SetText("NumLabel", std::to_string(CItemMgr::Instance()->GetItemNumByID(row.Id)));
    const int now = _getPosyGs(gearTables().GetConsumeItemInfo(itemIn(m_slot))), other = _getPosyGs(&row);
    cell->Show("GsImg", now != other);
    if (now != other)
        cell->SetPicture("GsImg", other > now ? "ui/res/hero/posy_up.png" : "ui/res/hero/posy_down.png");
    cell->RemoveAllEvent();
    onTap(cell, m_frame, [this, id = row.Id] { _showPosyItemInfo(id); });
}

// --- One of them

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
    const std::pair<const char*, bool> buttons[] = {
        {"UnInlayCanvs", carried},
        {"ChangeCanvs", carried},
        {"InlayCanvs", !carried},
        {"UpgradeCanvs", !carried && playerItemUse->CheckEquipmentUpgrade(item, false)}};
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

// Into the bag.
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
    if (!row || !level || m_slot < 0) return;
    if (level->LvlMax < row->Lvl) {
        const T_InscriptionLvlInfo* needed = gearTables().GetInscriptionLvlInfoByLvlMax(row->Lvl);
        if (needed) say(formatText(GetTextInfo(TextNeedsLevel), int(needed->Lvl)));
        return;
    }
    // What makes room goes back to the bag.
    const int before = hero->HasPosys();
    int operation = InlayIntoEmpty;
    if (before && (before == RuneWritten || m_tab == Rune)) {
        for (uint16_t id : hero->GetPosys())
            if (!_checkUninlay(id)) return;
        operation = InlayInPlace;
    } else if (const uint16_t there = hero->GetPosyIdByIndex(uint8_t(m_slot))) {
        if (!_checkUninlay(there)) return;
        operation = InlayInPlace;
    }
    m_info.hide();
    RequestInlayHeroPosy(operation, int32_t(m_hero), m_item, m_slot + 1);
    if (m_tab != Lines || before == LinesWritten) return;

    // The rest of the verse comes along when all of it is there.
    std::vector<const T_EquipmentLvlInfo*> others;
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetItemByTypeID(LineGroup, items);
    for (int position = 1; position <= Slots; ++position)
        for (const ItemInfo& item : items) {
            const T_EquipmentLvlInfo* line = item.count ? gearTables().GetEquipmentLvlInfo(item.id) : nullptr;
            if (position == m_slot + 1 || !line || line->Position != position || line->Icon != row->Icon ||
                line->Lvl != row->Lvl)
                continue;
            others.push_back(line);
            break;
        }
    if (others.size() == Slots - 1)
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
    switch (action) {
        case MenuRemove: return remove(m_slot);
        case MenuChange: return _showPosyItemList(m_slot);
        case MenuInfo: return _showPosyItemInfo(itemIn(m_slot));
        case MenuRemoveAll: return removeAll();
        default: return;
    }
}

void HeroPosyPage::RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& m) {
    if (!m_page || !m_page->IsVisibleEx() || uint32_t(m.hero) != m_hero || !hero()) return;
    if (const T_EquipmentLvlInfo* row =
            gearTables().GetEquipmentLvlInfo(hero()->GetPosyIdByIndex(uint8_t(m.position - 1))))
        m_verse = row->Icon;
    m_slot = -1;
    _showPosyInfo();
    const T_InscriptionLvlInfo* level = levelOf(*hero());
    if (m_tab != Lines || !level || !level->LvlMax) return;
    for (int slot = 0; slot < Slots; ++slot)
        if (!itemIn(slot)) return _posyItemClickEvt(slot);
}

// --- Elsewhere

void HeroPosyPage::_goMelting() {
    if (!player().CheckBattlePower(NeededPower)) return;
    ComposeHeroPosyFrame* workshop = ComposeHeroPosyFrame::Instance();
    workshop->Show(dynamic_cast<FormBase*>(m_frame));
    workshop->ChangeTab(m_tab == Rune ? ComposeTabRunes : ComposeTabLines);
}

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
