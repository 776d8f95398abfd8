#include "Classes/UI/Activity/ActivityExFrame.h"

#include <algorithm>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/ActivityGameFrame.h"
#include "Classes/UI/Activity/ActivityPanels.h"
#include "Classes/UI/Base/TapOn.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "Classes/Widgets/QZScrollLabel.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"

using namespace engine;

namespace {

// The first two tabs list notices and games. The type that the server has sent first is on the first tab.
// `ActivityLinkTab` has the other tabs.
enum Tab { FirstTab, SecondTab };

enum : uint32_t { TextTitle = 993758, TextNotices = 1828, TextGames = 1830 };

std::map<int, ActivityLink>& links() {
    static std::map<int, ActivityLink> all;
    return all;
}

}  // namespace

const std::string ActivityExFrame::Content = "RightCanvas.ContentCanvas.";

void ActivityExFrame::lead(ActivityLinkTab tab, ActivityLink to) { links()[tab] = std::move(to); }

ActivityExFrame::ActivityExFrame()
    : FormBase("ActivityEx.xml"), m_pictures("ActivityEx", [this](const std::string&) { reflashNotice(); }) {
    for (int kind = 0; kind < ActivityKinds; ++kind)
        m_panels[kind] = ActivityPanel::create(ActivityKind(kind));
}
ActivityExFrame::~ActivityExFrame() = default;

// --- Opening and closing

void ActivityExFrame::_initUI() {
    FormBase::_initUI();
    find(m_entries, "LeftCanvas.AcListBox");
    m_tabs.attach(this, {"TopCanvs.Btn_1", "TopCanvs.Btn_2", "TopCanvs.Btn_3", "TopCanvs.Btn_4"});
    m_tabs.onChoose([this](int tab) { tabClick(tab); });
    onClick(Content + "InfoImg", [this] { showInfo(true); });
    onClick(Content + "BackImg", [this] {
        const AC_Outline_Info* entry = activities->selected();
        if (ActivityPanel* panel = entry ? panelOf(entry->mark) : nullptr) panel->back();
    });
    // The buttons at the bottom belong to a notice, or lead back from the long text about a game.
    for (const char* button : {"BottomCanvs.Canvs_1.Btn", "BottomCanvs.Canvs_2.Btn"})
        onClick(Content + button, [this] {
            if (isInfoShown())
                showInfo(false);
            else
                noticeClick();
        });
    for (int kind = 0; kind < ActivityKinds; ++kind) {
        auto* canvas = get<D_Canvas>(Content + ActivityPanel::canvasName(ActivityKind(kind)));
        m_panels[kind]->attach(*this, canvas);
        // Games that are played on this page have no button `Btn`.
        onClick(canvas->GetControl("Btn"), &ActivityExFrame::_playClick);
    }

    // The long text and the notices can scroll.
    auto* info = get<D_Canvas>(Content + "InfoCanvas");
    auto* label = info->Find<D_Label>("Label");
    m_info = QZScrollLabel::create(label);
    m_info->setPosition(label->getPosition());
    label->setVisible(false);
    info->Append(m_info, "ScrollContent");
    auto* notice = get<D_Canvas>(Content + "NoticeCanvas");
    m_notice = makeControl<D_ScrollView>(float(notice->Width()), float(notice->Height()));
    notice->Append(m_notice, "ScrollContent");
    for (const char* part : {"Label", "ImgCanvas"}) notice->Show(part, false);
}

void ActivityExFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("LoadingCanvs.Label", Texts::UntyingRibbons);
    setText("RightCanvas.ContentLoading.Label", Texts::UntyingRibbons);
    for (const auto& [tab, link] : links()) m_tabs.setText(tab, link.name);
    for (const auto& panel : m_panels) panel->setText();
}

void ActivityExFrame::Show() {
    if (IsShow()) return;
    activities->ClearData();
    m_isListed = false;
    FormBase::Show();
    if (IsShow()) RequestAcInfo();
}

void ActivityExFrame::Refresh() {
    if (!IsShow()) return;
    reflashSel();
    reflashRed();
    refreshLinkTabs();
}

void ActivityExFrame::Close(bool animated) {
    m_flights.stop();
    FormBase::Close(animated);
}

