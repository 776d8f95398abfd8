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

constexpr char Cell[] = "ItemCanvas_%d";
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

// A score that compares two lines or runes.
int _getPosyGs(const T_EquipmentLvlInfo* row) { return row ? row->Attack * 12 + row->Hp : 0; }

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
        onTap(page->Find(formatText("CanvsPosyItems.ItemCanvs_%d", slot + 1)), frame,
              [this, slot] { _posyItemClickEvt(slot); });
    onTap(page->Find("RunesItem"), frame, [this] { _posyItemClickEvt(0); });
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
    const bool more = nextLevelOf(hero);
    panel->SetText("UpgradeCanvs.TxtLabel", more ? Texts::Upgrade : Texts::TopLevel);
    panel->Enable("UpgradeCanvs", more);
}

void HeroPosyPage::showSums(int attack, int hp, const std::string& tip) {
    auto* panel = m_page->Find<D_Canvas>("Canvs_1");
    panel->SetText("AttackAddLabel", formatText("+%d", attack));
    panel->SetText("HpAddLabel", formatText("+%d", hp));
    panel->SetText("TipLabel", tip);
}

// The text under locked slots. If the hero has some versecraft, it names the level that unlocks them.
std::string HeroPosyPage::lockedTip(const Hero& hero) {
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
                      : GetTextInfo(hero.HasPosys() == RuneWritten ? TextVerseOrRune : TextNothing));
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
                      : GetTextInfo(hero.HasPosys() == LinesWritten ? TextVerseOrRune : TextNothing));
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
    std::vector<const T_EquipmentLvlInfo*> rows;
    std::vector<ItemInfo> items;
    if (m_tab == Lines) {
        CItemMgr::Instance()->GetItemByTypeID(InscriptionGroup, items);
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

// --- The workshop

void HeroPosyPage::_goMelting() {
    if (!player().CheckBattlePower(VersesNeedPower)) return;
    ComposeHeroPosyFrame* workshop = ComposeHeroPosyFrame::Instance();
    workshop->Show(dynamic_cast<FormBase*>(m_frame));
    workshop->ChangeTab(m_tab == Rune ? ComposeTabRunes : ComposeTabLines);
}
