#include "Classes/UI/Common/HelpFrame.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/TaskMessages.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Base/Ways.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Log.h"

using namespace engine;

namespace {

constexpr int HelpWasOpened = 179;  // task
constexpr float awardGap = 10;
constexpr float chosenLabelTop = 90, otherLabelTop = 70;

// Who is shown where an entry leads to a hero.
uint32_t fighter() {
    uint32_t last = 0;
    for (const auto& [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight) last = id;
    return last;
}

}  // namespace

// --- Set-up
// -------------------------------------------------------------------------------------------------------

void HelpFrame::_initUI() {
    FormBase::_initUI();
    find(m_menu, "CanvasLeft.MenuListBox");
    for (int i = 0; i < 4; ++i) {
        find(m_lists[i], "CanvasMain.ListBox_" + std::to_string(i + 1));
        m_lists[i]->setTag(i + 1);
    }
    for (int i = 0; i < 2; ++i) {
        find(m_tabs[i], "CanvasTab_" + std::to_string(i + 1));
        m_tabs[i]->setTag(i + 1);
        onClick(m_tabs[i], &HelpFrame::_tabBtnClick);
    }
    find(m_pop, "CanvasPop");
    find(m_popLabel, "CanvasPop.Label");
    onClick("FrameBkgCanvs", &HelpFrame::_formClickEvt, Silent);
    _setFrameTab(1);
}

void HelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(1706));
    m_tabs[0]->Find<D_Label>("Label")->SetTextId(31740);
    m_tabs[1]->Find<D_Label>("Label")->SetTextId(34829);
    m_menu->RemoveAll();
    for (D_ListBox* list : m_lists) list->RemoveAll();
    m_counts.clear();
    for (const T_GuideHelpTypeInfo& group : StaticDB::Instance()->GetGuideHelpTypes()) {
        D_Canvas* row = m_menu->Append();
        if (!row) break;
        auto* menu = row->Find<D_Canvas>("ItemCanvas");
        row->setTag(group.ID);
        menu->setTag(group.ID);
        menu->Find<D_Label>("Label")->SetTextId(group.Name);
        onClick(menu, &HelpFrame::_menuClickEvt);
        D_ListBox* list = m_lists[group.ID >= 1 && group.ID <= 3 ? group.ID - 1 : 3];
        for (const T_GuideHelpInfo& entry : group.entries)
            if (D_Canvas* item = list->Append()) fillEntry(item->Find<D_Canvas>("ItemCanvas"), entry);
    }
    _selType(1);
}

void HelpFrame::fillEntry(D_Canvas* item, const T_GuideHelpInfo& entry) {
    item->Find<D_Label>("LabelName")->SetTextId(entry.CommentID);
    item->Find<D_Image>("IconCanvs.Img")->SetImage(ImgFile, entry.ImageIcon);
    auto* icon = item->Find<D_Canvas>("IconCanvs");
    icon->setTag(entry.Level);
    onClick(icon, &HelpFrame::_itemClickEvt, Silent);
    fillAwards(item, entry);

    auto* power = item->Find<D_Canvas>("PowerCanvas");
    bool tooWeak = entry.Ability > 0 && int(GetMainPlayer()->GetBattlePower()) < entry.Ability;
    power->setVisible(tooWeak);
    power->Find<D_Label>("Num")->SetText(std::to_string(entry.Ability));

    auto* attempts = item->Find<D_Canvas>("NumCanvas");
    attempts->setVisible(false);
    if (!tooWeak) {
        attempts->setTag(entry.CommentID);
        attempts->Find<D_Label>("Label")->SetTextId(34170);
        m_counts.push_back(attempts);
    }
    auto* button = item->Find<D_Canvas>("GoBtn");
    button->setVisible(entry.State == 1);
    button->setTag(entry.Level);
    button->Find<D_Label>("Label")->SetTextId(37217);
    onClick(button, &HelpFrame::_goBtnClickEvt);
}

void HelpFrame::fillAwards(D_Canvas* item, const T_GuideHelpInfo& entry) {
    auto* canvas = item->Find<D_Canvas>("AwardCanvs");
    bool any = !entry.Awards.empty();
    canvas->setVisible(any);
    item->Find("IconCanvs.ExImg")->setVisible(any);
    auto* label = canvas->Find<D_Label>("Label");
    label->SetTextId(34647);
    float x = label->getPosition().x + label->getFontContentSize().width + awardGap;
    for (size_t i = 0; i < 3; ++i) {
        auto* award = canvas->Find<D_Image>("Award" + std::to_string(i + 1));
        award->setVisible(i < entry.Awards.size());
        if (i >= entry.Awards.size()) continue;
        award->SetImage(ImgFile, entry.Awards[i]);
        award->setPosition(x, award->getPosition().y);
        x += award->Width() + uiScaled(awardGap);
    }
}