void ActivityExFrame::_initData() {
    FormBase::_initData();
    std::vector<int> types;
    for (const AC_Outline_Info& entry : activities->entries)
        if (std::ranges::find(types, entry.type) == types.end()) types.push_back(entry.type);
    if (!types.empty() && std::ranges::find(types, activities->selectedType) == types.end())
        activities->selectedType = types[0];
    const MSG_RESP_AC_INFO& info = activities->info();
    const bool known = info.user == ownId();
    for (int tab : {FirstTab, SecondTab}) {
        m_types[tab] = size_t(tab) < types.size() ? types[size_t(tab)] : -1;
        m_tabs.setText(tab, m_types[tab] == NoticeEntry ? TextNotices : TextGames);
        m_tabs.tab(tab)->Show("Label", m_types[tab] >= 0);
        m_tabs.tab(tab)->SetTouchEnable(m_types[tab] >= 0);
        m_tabs.show(tab, m_isListed && !types.empty());
    }
    for (const auto& [tab, link] : links()) m_tabs.show(tab, m_isListed);
    const std::string theme = formatText("ui/res/ActivityEx/theme_%d.png", info.theme);
    setPicture("LeftCanvas.ThemeImg", exists(theme) ? theme : "ui/res/ActivityEx/theme_0.png");
    show("LeftCanvas.ThemeImg", known);  // at first it may be the picture of another fair
    show("LoadingCanvs", !known);
    show(Content + "InfoCanvas", false);
    showInfoButton(false);
    selectType(activities->selectedType);
    selectMark(activities->selectedMark);
    refreshLinkTabs();
}

void ActivityExFrame::tabClick(int tab) {
    if (auto link = links().find(tab); link != links().end()) {
        Close();
        return Screens::show(link->second.screen);
    }
    selectType(m_types[tab]);
    selectMark(-1);
}

void ActivityExFrame::selectType(int type) {
    activities->selectedType = type;
    const int tab = type >= 0 && type == m_types[SecondTab] ? SecondTab : FirstTab;
    m_tabs.select(tab);
    m_entries->RemoveAll();
    for (const AC_Outline_Info& entry : activities->entries) {
        if (entry.type != type) continue;
        auto* row = m_entries->Append()->Find<D_Canvas>("ItemCanvs");
        row->setTag(entry.mark);
        row->SetText("txt", text(entry.title));
        row->Show("img_s", false);
        row->Show("img_red", !entry.seen);
        onTap(row, this, [this, mark = entry.mark] { selectMark(mark); });
    }
}

void ActivityExFrame::selectMark(int mark) {
    activities->selectedMark = mark;
    if (!activities->selected()) {
        const auto first =
            std::ranges::find(activities->entries, activities->selectedType, &AC_Outline_Info::type);
        activities->selectedMark = first == activities->entries.end() ? -1 : first->mark;
    }
    const AC_Outline_Info* entry = activities->selected();
    for (D_Canvas* row : m_entries->GetItems())
        row->Show("ItemCanvs.img_s", entry && row->Find("ItemCanvs")->getTag() == entry->mark);
    showBack(false);
    show("RightCanvas.ContentLoading", mark >= 0);  // -1, for example with an empty list: nothing loads
    show("RightCanvas.ContentCanvas", false);
    if (entry) RequestAcTag(entry->type, entry->mark);
    m_beginsAnew = true;
    show(Content + "InfoCanvas", false);
    show(Content + "Title");
    reflashSel();
    reflashRed();
}

// --- The chosen entry

ActivityPanel* ActivityExFrame::panelOf(int mark) const {
    const ActivityKind kind = kindOfActivity(mark);
    return kind < ActivityKinds ? m_panels[kind].get() : nullptr;
}

bool ActivityExFrame::isChosen(int mark) const {
    return IsShow() && mark >= 0 && activities->isSelected(ActivityEntry, uint8_t(mark));
}

void ActivityExFrame::recordChanged(int mark) {
    if (isChosen(mark)) reflashSel();
}

void ActivityExFrame::reflashSel() {
    const AC_Outline_Info* entry = activities->selected();
    if (!IsShow() || !entry) return;
    const bool isNotice = entry->type == NoticeEntry;
    show(Content + "NoticeCanvas", isNotice);
    show(Content + "Time", !isNotice);
    const ActivityPanel* shown = isNotice || isInfoShown() ? nullptr : panelOf(entry->mark);
    for (const auto& panel : m_panels) panel->canvas()->setVisible(panel.get() == shown);
    if (isNotice) {
        showInfoButton(false);
        return reflashNotice();
    }
    if (shown) reflashGame();
}

void ActivityExFrame::reflashGame() {
    const int mark = activities->selectedMark;
    ActivityPanel* panel = panelOf(mark);
    const auto caption = panel->caption(mark);
    // The chest is shown even before its long text has arrived.
    const bool ready = caption && (kindOfActivity(mark) == TreasureActivity || activities->content(mark));
    showContent(ready);
    if (!ready) return;
    const bool isOnSecondPage = !m_beginsAnew && get(Content + "BackImg")->isVisible();
    if (!isOnSecondPage) {
        showInfoButton(true);
        setTitle(caption->title);
    }
    show(Content + "BottomCanvs", false);
    panel->show(mark, *caption, std::exchange(m_beginsAnew, false));
    reflashTimes();
}

