/*
 * Fills three balls with a tower's bonus levels and explains one of them when it is tapped.
 * `attach` has to come first, since the other methods use the canvases that it finds. `show` and
 * `update` both lead to `fill`, which stores the level and the texts in each `Ball`. A tap builds
 * the hint from these stored values, so the hint matches the ring that was drawn last.
 */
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

constexpr int FullRing = 7;  // the level at which the ring is complete
// Ordered by quality: the index of a name is the index of its ball and the quality that `fill`
// looks up.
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

void TowerBalls::show(PlayerBase& owner, const Building& tower) { fill(owner, tower, false); }
void TowerBalls::update(PlayerBase& owner, const Building& tower) { fill(owner, tower, true); }

void TowerBalls::fill(PlayerBase& owner, const Building& tower, bool animated) {
    constexpr float growSeconds = 0.3f;
    // A building without a crew would be shown as the first kind of tower.
    const int kind = std::max(towerKind(kindOf(*tower.GetBuildInfo())), 0);
    const auto& bonuses = owner.GetBuildingBindHeroLevelInfo(tower.GetID());
    for (size_t quality = 0; quality < m_balls.size(); ++quality) {
        Ball& ball = m_balls[quality];
        // A quality without an entry counts as level 0 with no experience, so its ball is still
        // drawn, with an empty ring.
        const auto bonus = std::ranges::find(bonuses, quality, &BuildingBindHeroExpLevel::quality);
        const int exp = bonus == bonuses.end() ? 0 : int(bonus->exp);
        const T_BuildingBindHeroLevelInfo* now = bonus == bonuses.end() ? nullptr : bonus->row;
        const int level = now ? now->level : 0;
        // Null if there is no row after this level, so each use below checks it.
        const T_BuildingBindHeroLevelInfo* next = heroBonusTables().GetBuildingBindHeroLevelInfoNext(
            uint16_t(kind), uint8_t(quality), uint8_t(level));
        // A row has the text of its own effect in `TextId` and that of the following level in
        // `NameId`. Below the first level there is no such row, so the preview comes from the next
        // row's own `TextId`.
        if (now) {
            ball.effectText = uint32_t(now->TextId);
            ball.nextEffectText = uint32_t(now->NameId);
        } else {
            ball.effectText = TextNothingYet;
            ball.nextEffectText = next ? uint32_t(next->TextId) : 0;
        }
        ball.canvas->SetPicture("BallImg", formatText("ui/res/heroTower/ball_%d_%d.png", kind, int(quality)));
        ball.canvas->SetText("ExpLabel", formatText("%d/%d", exp, next ? int(next->Exp) : 0));
        // `show` sets the ring each time and at once; `update` moves it only if the level has
        // changed. Level 3 of 7 gives 3 * 100 / 7, about 42.9 percent; the cast to float keeps the
        // fraction.
        if (!animated || level != ball.level)
            ball.canvas->Find<D_TimerImage>("RingImg")->SetProgressValue(float(level) * 100 / FullRing,
                                                                         animated ? growSeconds : 0);
        ball.level = level;
    }
}

void TowerBalls::explain(size_t quality) {
    const Ball& ball = m_balls[quality];
    m_hint->SetText("LabelTip", formatText(GetTextInfo(TextBall), ball.level));
    m_hint->SetText("LabelCur", ball.effectText);
    m_hint->SetText("LabelNext", ball.nextEffectText);
    popOver(m_hint, ball.canvas->Find("BallImg"));
    if (m_explained) m_explained(int(quality));
}
