#include "Classes/UI/BestOfThree/BestOfThreeScreens.h"

#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/Screens.h"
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

    PlayerHub::onRefreshUI([](float seconds) { Best3BattleFrame::Instance()->Update(seconds); });
    FormationAlertFrame::on(FormationBestOfThree, {[] { Best3TeamFrame::Instance()->SaveFormation(); },
                                                   [] { Best3TeamFrame::Instance()->BackFrame(); }});
    CItemMgr::onItem([](ItemInfo) { Best3RacingFrame::Instance()->UpdateAddTimeBtn(); });
}
