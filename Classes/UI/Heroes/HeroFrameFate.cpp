// A hero's fate as a page of his screen, and the sources of his strength.
#include "Classes/Data/Heroes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/UI/HeroCamps/HeroCampFrame.h"
#include "Classes/UI/HeroFate/HeroFate.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
constexpr const char* fatePage = "HeroInfoCanvs.FateUpgradeCanvs";
enum : uint32_t { TextNeedsPower = 34549, TextNoFate = 123098 };
}  // namespace

// --- His fate

void HeroFrame::initFate() {
    m_fate.attach(this, fatePage, PayFateOfHeroScreen);
    m_fate.setText();
    // Nobody else is shown until the answer may have come.
    m_fate.onSent([this] {
        SetButtonNextEnable(false);
        m_left->run(Sequence::create(
            {Delay::create(1), Call::create(bind(this, [this] { SetButtonNextEnable(true); }))}));
    });
}

void HeroFrame::SetButtonNextEnable(bool on) {
    for (const char* arrow : {"PreImg", "NextImg"}) m_left->Enable(arrow, on);
}

void HeroFrame::_refreshFateUpgrade() {
    const Hero* hero = this->hero();
    if (!hero || !hero->GetHeroInfo()) return;
    const int32_t power = Player_Power::Instance()->GetFeatureOpenBattlePower(FeatureHeroFate);
    const bool open = int64_t(GetMainPlayer()->GetBattlePower()) >= power;
    const uint16_t mark = hero->GetHeroInfo()->Mark;
    auto* page = get<D_Canvas>(fatePage);
    m_fate.forgetRequest();
    const bool shown = open && Player_HeroFate::IsHeroFateOpen(mark) && m_fate.show(mark);
    page->Show("BottomCanvs", shown);
    page->Show("TipCanvs_1", !shown);
    if (shown) return;
    page->Show("AtrCanvs", false);
    page->Show("HeroListCanvs", false);
    page->SetText("TipCanvs_1.Tip", !open && !hero->GetHeroInfo()->UnFight
                                        ? formatText(GetTextInfo(TextNeedsPower), power)
                                        : GetTextInfo(TextNoFate));
}

void HeroFrame::RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer) {
    if (!IsShow() || m_tab != HeroTabInfo || m_page != PageFate) return m_fate.forgetRequest();
    if (!m_fate.RespHeroFateUpgrade(answer)) Close();
}

void HeroFrame::ReflashItem() {
    if (IsShow() && m_tab == HeroTabInfo && m_page == PageFate) m_fate.refresh();
}

// --- The sources of his strength

void HeroFrame::initSources() {
    m_sources.attach(this, "HeroInfoCanvs.HeroAtrrMoreCanvs");
    m_sources.setText();
    m_sources.onHero([this](uint32_t id) {
        if (const Hero* hero = GetMainPlayer()->GetHeroById(id)) _initHero(hero);
        _HeroInfo_RefreshLeft();
    });
    m_sources.onGo([this](HeroSource source) { goToSource(source); });
}

void HeroFrame::_showAddMoreAttribute() {
    if (!hero()) return;
    m_base->setVisible(false);
    m_left->setVisible(false);
    m_sources.show(m_hero);
}

void HeroFrame::goToSource(HeroSource source) {
    if (!hero()) return;
    const T_HeroInfo& kind = *hero()->GetHeroInfo();
    switch (source) {
        case SourceVerseLevel:
        case SourceVerses: return ShowHeroPosy(hero());
        case SourceSoulArms:
            return hero()->GetSoulArms() ? SoulArmsInfoFrame::Instance()->ShowSoulArmsUpgradeInfo(hero())
                                         : _HeroInfo_ChangeTab(PageSoulArms);
        case SourceRefining: return SoulArmsInfoFrame::Instance()->ShowSoulArmsRefineInfo(hero());
        case SourceSkins:
            return HeroManualFrame::Instance()->ShowHeroSkinByMark(kind.Mark, HeroSkinPage::Worn);
        case SourceFate: return _HeroInfo_ChangeTab(PageFate);
        case SourceGuardian:
            HeroCampFrame::Instance()->Show();
            return HeroCampFrame::Instance()->_setCurHeroCampId(kind.Race);
        default: return _peakClickEvt(nullptr);
    }
}
