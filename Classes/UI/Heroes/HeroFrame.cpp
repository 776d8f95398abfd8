#include "Classes/UI/Heroes/HeroFrame.h"

#include "Classes/Data/Heroes.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/HeroOrder.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Guide/IGuideFrame.h"
#include "Classes/UI/HeroCamps/HeroCampFrame.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextTitle = 990104, TextNoGoodHero = 34329, TextHero = 113005, TextNoFate = 123098 };

// The pages about one hero, and the names of their tabs, in the order of `Page`.
constexpr const char* pages[] = {"HeroInfoCanvs.BaseInfoCanvs", "HeroInfoCanvs.HeroPosyCanvs",
                                 "HeroInfoCanvs.SoulArmsCanvs", "HeroInfoCanvs.FateUpgradeCanvs"};
constexpr uint32_t pageNames[] = {TextHero, Texts::Verses, Texts::Heirlooms, Texts::Fate};
// Tabs of the lessons: for the hero's level, and for his skill.
constexpr uint32_t lessonNames[] = {Texts::Learn, Texts::Practice};

}  // namespace

HeroFrame::HeroFrame() : FormBase("hero.xml") {}
HeroFrame* HeroFrame::Instance() { return single<HeroFrame>(); }

// --- Opening and closing

void HeroFrame::Show() {
    if (IsShow()) return;
    if (!GetMainPlayer()->IsBuilt(Houses::CallingBell)) return say(whyNoHouse(Houses::CallingBell));
    FormBase::Show();
}

void HeroFrame::_initUI() {
    FormBase::_initUI();
    find(m_info, "HeroInfoCanvs");
    static_assert(std::size(pages) == PageCount && std::size(pageNames) == PageCount);
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        find(m_tabs[i], "CanvasTab_" + std::to_string(i + 1));
        onClick(m_tabs[i], &HeroFrame::_tabBtnClick);
    }
    onClick("BackImg", [this] { goBack(); });
    onClick("SkillBackImg", [this] { leaveLessons(); });
    onClick(
        "FrameBkgCanvs", [this] { m_list.foldFilters(); }, Silent);

    m_list.attach(this, &m_effects);
    m_list.onHero([this](uint32_t hero) { ShowHeroInfo(GetMainPlayer()->GetHeroById(hero)); });
    m_lessons.attach(this, &m_effects,
                     [this] { HeroHandleFrame::Instance()->goShow(m_hero, HandleSkill, m_return); });

    m_figure.attach(this, m_info->Find<D_Canvas>("LeftCanvs"), &m_effects);
    m_figure.onTurn([this](uint32_t hero) {
        m_hero = hero;
        Refresh();
    });
    m_base.attach(this, get<D_Canvas>(pages[PageBase]));
    m_base.onLessons([this] {
        m_return = nullptr;
        ChangeTab(HeroTabDevour);
    });
    m_base.onSources([this] { _showAddMoreAttribute(); });
    m_posy.attach(this, get<D_Canvas>(pages[PageInscriptions]));
    m_soulArms.attach(this, get<D_Canvas>(pages[PageSoulArms]));
    m_fate.attach(this, pages[PageFate], PayUpgradeHero);
    m_fate.setText();
    m_fate.onSent([this] { m_figure.lockArrows(); });
    m_sources.attach(this, "HeroInfoCanvs.HeroAtrrMoreCanvs");
    m_sources.setText();
    m_sources.onHero([this](uint32_t id) {
        if (const Hero* hero = GetMainPlayer()->GetHeroById(id)) {
            m_hero = id;
            m_figure.show(*hero);
        }
    });
    m_sources.onGo([this](HeroSource source) { goToSource(source); });
}

void HeroFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
}

void HeroFrame::_initData() {
    FormBase::_initData();
    const bool newUser = m_nShowUserId != GetMainPlayer()->GetUserId();
    if (newUser) m_hero = 0;
    m_return = nullptr;
    m_list.reset(newUser);
    ChangeTab(HeroTabList);
}

void HeroFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    PayAlertFrame::Instance()->Close();
    if (GameFrame* city = GameFrame::Instance()) city->CheckPlayAchievementTask();
    m_effects.stop();
}

void HeroFrame::_doClose() {
    FormBase::_doClose();
    if (m_tab == HeroTabList) m_list.keepPlace();
}

// --- The three views

void HeroFrame::ChangeTab(E_HeroFrameTab tab) {
    if (!layout()) return;
    m_tab = tab;
    m_effects.stop();
    if (D_Control* title = optional("TitleBkgCanvs")) title->setVisible(tab == HeroTabList);
    if (m_pTitleLabel) m_pTitleLabel->setVisible(tab == HeroTabList);
    show("BackImg", tab == HeroTabInfo);
    show("SkillBackImg", tab == HeroTabDevour);
    if (tab == HeroTabList)
        m_list.show();
    else
        m_list.hide();
    m_info->setVisible(tab == HeroTabInfo);
    showTabs();
    m_posy.show(nullptr);  // hides the page for versecraft
    if (tab == HeroTabInfo) _showHeroInfo(Anew);
    if (tab == HeroTabDevour)
        m_lessons.show(m_hero);
    else
        m_lessons.hide();
}

void HeroFrame::Refresh() {
    if (!IsShow()) return;
    if (m_tab != HeroTabList && !hero()) return ChangeTab(HeroTabList);  // the hero was removed
    if (m_tab == HeroTabInfo) _showHeroInfo(Keep);
    if (m_tab == HeroTabDevour) m_lessons.refresh();
    StepManager::Instance()->checkStep(true);
}

// Pauses guides that point at a hero in the list, if the list isn't shown.
void HeroFrame::Update() {
    if (!IsShow() || m_tab == HeroTabList) return;
    constexpr int pointsAtHim = 1;  // the step in which the guide points at the hero
    for (Guide guide : {Guide::HeroPromotion, Guide::HeroAwake})
        if (StepManager::Instance()->IsRunning(guide) && Guides::get(guide)->step() == pointsAtHim)
            StepManager::Instance()->Pause();
}

void HeroFrame::goBack() {
    m_effects.stop();
    if (BaseFrame* frame = m_return) {
        m_return = nullptr;
        return frame->ShowFrame();
    }
    // From these two pages, the player returns to the hero's first page.
    const bool isDeeper = m_tab == HeroTabInfo && (m_sources.isShown() || m_page == PageFate);
    ChangeTab(isDeeper ? HeroTabInfo : HeroTabList);
}

void HeroFrame::leaveLessons() {
    BaseFrame* from = m_return;
    m_return = nullptr;  // if the lessons open again later, they have another way back
    ChangeTab(HeroTabInfo);
    if (!from) return;
    Close();
    from->ShowFrame();
}

void HeroFrame::showTabs() {
    const int selected = m_tab == HeroTabDevour ? int(HandleSkill) : int(m_page);
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        // Some pages about a hero belong to the layouts of other features. If such a page is missing, its tab
        // is hidden.
        const bool lesson = m_tab == HeroTabDevour && i < std::size(lessonNames);
        m_tabs[i]->setVisible(lesson || (m_tab == HeroTabInfo && optional(pages[i])));
        m_tabs[i]->SetText("Label", lesson ? lessonNames[i] : pageNames[i]);
        showTab(m_tabs[i], m_tabs[i]->getTag() == selected);
    }
}

void HeroFrame::_tabBtnClick(D_Control* tab) {
    if (m_tab == HeroTabDevour) {
        if (hero()) HeroHandleFrame::Instance()->goShow(m_hero, E_HeroHandle(tab->getTag()), m_return);
        return;
    }
    if (tab->getTag() == PageInscriptions && !GetMainPlayer()->CheckBattlePower(VersesNeedPower)) return;
    _HeroInfo_ChangeTab(Page(tab->getTag()));
}

