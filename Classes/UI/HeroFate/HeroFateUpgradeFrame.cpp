#include "Classes/UI/HeroFate/HeroFateUpgradeFrame.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Guide/GuideNotes.h"
#include "Classes/UI/HeroFate/HeroFate.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"

void HeroFateUpgradeFrame::Show(uint16_t mark) {
    if (!Player_HeroFate::Instance()->GetSingleHeroFateInfo(mark) || !heroFateTables().GetHeroFateInfo(mark))
        return;
    m_mark = mark;
    openOrUpdate();
}

void HeroFateUpgradeFrame::_initUI() {
    FormBase::_initUI();
    m_panel.attach(this, "CanvasMain", PayHeroFate);
    show("BtnGuideHelp", false);  // nothing shows this button at present
    onClick("BtnGuideHelp", [] { Screens::show("GuideFrameStaticHelp", {.tab = HelpFateUpgrade}); });
    m_panel.onShown([this] { _refreshHeroCanvas(); });
    onClick("CanvasMain.HeroCanvs.PreImg", [this] { turn(-1); });
    onClick("CanvasMain.HeroCanvs.NextImg", [this] { turn(1); });
}

void HeroFateUpgradeFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Fate));
    setText("BtnGuideHelp.txt", Texts::Help);
    m_panel.setText();
}

void HeroFateUpgradeFrame::_initData() {
    FormBase::_initData();
    m_panel.forgetRequest();
    m_shownHero = 0;
    if (!m_mark) m_mark = Player_HeroFate::Instance()->firstFamily();
    m_panel.show(m_mark);
}

void HeroFateUpgradeFrame::_doClose() {
    m_panel.forgetRequest();
    m_light.stop();
    FormBase::_doClose();
}

std::vector<uint16_t> HeroFateUpgradeFrame::familiesOfValley() const {
    std::vector<uint16_t> marks;
    const auto& fates = Player_HeroFate::Instance()->GetHeroFates();
    const auto own = fates.find(m_mark);
    if (own == fates.end()) return marks;
    for (const auto& [mark, fate] : fates)
        if (fate.map == own->second.map) marks.push_back(mark);
    return marks;
}

void HeroFateUpgradeFrame::turn(int step) {
    const std::vector<uint16_t> marks = familiesOfValley();
    const auto at = std::find(marks.begin(), marks.end(), m_mark) - marks.begin() + step;
    if (at < 0 || size_t(at) >= marks.size()) return;
    m_mark = marks[size_t(at)];
    m_panel.show(m_mark);
}

void HeroFateUpgradeFrame::_refreshHeroCanvas() {
    const auto* fate = Player_HeroFate::Instance()->GetSingleHeroFateInfo(m_mark);
    const T_HeroInfo* kind = fate ? heroTables().GetHeroInfo(fate->hero) : nullptr;
    if (!kind) return;
    auto* canvas = get<D_Canvas>("CanvasMain.HeroCanvs");
    const std::vector<uint16_t> marks = familiesOfValley();
    canvas->Show("PreImg", marks.front() != m_mark);
    canvas->Show("NextImg", marks.back() != m_mark);
    canvas->SetText("StarNum", std::to_string(fate->level));
    if (std::exchange(m_shownHero, kind->Id) == kind->Id) return;
    ShowHeroOnStage(canvas->Find<D_Image>("HeroImg"), canvas->Find<D_Image>("BkImg"), *kind, m_light);
    canvas->SetText("TitleCanvs.NameLabel", uint32_t(kind->NameID));
}

void HeroFateUpgradeFrame::RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer) {
    if (!IsShow()) return m_panel.forgetRequest();
    if (!m_panel.RespHeroFateUpgrade(answer)) return Close();
    m_mark = m_panel.mark();
}

void HeroFateUpgradeFrame::ReflashItem() {
    if (IsShow()) m_panel.refresh();
}
