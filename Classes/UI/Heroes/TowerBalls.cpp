#include "Classes/UI/Heroes/TowerBalls.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int HighestLevel = 7;
constexpr const char* names[] = {"CanvsGreen", "CanvsBlue", "CanvsPurple"};
enum : uint32_t { TextBall = 34145, TextNothingYet = 34146, TextNext = 34147 };

}  // namespace

void TowerBalls::attach(BaseFrame* frame, const std::string& panel, const std::string& hint) {
    m_hint = frame->get<D_Canvas>(hint);
    for (size_t i = 0; i < m_balls.size(); ++i) {
        m_balls[i].canvas = frame->get<D_Canvas>(panel + "." + names[i]);
        onTap(m_balls[i].canvas->Find("BallImg"), frame, [this, i] { explain(i); });
    }
}

void TowerBalls::setText() { m_hint->SetText("LabelTipNext", TextNext); }
void TowerBalls::hideHint() { m_hint->setVisible(false); }

void TowerBalls::show(PlayerBase& owner, const Building& tower, bool animated) {
    const int kind = std::max(towerKind(kindOf(*tower.GetBuildInfo())), 0);
    const auto& levels = owner.GetBuildingBindHeroLevelInfo(tower.GetID());
    for (size_t i = 0; i < m_balls.size(); ++i) {
        Ball& ball = m_balls[i];
        const auto known = std::ranges::find(levels, i, &BuildingBindHeroExpLevel::quality);
        const T_BuildingBindHeroLevelInfo* row = known == levels.end() ? nullptr : known->row;
        const int level = row ? row->level : 0;
        const T_BuildingBindHeroLevelInfo* next =
            heroBonusTables().GetBuildingBindHeroLevelInfoNext(uint16_t(kind), uint8_t(i), uint8_t(level));
        ball.now = row ? uint32_t(row->TextId) : TextNothingYet;
        ball.next = row ? uint32_t(row->NameId) : next ? uint32_t(next->TextId) : 0;
        ball.canvas->SetPicture("BallImg", formatText("ui/res/heroTower/ball_%d_%d.png", kind, int(i)));
        ball.canvas->SetText("ExpLabel", formatText("%d/%d", known == levels.end() ? 0 : int(known->exp),
                                                    next ? int(next->Exp) : 0));
        if (!animated || level != ball.level)
            ball.canvas->Find<D_TimerImage>("RingImg")->SetProgressValue(float(level) * 100 / HighestLevel,
                                                                         animated ? 0.3f : 0);
        ball.level = level;
    }
}

void TowerBalls::explain(size_t quality) {
    const Ball& ball = m_balls[quality];
    m_hint->SetText("LabelTip", formatText(GetTextInfo(TextBall), ball.level));
    m_hint->SetText("LabelCur", ball.now);
    m_hint->SetText("LabelNext", ball.next);
    popOver(m_hint, ball.canvas->Find("BallImg"));
    if (m_asked) m_asked(int(quality));
}
