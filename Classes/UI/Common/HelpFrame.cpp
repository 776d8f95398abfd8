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
    m_tip.attach(get<D_Canvas>("CanvasPop"));
    onClick(
        "FrameBkgCanvs", [this] { m_tip.hide(); }, Silent);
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
    auto* icon = item->Find<D_Canvas>("IconCanvs");
    onTap(
        icon, this, [=, this, &entry] { m_tip.toggle(icon, entry); }, Silent);
    const bool counts = showGuideEntry(item, entry, this, [this, &entry] {
        m_tip.hide();
        Ways::go(Door::Help, entry.CommentID, {.hero = fighter()}, this);
    });
    if (!counts) return;
    auto* tries = item->Find<D_Canvas>("NumCanvas");
    tries->setTag(entry.CommentID);
    m_counts.push_back(tries);
}

void HelpFrame::_initData() {
    FormBase::_initData();
    if (GetMainPlayer()->GetUserId() != m_nShowUserId) _setText();
}

void HelpFrame::Show() {
    FormBase::Show();
    RequesCompleteActiveTask(HelpWasOpened);
    if (GameFrame* city = GameFrame::Instance()) city->ClearTip(1);
    m_tip.hide();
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
    m_tip.hide();
    for (D_ListBox* list : m_lists) list->setVisible(list->getTag() == group);
    for (D_Canvas* row : m_menu->GetItems())
        row->Find<D_Image>("ItemCanvas.Img")
            ->SetImage(ImgFile, row->getTag() == group ? "ui/res/button/btn_177_79_sel.png"
                                                       : "ui/res/button/btn_177_79.png");
}

void HelpFrame::_menuClickEvt(D_Control* row) { _selType(row->getTag()); }

void HelpFrame::_setFrameTab(int number) {
    m_tip.hide();
    m_tab = number;
    for (D_Canvas* tab : m_tabs) {
        bool selected = tab->getTag() == number;
        showTab(tab, selected, {chosenLabelTop, otherLabelTop});
        if (D_Control* news = tab->GetControl("ImgNew"))
            news->setPositionY(tab->Find("Label")->getPositionY());
    }
}

void HelpFrame::_tabBtnClick(D_Control* tab) {
    m_tip.hide();
    if (tab->getTag() == m_tab) return;
    _setFrameTab(tab->getTag());
}

// --- Entries
// ------------------------------------------------------------------------------------------------------

// --- Attempts
// -----------------------------------------------------------------------------------------------------

void HelpFrame::Server_RespBattleNum(const Message& message) {
    m_attempts = triesLeft(message.as<MSG_RESP_PLAYERBATTLENUMINFO>());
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