// --- Opening it for a hero

Hero* HeroFrame::hero() const { return GetMainPlayer()->GetHeroById(m_hero); }

// Opens the window as it was left; the first time, with the list. Returns false if that isn't possible, or if
// one of the list's guides has begun: with those, the player chooses the hero himself.
bool HeroFrame::open() {
    if (IsShow()) return true;
    m_return = nullptr;
    if (layout())
        ShowFrame();
    else
        Show();
    const auto isRunning = [](Guide guide) { return StepManager::Instance()->IsRunning(guide); };
    return IsShow() && std::ranges::none_of(HeroListPage::guides, isRunning);
}

void HeroFrame::ShowFor(const ScreenTarget& target) {
    const Hero* hero = GetMainPlayer()->GetHeroById(target.hero);
    if (!hero) return Show();
    if (target.tab == HeroTabDevour)
        DirectShowHeroDevour(hero);
    else
        DirectShowHeroInfo(hero);
}

void HeroFrame::ShowHeroInfo(const Hero* hero) {
    if (!hero) return;
    m_hero = uint32_t(hero->GetID());
    ChangeTab(HeroTabInfo);
}

void HeroFrame::DirectShowHeroInfo(const Hero* hero) {
    if (hero && !IsShow() && open()) ShowHeroInfo(hero);
}

void HeroFrame::ShowHeroTalentInfo(const Hero* hero) {
    if (!open()) return;
    ShowHeroInfo(hero);
    m_base.open(HeroBasePage::PanelTalent);
}

void HeroFrame::ShowHeroDevour() {
    if (!hero() && layout()) m_hero = m_list.first();
    if (!hero()) return;
    ShowFrame();
    ChangeTab(HeroTabDevour);
}

void HeroFrame::DirectShowHeroDevour(const Hero* hero) {
    if (!hero || IsShow() || !open()) return;
    m_hero = uint32_t(hero->GetID());
    ChangeTab(HeroTabDevour);
}

void HeroFrame::showPage(const Hero* hero, Page page) {
    if (!hero || !open()) return;
    ShowHeroInfo(hero);
    _HeroInfo_ChangeTab(page);
}

bool HeroFrame::ShowHeroPosy() {
    Player* player = GetMainPlayer();
    if (!player->IsBuilt(Houses::CallingBell)) {
        say(whyNoHouse(Houses::CallingBell));
        return false;
    }
    if (!player->CheckBattlePower(VersesNeedPower)) return false;
    const Hero* best = nullptr;
    for (auto [id, hero] : player->GetHeroList())
        if (hero->GetHeroInfo() && hero->GetHeroInfo()->Star >= VersesNeedStars &&
            (!best || SortHero(hero, best)))
            best = hero;
    if (best)
        ShowHeroPosy(best);
    else
        say(TextNoGoodHero);
    return best;
}

// --- Everything about one hero: his picture on the left, and his pages

void HeroFrame::_showHeroInfo(bool keep) {
    if (keep) {
        refreshPage(Keep);
    } else {
        m_base.talents().forgetRequest();
        _HeroInfo_ChangeTab(PageBase);
    }
    const Hero* hero = this->hero();
    if (IsShow() && hero && hero->GetHeroInfo()) m_figure.show(*hero);
}

void HeroFrame::_HeroInfo_ChangeTab(Page page) {
    m_page = page;
    for (size_t i = 0; i < std::size(pages); ++i)
        if (D_Control* canvas = optional(pages[i])) canvas->setVisible(i == size_t(page));
    if (page != PageInscriptions) m_posy.show(nullptr);
    showTabs();
    m_sources.hide();
    m_figure.setVisible(true);
    m_figure.showLowerPart(page != PageFate);
    refreshPage(Anew);
}

