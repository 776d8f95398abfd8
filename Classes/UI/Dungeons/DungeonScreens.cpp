#include "Classes/UI/Dungeons/DungeonScreens.h"

#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "Classes/UI/Dungeons/DungenMainFrame.h"

void InstallDungeonScreens() {
    Screens::add("DungenMainFrame", [] { return DungenMainFrame::Instance(); });
    Screens::add("CleanHeroSetting", [] { return CleanHeroSetting::Instance(); });
    CItemMgr::onUsed(CleanHeroSetting::TicketAndSweep,
                     [] { CleanHeroSetting::Instance()->DoRequestInstanceClean(); });
    PaidActions::on(PayCleanHeroSetting,
                    [](const PaidArgs& a) { CleanHeroSetting::Instance()->Show(SweepsDungeon, int(a[0])); });
    PlayerHub::on(PlayerHub::Tick::Dungeon,
                  [](float seconds) { DungenMainFrame::Instance()->Update(seconds); });
    offersChanged().push_back([](bool gone) {
        if (gone) DungenMainFrame::Instance()->ResetTapJoyStatus();
    });
}
