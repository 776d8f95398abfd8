#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/BestOfThree/Best3BattleFrame.h"
#include "Classes/UI/BestOfThree/Best3BattleReportFrame.h"
#include "Classes/UI/BestOfThree/Best3RacingFrame.h"
#include "Classes/UI/BestOfThree/Best3TeamFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"

void InstallBestOfThreeScreens() {
    Screens::add("Best3RacingFrame", [] { return Best3RacingFrame::Instance(); });
    Screens::add("Best3TeamFrame", [] { return Best3TeamFrame::Instance(); });
    Screens::add("Best3BattleFrame", [] { return Best3BattleFrame::Instance(); });
    Screens::add("Best3BattleReportFrame", [] { return Best3BattleReportFrame::Instance(); });
    StageHub::get().reports.push_back("Best3BattleReportFrame");

    BestOfThree::news.listen([](Best3News news) {
        Best3RacingFrame* home = Best3RacingFrame::Instance();
        switch (news) {
            case Best3News::Season: return home->RefreshOpponent();
            case Best3News::Lineups: return Best3TeamFrame::Instance()->Refresh();
            case Best3News::Battles: return home->UpdateAddTimeBtn();
            case Best3News::Reward: return home->NotifyGetReward();
        }
    });
    BestOfThree::lineupsMissing.listen([](bool thenRivals) {
        Best3TeamFrame::Instance()->Show(Best3TeamFrame::Lineups,
                                         thenRivals ? Best3RacingFrame::ifLoaded() : nullptr, 0);
    });
    BestOfThree::secondPassed.listen([](float seconds) { Best3RacingFrame::Instance()->Update(seconds); });
    BestOfThree::ranked.listen(
        [](const MSG_RESP_BEST3_RANKING& m) { Best3RacingFrame::Instance()->AppendItem(m); });
    BestOfThree::looked.listen([](const MSG_RESP_BEST3_OPPONENT_LINEUP& m) {
        Best3RacingFrame::Instance()->RefreshOpponentLineup(m);
    });
    BestOfThree::matchIsOver.listen(
        [](const MSG_RESP_BEST3_BATTLE_RESULT& m) { Best3BattleFrame::Instance()->ShowBattleReport(m); });
    BestOfThree::roundIsOver.listen(
        [](const MSG_RESP_BEST3_BATTLE_ROUND& m) { Best3BattleFrame::Instance()->ShowBattleRoundReport(m); });

    PlayerHub::onRefreshUI([](float seconds) {
        Best3BattleFrame::Instance()->Update(seconds);
        Best3TeamFrame::Instance()->Update();
    });
    FormationAlertFrame::on(FormationBestOfThree,
                            {.save = [] { Best3TeamFrame::Instance()->SaveFormation(); },
                             .leave = [] { Best3TeamFrame::Instance()->BackFrame(); }});
    CItemMgr::onCountChanged([](ItemInfo) { Best3RacingFrame::Instance()->UpdateAddTimeBtn(); });
}
