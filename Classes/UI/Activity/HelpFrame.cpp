#include "Classes/UI/Activity/HelpFrame.h"

#include "Classes/Data/HomeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {

enum : uint32_t { TextHelp = 991512, TextGetStronger = 34829 };

// The two pages. `GrowthPage` has the same title as the second.
enum Page { ThingsToDo, GetStronger };
constexpr uint32_t titles[] = {Texts::ThingsToDo, TextGetStronger};
Page pageOf(int group) { return group == ReadyNow || group == ForBeginners ? ThingsToDo : GetStronger; }

// The id of the hero whom an entry's screen shows: the last one who can fight; 0: none.
uint32_t fighter() {
    uint32_t last = 0;
    for (const auto& [id, hero] : ownHeroes())
        if (hero->fights()) last = id;
    return last;
}

}  // namespace

void HelpFrame::_initUI() {
    FormBase::_initUI();
    find(m_menu, "CanvasLeft.MenuListBox");
    find(m_list, "CanvasMain.ListBox");
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int page) { turnTo(page); });
    m_tip.attach(get<D_Canvas>("CanvasPop"));
    onClick(
        "FrameBkgCanvs", [this] { m_tip.hide(); }, Silent);
}

void HelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextHelp));
    for (int page : {ThingsToDo, GetStronger}) m_tabs.setText(page, titles[page]);
}

void HelpFrame::Show() {
    FormBase::Show();
    RequesCompleteActiveTask(TaskToOpenHelp);
    if (GameFrame* city = GameFrame::Instance()) city->ClearTip(GameFrame::HandToHelp);
    m_tries.clear();
    turnTo(ThingsToDo);
    RequestBattleNum();
}

void HelpFrame::ShowType(uint8_t group) {
    Show();
    turnTo(pageOf(group));
    _selType(group);
}

void HelpFrame::ShowFor(const ScreenTarget& target) {
    if (target.tab)
        ShowType(uint8_t(target.tab));
    else
        Show();
}

// --- Pages and groups

void HelpFrame::turnTo(int page) {
    m_tabs.select(page);
    m_menu->RemoveAll();
    for (const T_GuideHelpTypeInfo& group : homeTables().GetGuideHelpTypes()) {
        if (pageOf(group.ID) != page) continue;
        auto* row = m_menu->Append()->Find<D_Canvas>("ItemCanvas");
        row->setTag(group.ID);
        row->SetText("Label", uint32_t(group.Name));
        onTap(row, this, [this, id = group.ID] { _selType(id); });
    }
    if (m_menu->Count()) _selType(m_menu->Data(0)->Find("ItemCanvas")->getTag());
}

void HelpFrame::_selType(int wanted) {
    m_tip.hide();
    for (D_Canvas* item : m_menu->GetItems()) {
        const bool isChosen = item->Find("ItemCanvas")->getTag() == wanted;
        item->SetPicture("ItemCanvas.Img",
                         isChosen ? "ui/res/button/btn_177_79_sel.png" : "ui/res/button/btn_177_79.png");
    }
    m_counts.clear();
    m_list->RemoveAll();
    for (const T_GuideHelpTypeInfo& group : homeTables().GetGuideHelpTypes())
        if (group.ID == wanted)
            for (const T_GuideHelpInfo& entry : group.entries)
                fillEntry(m_list->Append()->Find<D_Canvas>("ItemCanvas"), entry);
    m_list->AdjustViewAtIndex(0);
    _reflashNum();
}

void HelpFrame::fillEntry(D_Canvas* item, const T_GuideHelpInfo& entry) {
    auto* icon = item->Find<D_Canvas>("IconCanvs");
    onTap(
        icon, this, [=, this, &entry] { m_tip.toggle(icon, uint32_t(entry.CommentID1)); }, Silent);
    const bool isStrongEnough = showGuideEntry(item, entry, this, [this, &entry] {
        m_tip.hide();
        Shortcuts::go(From::Help, entry.CommentID, {.hero = fighter()}, this);
    });
    if (!isStrongEnough) return;
    auto* tries = item->Find<D_Canvas>("NumCanvas");
    tries->setTag(entry.CommentID);
    m_counts.push_back(tries);
}

// --- Tries that are left

void HelpFrame::Server_RespBattleNum(const MSG_RESP_PLAYERBATTLENUMINFO& message) {
    m_tries = triesLeft(message);
    _reflashNum();
}

void HelpFrame::_reflashNum() {
    if (!IsShow()) return;
    for (D_Canvas* canvas : m_counts) {
        auto found = m_tries.find(canvas->getTag());
        canvas->setVisible(found != m_tries.end());
        if (found != m_tries.end()) canvas->SetText("Num", std::to_string(found->second));
    }
}
