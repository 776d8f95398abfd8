// Installs the screens of best of three.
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

// Connects the model with the windows: the model only announces events, and the listeners here
// pass them on. It has to run before the first event, or that event reaches no window.
void InstallBestOfThreeScreens() {
    Screens::add("Best3RacingFrame", [] { return Best3RacingFrame::Instance(); });
    Screens::add("Best3TeamFrame", [] { return Best3TeamFrame::Instance(); });
    Screens::add("Best3BattleFrame", [] { return Best3BattleFrame::Instance(); });
    Screens::add("Best3BattleReportFrame", [] { return Best3BattleReportFrame::Instance(); });
    StageHub::get().reports.push_back("Best3BattleReportFrame");  // the back key doesn't close it

    BestOfThree::news.listen([](Best3News news) {
        // `Instance` returns an object even if the window was never opened, so the methods called
        // here must cope with being hidden. `Best3TeamFrame::Refresh`, for example, returns at
        // once in that case.
        Best3RacingFrame* season = Best3RacingFrame::Instance();
        switch (news) {
            case Best3News::Season: return season->RefreshOpponent();
            case Best3News::Lineups: return Best3TeamFrame::Instance()->Refresh();
            case Best3News::Battles: return season->UpdateAddTimeBtn();
            case Best3News::Reward: return season->NotifyGetReward();
        }
    });
    BestOfThree::lineupsMissing.listen([](Best3Return to) {
        // The season's window opens again after the line-ups only if the player came from there
        // and it has been loaded before. Otherwise the caller is null, and closing the line-ups
        // opens nothing.
        FormBase* caller = to == Best3Return::Season ? Best3RacingFrame::ifLoaded() : nullptr;
        Best3TeamFrame::Instance()->Show(Best3TeamFrame::Lineups, caller);
    });
    BestOfThree::secondPassed.listen([](float seconds) { Best3RacingFrame::Instance()->Update(seconds); });
    BestOfThree::rankingArrived.listen(
        [](const MSG_RESP_BEST3_RANKING& m) { Best3RacingFrame::Instance()->AppendItem(m); });
    BestOfThree::opponentLineupArrived.listen([](const MSG_RESP_BEST3_OPPONENT_LINEUP& m) {
        Best3RacingFrame::Instance()->RefreshOpponentLineup(m);
    });
    BestOfThree::roundIsOver.listen(
        [](const MSG_RESP_BEST3_BATTLE_ROUND& m) { Best3BattleFrame::Instance()->ShowBattleRoundReport(m); });
    BestOfThree::matchIsOver.listen(
        [](const MSG_RESP_BEST3_BATTLE_RESULT& m) { Best3BattleFrame::Instance()->ShowBattleReport(m); });

    // The line-up window needs no time: its `Update` only checks whether the requested match is
    // still pending.
    PlayerHub::onRefreshUI([](float seconds) {
        Best3BattleFrame::Instance()->Update(seconds);
        Best3TeamFrame::Instance()->Update();
    });
    // `_closeClickEvt` opens the question with the same key, `FormationBestOfThree`, which selects
    // these two answers. Saving leaves the line-up window open, whereas leaving drops the changes
    // and closes it.
    FormationAlertFrame::on(FormationBestOfThree,
                            {.save = [] { Best3TeamFrame::Instance()->SaveFormation(); },
                             .leave = [] { Best3TeamFrame::Instance()->BackFrame(); }});
    // The player may have got a ticket for another battle.
    CItemMgr::onCountChanged([](ItemInfo) { Best3RacingFrame::Instance()->UpdateAddTimeBtn(); });
}