void HelpFrame::_initData() {
    FormBase::_initData();
    if (GetMainPlayer()->GetUserId() != m_nShowUserId) _setText();
}

void HelpFrame::Show() {
    FormBase::Show();
    RequesCompleteActiveTask(HelpWasOpened);
    if (GameFrame* city = GameFrame::Instance()) city->ClearTip(1);
    _showPopTip(false);
    m_attempts.clear();
    _reflashNum();
    RequestBattleNum();
}

void HelpFrame::ShowType(uint8_t group) {
    Show();
    _setFrameTab(2);
    _selType(group);
}

// --- Groups and tabs
// ----------------------------------------------------------------------------------------------

void HelpFrame::_selType(int group) {
    _showPopTip(false);
    for (D_ListBox* list : m_lists) list->setVisible(list->getTag() == group);
    for (D_Canvas* row : m_menu->GetItems())
        row->Find<D_Image>("ItemCanvas.Img")
            ->SetImage(ImgFile, row->getTag() == group ? "ui/res/button/btn_177_79_sel.png"
                                                       : "ui/res/button/btn_177_79.png");
}

void HelpFrame::_menuClickEvt(D_Control* row) { _selType(row->getTag()); }

void HelpFrame::_setFrameTab(int number) {
    _showPopTip(false);
    m_tab = number;
    for (D_Canvas* tab : m_tabs) {
        bool selected = tab->getTag() == number;
        showTab(tab, selected, {chosenLabelTop, otherLabelTop});
        if (D_Control* news = tab->GetControl("ImgNew")) news->setPositionY(tab->Find("Label")->getPositionY());
    }
}

void HelpFrame::_tabBtnClick(D_Control* tab) {
    _showPopTip(false);
    if (tab->getTag() == m_tab) return;
    _setFrameTab(tab->getTag());
}

// --- Entries
// ------------------------------------------------------------------------------------------------------

void HelpFrame::_showPopTip(bool show) {
    m_pop->stopActions();
    m_pop->setVisible(show);
}

void HelpFrame::_itemClickEvt(D_Control* icon) {
    bool again = m_pop->isVisible() && m_pop->getTag() == icon->getTag();
    _showPopTip(false);
    if (again) return;
    D_ListBox* list = m_lists[0];
    for (int i = 3; i >= 1; --i)
        if (m_lists[i]->isVisible()) list = m_lists[i];
    const T_GuideHelpInfo* entry = StaticDB::Instance()->GetGuideHelpInfo(list->getTag(), icon->getTag());
    if (!entry) return;
    m_pop->setTag(entry->Level);
    m_popLabel->SetTextId(entry->CommentID1);
    _showPopTip(true);
    Point place = icon->toWorld({0, 0});
    place.y -= (m_pop->Height() - icon->Height()) / 3;
    m_pop->setPosition(m_pop->getPosition().x, m_pop->getParent()->toLocal(place).y);
    playBounce(m_pop);
}

void HelpFrame::_goBtnClickEvt(D_Control* button) {
    _showPopTip(false);
    const T_GuideHelpInfo* entry = StaticDB::Instance()->GetGuideHelpInfo(m_tab, button->getTag());
    if (entry) Ways::go(Door::Help, int(entry->CommentID), {.hero = fighter()}, this);
}

// --- Attempts
// -----------------------------------------------------------------------------------------------------

void HelpFrame::Server_RespBattleNum(const Message& message) {
    struct MSG_RESP_PLAYERBATTLENUMINFO {  // 1055
        MsgHead head;
        uint16_t used[7];
    };
    auto m = message.as<MSG_RESP_PLAYERBATTLENUMINFO>();
    constexpr int weeklyTries = 8;
    m_attempts = {{34637, m.used[0]},
                  {10011, m.used[1]},
                  {31371, m.used[2]},
                  {40012, m.used[3]},
                  {31752, StaticDB::Instance()->best3Limits().BattleNumberMax - m.used[4]},
                  {34593, weeklyTries - m.used[5]},
                  {34594, weeklyTries - m.used[6]}};
    _reflashNum();
}

void HelpFrame::_reflashNum() {
    if (!IsShow()) return;
    for (D_Canvas* canvas : m_counts) {
        auto found = m_attempts.find(canvas->getTag());
        canvas->setVisible(found != m_attempts.end());
        if (found != m_attempts.end()) canvas->Find<D_Label>("Num")->SetText(std::to_string(found->second));
    }
}

void HelpFrame::ShowFor(const ScreenTarget& target) { target.tab ? ShowType(uint8_t(target.tab)) : Show(); }
