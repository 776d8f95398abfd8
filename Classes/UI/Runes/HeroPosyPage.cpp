#include "Classes/UI/Runes/HeroPosyPage.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/Heroes.h"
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

constexpr char CellName[] = "ItemCanvas_%d";  // name of a cell in a row of the list
enum : uint32_t {
    TextTeaches = 44375,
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
    TextNeedsLevel = 44374,
    TextVerseOrRune = 44412,
    TextCompose = 34406,
    TextNextLevelCosts = 44415,
    TextRunes = 44419,
    TextLinesTab = 44421,
    TextNothingHere = 44424,
    TextPutOn = 991700
};

// A score that compares two lines or runes: a point of damage is worth 12 hit points.
int _getPosyGs(const T_EquipmentLvlInfo* row) { return row ? row->Attack * 12 + row->Hp : 0; }

std::string slotName(int slot) { return formatText("CanvsPosyItems.ItemCanvs_%d", slot + 1); }

// Shows what is in a slot of the hero. `empty`: the picture of an empty or locked slot.
void showSlot(D_Canvas* cell, const T_EquipmentLvlInfo* row, const std::string& empty) {
    cell->SetPicture("ItemImg", row ? posyPicture(*row) : empty);
    cell->Show("LvlImg", row);
    cell->SetText("LvlLabel", row ? std::to_string(row->Lvl) : "");
}

using Rows = std::vector<const T_EquipmentLvlInfo*>;

// Returns the lines in the bag for a position in a verse. Those of `verse` come first.
Rows linesFor(int position, int verse) {
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetItemByTypeID(InscriptionGroup, items);
    Rows lines;
    for (const ItemInfo& item : items) {
        const T_EquipmentLvlInfo* line = gearTables().GetEquipmentLvlInfo(item.id);
        if (line && item.count && line->Position == position) lines.push_back(line);
    }
    std::ranges::stable_partition(lines, [=](const auto* line) { return line->Icon == verse; });
    return lines;
}

Rows runesInBag() {
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetRunes(items);
    Rows runes;
    for (const ItemInfo& item : items)
        if (const auto* rune = item.count ? gearTables().GetRunesLvlInfoById(item.id) : nullptr)
            runes.push_back(rune);
    return runes;
}

}  // namespace

std::string HeroPosyPage::teaches(const T_EquipmentLvlInfo& row) {
    const T_SkillInfo* skill = skillTables().GetSkillInfo(row.SkillId[0]);
    return formatText(GetTextInfo(TextTeaches), skill ? GetTextInfo(uint32_t(skill->TextId)).c_str() : "");
}

bool HeroPosyPage::canWrite(const Hero& hero) {
    return hero.fights() && hero.GetHeroInfo()->Star >= VersesNeedStars;
}
const T_InscriptionLvlInfo* HeroPosyPage::levelOf(const Hero& hero) {
    return canWrite(hero) ? gearTables().GetInscriptionLvlInfo(hero.GetPosyLvl()) : nullptr;
}
const T_InscriptionLvlInfo* HeroPosyPage::nextLevelOf(const Hero& hero) {
    return canWrite(hero) ? gearTables().GetInscriptionLvlInfo(uint8_t(hero.GetPosyLvl() + 1)) : nullptr;
}

