#include "Classes/UI/Flame/FlameFrame.h"

#include <cmath>

#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextRecords = 34648,
    TextNoFlame = 44015,
    TextNotYet = 44022,
    TextOverview = 44026,
    TextFetch = 44027,
    TextGuard = 44028
};

// From left to right; the first is "CanvasTab_1".
constexpr struct {
    E_FlameFrameTab page;
    uint32_t text;
} tabs[] = {{FlameOverview, TextOverview},
            {FlameGrabList, TextFetch},
            {FlameDefendList, TextGuard},
            {FlameRecords, TextRecords}};

// For the pages on which the player chooses a hero, returns the list of guilds or thieves, since these pages
// have its tab and lead back to it. For all other pages, returns the page itself.
E_FlameFrameTab listOf(E_FlameFrameTab page) {
    if (page == FlameGrab) return FlameGrabList;
    if (page == FlameDefend) return FlameDefendList;
    return page;
}

}  // namespace

void FlameFrame::Show(E_FlameFrameTab page, FormBase* caller) {
    m_caller = caller;
    FormBase::Show();
    for (FlamePage* each : m_pages) each->reset();
    RequestFlameInfo();
    open(page);
}

void FlameFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!IsShow()) return;
    RequestFlameInfo();
    open(m_page);
}

void FlameFrame::Close(bool animated) {
    m_overview.stop();
    FormBase::Close(animated);
}

void FlameFrame::_doClose() {
    m_overview.stop();
    FormBase::_doClose();
}

void FlameFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"});
    m_tabs.onChoose([this](int tab) { tapTab(tab); });
    for (FlamePage* each : m_pages) each->attach(this);
    onClick("InfoImg", [this] { EventHelpFrame::Instance()->Show(this, EventHelpFlame); });
    onClick("BackImg", [this] { back(); });
}

void FlameFrame::_setText() {
    FormBase::_setText();
    for (int i = 0; i < m_tabs.count(); ++i) m_tabs.setText(i, tabs[i].text);
    for (FlamePage* each : m_pages) each->setText();
}

FlamePage& FlameFrame::page() {
    switch (m_page) {
        case FlameOverview: break;
        case FlameGrabList: return guilds;
        case FlameDefendList: return thieves;
        case FlameGrab:
        case FlameDefend: return heroes;
        case FlameRecords: return records;
    }
    return m_overview;
}

void FlameFrame::open(E_FlameFrameTab opened) {
    m_page = opened;
    for (int i = 0; i < m_tabs.count(); ++i)
        if (tabs[i].page == listOf(m_page)) m_tabs.select(i);
    for (FlamePage* each : m_pages) each->show(each == &page());
    show("BackImg", m_page != listOf(m_page) || m_caller);
    page().open();
    Reflash();
}

void FlameFrame::tapTab(int tab) {
    const E_FlameFrameTab tapped = tabs[tab].page;
    if (tapped == FlameGrabList || tapped == FlameDefendList) {
        if (!playerFlame->isKnown()) return;
        if (playerFlame->opensIn() > 0) return say(TextNotYet);
        if (playerFlame->info().rank == -1) return say(TextNoFlame);
    }
    open(tapped);
}

void FlameFrame::back() {
    if (m_page != listOf(m_page)) return open(listOf(m_page));
    closeToCaller();
}

void FlameFrame::Reflash() {
    if (!IsShow()) return;
    page().refresh();
    showOwnGuild();
}

// Shows the player's guild above the lists, if it has a rank among the flames.
void FlameFrame::showOwnGuild() {
    const MSG_RESP_FLAME_INFO& info = playerFlame->info();
    show("SelfInfoCanvs", page().isList() && playerFlame->isKnown() && info.rank != -1);
    auto* own = get<D_Canvas>("SelfInfoCanvs");
    showBanner(own->Find<D_Image>("MarkImg"), Guild::record().banner);
    own->SetText("NameLabel", text(Guild::record().name));
    own->SetText("NumLabel", engine::formatText("%d/%d", info.value, info.most));
    own->SetText("RankLabel", std::to_string(info.rank + 1));
}

void FlameFrame::Update(float seconds) {
    if (IsShow()) page().update(int(std::lround(seconds)));
}
