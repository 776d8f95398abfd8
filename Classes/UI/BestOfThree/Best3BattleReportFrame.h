// Shows how a match of best of three has ended: its rounds, the rewards, and the player's new level if he has
// reached one.
#pragma once

#include <array>

#include "Classes/Net/NetCenter/BestOfThreeMessages.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class Best3BattleReportFrame : public FormBase {
public:
    Best3BattleReportFrame() : FormBase("Best3BattleReport.xml") {}
    static Best3BattleReportFrame* Instance() { return single<Best3BattleReportFrame>(); }

    // `receipts` and `score` are the player's values before the match.
    void Show(uint32_t receipts, uint32_t score, const MSG_RESP_BEST3_BATTLE_RESULT& result);
    void leave();  // closes the report and the battle

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    void showRounds(const MSG_RESP_BEST3_BATTLE_RESULT& result);
    // Shows the score that the next level needs, and celebrates a new level. `before`, `after`: the score.
    void showLevel(uint32_t before, uint32_t after);

    std::array<LayoutPosition, Best3Rounds> m_places;  // of the rounds
    Effects m_result, m_levels;
};
