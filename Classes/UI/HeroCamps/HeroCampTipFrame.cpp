#include "Classes/UI/HeroCamps/HeroCampTipFrame.h"

#include <algorithm>
#include <iterator>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {
enum : uint32_t { TextHeroesGain = 125510, TextKeepsFolksDown = 125511, TextHelpsInBattle = 125512 };
constexpr uint32_t explanations[] = {TextHeroesGain, TextKeepsFolksDown, TextHelpsInBattle};
static_assert(std::size(explanations) == CampSkill, "one for each `CampPanel`, in that order");
}  // namespace

void HeroCampTipFrame::Show(uint16_t camp, CampPanel panel, BaseFrame* caller) {
    m_camp = camp;
    m_panel = panel;
    m_caller = caller;
    FormBase::Show();
}

void HeroCampTipFrame::findSteps(const T_HeroCamp& camp) {
    m_steps.clear();
    int reached = 0;
    for (size_t i = 0; i < camp.Levels.size(); ++i) {
        const int level = CampPanels::levelOf(camp.Levels[i], m_panel);
        if (level <= reached) continue;
        reached = level;
        m_steps.push_back(uint16_t(i + 1));
    }
    // Begins with the guardian's present level, or with level 1 if he still sleeps.
    const int now = std::max<int>(GetMainPlayer()->GetProtectorLvl(m_camp), 1);
    m_step = int(std::upper_bound(m_steps.begin(), m_steps.end(), now) - m_steps.begin());
}

void HeroCampTipFrame::_initUI() {
    FormBase::_initUI();
    m_panels.attach(get<D_Canvas>("CanvasMain"));
    const auto turn = [this](int step) {
        m_step = std::clamp(m_step + step, 1, std::max(int(m_steps.size()), 1));
        _reflash();
    };
    onClick("CanvasMain.PreBtnCanvs", [=] { turn(-1); });
    onClick("CanvasMain.NextBtnCanvs", [=] { turn(1); });
    onClick("BackImg", [this] { closeToCaller(); });
}

void HeroCampTipFrame::_setText() {
    FormBase::_setText();
    setText("CanvasMain.PreBtnCanvs.Label", Texts::Previous);
    setText("CanvasMain.NextBtnCanvs.Label", Texts::Next);
}

void HeroCampTipFrame::_initData() {
    FormBase::_initData();
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(m_camp);
    if (!camp) return;
    findSteps(*camp);
    show("BackImg", m_caller);
    SetTitle(GetTextInfo(uint32_t(camp->NameID)));
    setText("CanvasMain.ContentLabel", explanations[m_panel - CampStrength]);
    setText("CanvasMain.NameLabel", CampPanels::titleOf(m_panel));
    m_panels.show(m_panel);
    _reflash();
}

void HeroCampTipFrame::_reflash() {
    if (m_step < 1 || size_t(m_step) > m_steps.size()) return;
    const auto* row = heroCampTables().GetHeroCampLvlInfo(m_camp, m_steps[size_t(m_step) - 1]);
    if (!row) return;
    m_panels.fill(*row);
    setText("CanvasMain.LvlLabel", levelTextApart(CampPanels::levelOf(*row, m_panel)));
    enable("CanvasMain.PreBtnCanvs", m_step > 1);
    enable("CanvasMain.NextBtnCanvs", size_t(m_step) < m_steps.size());
}
