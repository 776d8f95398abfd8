#include "Classes/UI/Heroes/HeroFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/IGuideFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {
enum : uint32_t { TextTitle = 990104, TextNeedsBell = 34219 };
constexpr uint16_t Bell = 2;
}  // namespace

// --- Showing and closing

void HeroFrame::Show() {
    if (IsShow()) return;
    if (!GetMainPlayer()->IsBuilt(Bell)) return say(TextNeedsBell);
    FormBase::Show();
}

void HeroFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "HeroMainCanvs");
    find(m_info, "HeroInfoCanvs");
    onClick("BackImg", &HeroFrame::_backClickEvt);
    onClick("FrameBkgCanvs", &HeroFrame::_formClick, Silent);
    initList();
    initInfo();
    initDevour();
}

void HeroFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
}

void HeroFrame::_initData() {
    FormBase::_initData();
    if (m_nShowUserId != GetMainPlayer()->GetUserId()) {
        m_hero = 0;
        m_listOffset.reset();
    }
    m_return = nullptr;
    for (D_Canvas* filter : m_filters) filter->setTag(0);
    ChangeTab(HeroTabList);
}

void HeroFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    PayAlertFrame::Instance()->Close();
    if (GameFrame* city = GameFrame::Instance()) city->CheckPlayAchievementTask();
    StopHeroEffect();
}

void HeroFrame::_doClose() {
    FormBase::_doClose();
    if (m_tab == HeroTabList) m_listOffset = m_heroes->GetViewOffset().x;
}

// --- The views

void HeroFrame::ChangeTab(E_HeroFrameTab tab) {
    if (!layout()) return;
    m_tab = tab;
    StopHeroEffect();
    for (D_Canvas* filter : m_filters) filter->setVisible(tab == HeroTabList);
    show("PreferenceImg", tab == HeroTabList);
    _reflashHeroTab();
    _showHeroMain(tab == HeroTabList);
    _showHeroInfo(tab == HeroTabInfo, false);
    _showHeroDevour(tab == HeroTabDevour);
}

void HeroFrame::Refresh() {
    if (!IsShow()) return;
    if (m_tab == HeroTabInfo && !hero()) return ChangeTab(HeroTabList);  // he has gone
    if (m_tab == HeroTabInfo) _showHeroInfo(true, true);
    if (m_tab == HeroTabDevour) _refreshDevour();
    StepManager::Instance()->checkStep(true);
}

// A guide that points at somebody in the list can't go on without it.
void HeroFrame::Update() {
    if (!IsShow() || m_tab == HeroTabList) return;
    constexpr int pointsAtHim = 1;
    for (Guide guide : {Guide::HeroPromotion, Guide::HeroAwake})
        if (StepManager::Instance()->IsRunning(guide) && Guides::get(guide)->step() == pointsAtHim)
            StepManager::Instance()->Pause();
}

void HeroFrame::_backClickEvt(D_Control*) {
    StopHeroEffect();
    if (BaseFrame* frame = m_return) {
        m_return = nullptr;
        return frame->ShowFrame();
    }
    const bool deeper = m_tab == HeroTabInfo && (m_sources.isShown() || m_page == PageFate);
    ChangeTab(deeper ? HeroTabInfo : HeroTabList);
}

// --- The hero who is shown

Hero* HeroFrame::hero() const { return GetMainPlayer()->GetHeroById(m_hero); }

void HeroFrame::_initHero(const Hero* hero) { m_hero = uint32_t(hero->GetID()); }

void HeroFrame::ShowHeroInfo(const Hero* hero) {
    if (!hero) return;
    _initHero(hero);
    ChangeTab(HeroTabInfo);
}

// Its list stays as it was.
bool HeroFrame::open() {
    if (IsShow()) return true;
    m_return = nullptr;
    layout() ? ShowFrame() : Show();
    return IsShow();
}

void HeroFrame::DirectShowHeroInfo(const Hero* hero) {
    if (hero && !IsShow() && open()) ShowHeroInfo(hero);
}

void HeroFrame::ShowHeroTalentInfo(const Hero* hero) {
    if (!open()) return;
    ShowHeroInfo(hero);
    _changeHeroBaseInfoSubTab(PanelTalent);
}

void HeroFrame::ShowHeroDevour() {
    if (!hero()) return;
    ShowFrame();
    ChangeTab(HeroTabDevour);
}

void HeroFrame::DirectShowHeroDevour(const Hero* hero) {
    if (!hero || IsShow() || !open()) return;
    _initHero(hero);
    ChangeTab(HeroTabDevour);
}

// --- Effects

void HeroFrame::play(int effect, D_Control* control) { m_effects.add(effect, control); }

void HeroFrame::StopHeroEffect() { m_effects.stop(); }

void HeroFrame::ShowFor(const ScreenTarget& target) {
    const Hero* hero = GetMainPlayer()->GetHeroById(target.hero);
    if (!hero) return Show();
    target.tab == HeroTabDevour ? DirectShowHeroDevour(hero) : DirectShowHeroInfo(hero);
}