void HeroPosyPage::attach(BaseFrame* frame, D_Canvas* page) {
    m_frame = frame;
    m_page = page;
    const std::string root = "HeroInfoCanvs.HeroPosyCanvs.";
    m_tabs.attach(frame, {root + "CanvsTop.TabCanvs.Tab_1", root + "CanvsTop.TabCanvs.Tab_2"});
    m_tabs.setText(Lines, TextLinesTab);
    m_tabs.setText(Rune, TextRunesTab);
    m_tabs.onChoose([this](int tab) {
        m_tab = SubTab(tab);
        m_slot = NoSlot;
        _showPosyInfo();
    });
    m_menu.attach(frame, root + "CanvasItemMenu", root + "MenuShade");
    m_runeMenu.attach(frame, root + "CanvasItemMenu_Runes", root + "MenuShade");
    m_info.attach(frame, root + "InfoPopCanvs");
    m_upgrade.attach(frame, root + "UpgradePosyPopCanvs", root + "UpgradeShade");
    for (int slot = 0; slot < Slots; ++slot)
        onTap(page->Find(slotName(slot)), frame, [this, slot] { _posyItemClickEvt(slot); });
    constexpr int runeSlot = 0;
    onTap(page->Find("RunesItem"), frame, [this] { _posyItemClickEvt(runeSlot); });
    onTap(page->Find("PosyListCanvs.CloseImg"), frame, [this] {
        m_slot = NoSlot;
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
    for (auto [icon, resource] :
         {std::pair("CanvasEssence", Resource::BlueInk), {"CanvasCrystal", Resource::Dew}})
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
    const std::tuple<const char*, uint32_t, MenuAction> actions[] = {
        {"CanvasUnInlay", TextRemove, MenuRemove},
        {"CanvasChange", Texts::Change, MenuChange},
        {"CanvasInfo", TextLook, MenuInfo},
        {"CanvasUnloadAll", TextRemoveAll, MenuRemoveAll}};
    const std::string linesMenu = "CanvasItemMenu", runeMenu = "CanvasItemMenu_Runes";
    for (const std::string& menu : {linesMenu, runeMenu})
        for (auto [button, text, action] : actions) {
            if (menu == runeMenu && action == MenuRemoveAll) continue;  // there is only one rune
            const std::string path = menu + "." + button;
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
    if (!m_page->isVisible()) {
        m_upgrade.hide();
        return hidePops();
    }
    if (m_hero != uint32_t(hero->GetID())) {
        m_slot = NoSlot;
        m_verse = 0;
    }
    m_hero = uint32_t(hero->GetID());
    _showPosyInfo();
    if (canWrite(*hero) && player().GetBattlePower() >= VersesNeedPower)
        StepManager::Instance()->CheckGuideByFormShow(Guide::HeroPosy);
}

// --- The hero's lines or rune

void HeroPosyPage::hidePops() {
    for (InnerPop* pop : {&m_menu, &m_runeMenu, &m_info}) pop->hide();
    showList(false);
}

// Shows the list of lines or runes from the bag, or the hero's slots.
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
    if (m_tab == Lines)
        showLines(locked);
    else
        showRune(locked);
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
    const bool hasNext = nextLevelOf(hero);
    panel->SetText("UpgradeCanvs.TxtLabel", hasNext ? Texts::Upgrade : Texts::TopLevel);
    panel->Enable("UpgradeCanvs", hasNext);
}

void HeroPosyPage::showSums(int attack, int hp, const std::string& tip) {
    auto* panel = m_page->Find<D_Canvas>("Canvs_1");
    panel->SetText("AttackAddLabel", formatText("+%d", attack));
    panel->SetText("HpAddLabel", formatText("+%d", hp));
    panel->SetText("TipLabel", tip);
}

// The text under locked slots. If the hero has some versecraft, it names the level that unlocks them.
std::string HeroPosyPage::lockedTip(const Hero& hero) {
    constexpr uint8_t firstLevel = 1;  // first level of lines and runes
    const T_InscriptionLvlInfo* needed =
        levelOf(hero) ? gearTables().GetInscriptionLvlInfoByLvlMax(firstLevel) : nullptr;
    return needed ? formatText(GetTextInfo(TextNeedsLevel), int(needed->Lvl)) : GetTextInfo(TextLocked);
}

void HeroPosyPage::showLines(bool locked) {
    const Hero& hero = *this->hero();
    const bool hasLines = hero.HasPosys() == LinesWritten;
    int attack = 0, hp = 0;
    for (int slot = 0; slot < Slots; ++slot) {
        auto* cell = m_page->Find<D_Canvas>(slotName(slot));
        const T_EquipmentLvlInfo* line = nullptr;
        if (hasLines && !locked)
            line = gearTables().GetEquipmentLvlInfo(hero.GetPosyIdByIndex(uint8_t(slot)));
        cell->SetTouchEnable(!locked);
        cell->Show("SelImg", slot == m_slot);
        showSlot(cell, line,
                 locked ? "ui/res/hero/posy_item_lock.png"
                        : formatText("ui/res/hero/posy_item_ept_%d.png", slot + 1));
        if (!line) continue;
        attack += line->Attack;
        hp += line->Hp;
    }
    // The line with the lowest level sets the skill of a whole verse.
    const T_EquipmentLvlInfo* lowest = hasLines ? hero.GetEquipmentLvlInfoAdd() : nullptr;
    const bool isWhole = lowest && std::ranges::count(hero.GetPosys(), 0) == 0;
    std::string tip = GetTextInfo(hero.HasPosys() == RuneWritten ? TextVerseOrRune : TextNothing);
    if (locked) tip = lockedTip(hero);
    if (isWhole) tip = teaches(*lowest);
    showSums(attack, hp, tip);
}

void HeroPosyPage::showRune(bool locked) {
    const Hero& hero = *this->hero();
    auto* cell = m_page->Find<D_Canvas>("RunesItem");
    const T_EquipmentLvlInfo* rune = nullptr;
    if (hero.HasPosys() == RuneWritten && !locked)
        rune = gearTables().GetRunesLvlInfoById(hero.GetPosyIdByIndex(0));
    cell->SetTouchEnable(!locked);
    cell->Show("SelImg", m_slot == 0);
    showSlot(cell, rune, locked ? "ui/res/hero/runes_item_lock.png" : "ui/res/hero/runes_item_ept.png");
    std::string tip = GetTextInfo(hero.HasPosys() == LinesWritten ? TextVerseOrRune : TextNothing);
    if (locked) tip = lockedTip(hero);
    if (rune) tip = teaches(*rune);
    showSums(rune ? rune->Attack : 0, rune ? rune->Hp : 0, tip);
}

uint16_t HeroPosyPage::itemIn(int slot) const {
    const HeroPosys shown = m_tab == Lines ? LinesWritten : RuneWritten;
    if (!hero() || slot == NoSlot || hero()->HasPosys() != shown) return 0;
    return hero()->GetPosyIdByIndex(uint8_t(slot));
}

void HeroPosyPage::_posyItemClickEvt(int slot) {
    m_slot = slot;
    _showPosyInfo();
    if (!itemIn(slot)) return _showPosyItemList(slot);
    if (m_tab == Lines)
        m_menu.showBelow(m_page->Find(slotName(slot)));
    else
        m_runeMenu.showBelow(m_page->Find("RunesItem"));
}

// --- Lines and runes in the bag

// Returns the verse whose lines are listed first: `m_verse` if the hero has a line of it, else that of his
// first line.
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
    const Rows rows = m_tab == Lines ? linesFor(positionOf(slot), _getPriorityChosenPosy()) : runesInBag();
    auto* canvas = m_page->Find<D_Canvas>("PosyListCanvs");
    showList(true);
    canvas->SetText("TitleLabel", m_tab == Lines ? TextLines : TextRunes);
    canvas->Show("NullLabel", rows.empty());
    canvas->SetText("NullLabel", TextNothingHere);
    auto* list = canvas->Find<D_ListBox>("ListBoxPosy");
    const int inRow = int(list->CellsInRow(CellName));
    list->Build((int(rows.size()) + inRow - 1) / inRow);
    for (int i = 0; i < list->Count() * inRow; ++i) {
        auto* cell = list->Data(i / inRow)->Find<D_Canvas>(formatText(CellName, i % inRow + 1));
        cell->setVisible(size_t(i) < rows.size());
        if (size_t(i) < rows.size()) fillCell(cell, *rows[size_t(i)]);
    }
}

void HeroPosyPage::fillCell(D_Canvas* cell, const T_EquipmentLvlInfo& row) {
    cell->setTag(row.Id);
    showPosy(cell, &row);
    cell->SetText("NumLabel", std::to_string(CItemMgr::Instance()->GetItemNumByID(row.Id)));
    // An arrow shows whether the item is better or worse than what the hero has.
    const int present = _getPosyGs(gearTables().GetConsumeItemInfo(itemIn(m_slot)));
    const int offered = _getPosyGs(&row);
    cell->Show("GsImg", offered != present);
    if (offered != present)
        cell->SetPicture("GsImg",
                         offered > present ? "ui/res/hero/posy_up.png" : "ui/res/hero/posy_down.png");
    cell->RemoveAllEvent();
    onTap(cell, m_frame, [this, id = row.Id] { _showPosyItemInfo(id); });
}

// --- The workshop

void HeroPosyPage::_goMelting() {
    if (!player().CheckBattlePower(VersesNeedPower)) return;
    ComposeHeroPosyFrame* workshop = ComposeHeroPosyFrame::Instance();
    workshop->Show(dynamic_cast<FormBase*>(m_frame));
    workshop->ChangeTab(m_tab == Rune ? ComposeTabRunes : ComposeTabLines);
}