void HeroFrame::refreshPage(bool keep) {
    const Hero* hero = this->hero();
    if (!IsShow() || !hero || !hero->GetHeroInfo()) return;
    switch (m_page) {
        case PageInscriptions: return m_posy.show(hero);
        case PageSoulArms: return m_soulArms.show(hero);
        case PageFate: return _refreshFateUpgrade(*hero, keep);
        case PageBase: return m_base.show(*hero, keep);
    }
}

void HeroFrame::_refreshFateUpgrade(const Hero& hero, bool keep) {
    const int32_t power = Player_Power::GetFeatureOpenBattlePower(FeatureHeroFate);
    const bool isOpen = int64_t(GetMainPlayer()->GetBattlePower()) >= power;
    const uint16_t mark = hero.GetHeroInfo()->Mark;
    auto* page = get<D_Canvas>(pages[PageFate]);
    if (!keep) m_fate.forgetRequest();
    const bool shown = isOpen && Player_HeroFate::IsHeroFateOpen(mark) && m_fate.show(mark, keep);
    page->Show("BottomCanvs", shown);
    page->Show("TipCanvs_1", !shown);
    if (shown) return;
    page->Show("AtrCanvs", false);
    page->Show("HeroListCanvs", false);
    page->SetText("TipCanvs_1.Tip", !isOpen && hero.fights()
                                        ? engine::formatText(GetTextInfo(Texts::NeedsPower), power)
                                        : GetTextInfo(TextNoFate));
}

void HeroFrame::_showAddMoreAttribute() {
    if (!hero()) return;
    m_base.setVisible(false);
    m_figure.setVisible(false);
    m_sources.show(m_hero);
}

void HeroFrame::goToSource(HeroSource source) {
    if (!hero()) return;
    const T_HeroInfo& kind = *hero()->GetHeroInfo();
    switch (source) {
        case SourceVerseLevel:
        case SourceVerses: return ShowHeroPosy(hero());
        case SourceSoulArms:
            if (!hero()->GetSoulArms()) return _HeroInfo_ChangeTab(PageSoulArms);
            return SoulArmsInfoFrame::Instance()->ShowSoulArmsUpgradeInfo(hero());
        case SourceRefining: return SoulArmsInfoFrame::Instance()->ShowSoulArmsRefineInfo(hero());
        case SourceSkins:
            return HeroManualFrame::Instance()->ShowHeroSkinByMark(kind.Mark, HeroSkinPage::Worn);
        case SourceFate: return _HeroInfo_ChangeTab(PageFate);
        case SourceGuardian:
            HeroCampFrame::Instance()->Show();
            return HeroCampFrame::Instance()->_setCurHeroCampId(kind.Race);
        case SourcePeak: return HeroPeakLevelFrame::Instance()->ShowType(PeakRing, m_hero);
        case HeroSources_End: return;
    }
}

// --- Answers

void HeroFrame::MainCanvas_AddHeroGrid() {
    if (IsShow() && m_tab == HeroTabList) m_list.MainCanvas_AddHeroGrid();
}

void HeroFrame::RespActiveTalent(uint32_t id, int kind, bool success) {
    m_base.talents().forgetRequest();
    if (success && id == m_hero && IsShow() && m_tab == HeroTabInfo) m_base.talents().RespActiveTalent(kind);
}

void HeroFrame::ReflashPetList() {
    if (IsShow() && m_tab == HeroTabInfo && hero()) m_base.ReflashPetList(*hero());
}

void HeroFrame::RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& answer) {
    Refresh();
    if (isOn(PageInscriptions)) m_posy.RespInlayHeroPosy(answer);
}

void HeroFrame::RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer) {
    if (!isOn(PageFate)) return m_fate.forgetRequest();
    if (!m_fate.RespHeroFateUpgrade(answer)) Close();
}

void HeroFrame::ReflashItem() {
    if (isOn(PageFate)) m_fate.refresh();
}
