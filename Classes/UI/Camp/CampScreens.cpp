#include "Classes/UI/Camp/CampScreens.h"

#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Camp/CampDungeonDailyFrame.h"
#include "Classes/UI/Camp/CampDungeonFrame.h"
#include "Classes/UI/Camp/CampDungeonHelpFrame.h"
#include "Classes/UI/Camp/CampDungeonRewardPopFrame.h"
#include "Classes/UI/Camp/CampDungeonTeamFrame.h"

void InstallCampScreens() {
    Screens::add("CampDungeonFrame", [] { return CampDungeonFrame::Instance(); });
    Screens::add("CampDungeonTeamFrame", [] { return CampDungeonTeamFrame::Instance(); });
    Screens::add("CampDungeonDailyFrame", [] { return CampDungeonDailyFrame::Instance(); });
    Screens::add("CampDungeonHelpFrame", [] { return CampDungeonHelpFrame::Instance(); });
    Screens::add("CampDungeonRewardPopFrame", [] { return CampDungeonRewardPopFrame::Instance(); });
    PlayerHub::on(PlayerHub::Tick::CampDungeon, [](float seconds) { CampDungeonFrame::Instance()->Update(seconds); });
    // With a stamp that doubles the day's gifts.
    constexpr int AskDouble = 121;
    Alerts::ok(AskDouble, [](const AlertArgs& a) {
        if (playerCamp->CheckGainDailyRewardValid(int(a[0]))) playerCamp->GainDailyReward(int(a[0]));
    });
}