void ActivityExFrame::showContent(bool ready) {
    show("RightCanvas.ContentLoading", !ready);
    show("RightCanvas.ContentCanvas", ready);
}

// If a game shows its second page, returns to its first page instead of closing.
void ActivityExFrame::onBackKey() {
    D_Control* back = get(Content + "BackImg");
    if (back->IsVisibleEx())
        tapOn(back);
    else
        FormBase::onBackKey();
}

void ActivityExFrame::setTitle(const std::string& title) { setText(Content + "Title.Label", title); }
void ActivityExFrame::showBack(bool shown) { show(Content + "BackImg", shown); }
void ActivityExFrame::showInfoButton(bool shown) { show(Content + "InfoImg", shown); }
D_Canvas* ActivityExFrame::canvasOf(ActivityKind kind) const { return m_panels[kind]->canvas(); }

bool ActivityExFrame::isInfoShown() const { return get(Content + "InfoCanvas")->isVisible(); }

void ActivityExFrame::showInfo(bool shown) {
    const std::string* content = activities->content(activities->selectedMark);
    if (shown && !content) return;
    constexpr bool drawsAtOnce = true;
    if (shown) m_info->SetText(*content, drawsAtOnce);
    show(Content + "InfoCanvas", shown);
    show(Content + "Title", !shown);
    showInfoButton(!shown);
    show(Content + "BottomCanvs", shown);
    show(Content + "BottomCanvs.Canvs_1", shown);
    show(Content + "BottomCanvs.Canvs_2", false);
    setText(Content + "BottomCanvs.Canvs_1.Btn.Label", Texts::Back);
    reflashSel();
}

void ActivityExFrame::_playClick(D_Control*) {
    const int mark = activities->selectedMark;
    if (ActivityPanel* panel = panelOf(mark); panel && isChosen(mark)) panel->open(mark);
}

void ActivityExFrame::fly(const std::vector<RewardFlights::Flight>& flights, std::function<void()> arrived) {
    m_flights.start(this, flights, std::move(arrived));
}

// --- Times and red dots

void ActivityExFrame::Update() {
    if (IsShow()) reflashTimes();
}

void ActivityExFrame::reflashTimes() {
    const int mark = activities->selectedMark;
    ActivityPanel* panel = panelOf(mark);
    if (!panel || !isChosen(mark) || !panel->canvas()->isVisible()) return;
    setText(Content + "Time.Label", besideClock(activityTime(activities->GetAcTime(mark))));
    panel->tick(mark);
}

void ActivityExFrame::SetHitFlag(uint8_t type, uint8_t mark, uint8_t seen) {
    activities->SetHitFlag(type, mark, seen);
    reflashRed();
}

void ActivityExFrame::reflashRed() {
    if (!IsShow()) return;
    for (D_Canvas* row : m_entries->GetItems()) {
        const auto* entry = activities->find(activities->selectedType, row->Find("ItemCanvs")->getTag());
        row->Show("ItemCanvs.img_red", entry && !entry->seen);
    }
    for (int tab : {FirstTab, SecondTab})
        m_tabs.tab(tab)->Show("img_red",
                              std::ranges::any_of(activities->entries, [&](const AC_Outline_Info& entry) {
                                  return entry.type == m_types[tab] && !entry.seen;
                              }));
}

void ActivityExFrame::refreshLinkTabs() {
    if (!IsShow()) return;
    for (const auto& [tab, link] : links()) m_tabs.tab(tab)->Show("img_red", link.hasNews && link.hasNews());
}

void ActivityExFrame::end(int mark) {
    activities->SetAcTime(mark, 0);
    // Other games close their screens when a server's answer says that the game is over.
    if (kindOfActivity(mark) == LuckyMallActivity) Screens::close("LuckMallFrame", false);
    Close();
}

// --- Messages with the current events

void ActivityExFrame::Server_RespAcInfo(const MSG_RESP_AC_INFO& m) {
    constexpr double connectSeconds = 3, readSeconds = 4;
    const std::string address = text(m.address);
    const bool isNew = !activities->documentIsRead || address != activities->document;
    activities->document = address;
    if (address.empty()) {
        activities->documentIsRead = true;
    } else if (isNew) {
        activities->forgetNotices();
        fetch({address, connectSeconds, readSeconds}, [this, address](const HttpResponse& response) {
            // The server may have sent another address meanwhile.
            if (response.ok() && address == activities->document) readDocument(response.body);
        });
    }
    activities->setInfo(m);
    if (IsShow()) _initData();
}

void ActivityExFrame::Server_RespAcOutline(const MSG_RESP_AC_OUTLINE& m) {
    for (const AC_Outline_Info& entry : Message::entries(m.entries, m.count))
        activities->entries.push_back(entry);
    if (m.isLast != 1) return;
    m_isListed = true;
    if (IsShow()) _initData();
}
