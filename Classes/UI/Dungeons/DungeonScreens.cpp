// Installs the screens of the Fog Road.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/Modes.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "Classes/UI/Dungeons/DungenMainFrame.h"
#include "Classes/UI/Town/GameFrame.h"

namespace {

// Sweeps a dungeon once more, from the report of the last sweep.
void sweepAgain(const T_DungenInfo& dungeon) {
    if (GetMainPlayer()->GetEctypeNum()) {
        if (GetMainPlayer()->GetMoney() < Dungeons::sweepPrice(dungeon)) return say(Texts::NotWithSparks);
        return SweepDungen(dungeon.ID);
    }
    if (playerItemUse->CanUseItem(SweepTicket))
        return ItemUsePopFrame::Instance()->UseItem(UseForDungeons, SweepTicket);
    BattleReportFrame::Instance()->backToTown();
    FunctionHelp::WantToDo(HelpDungeon, DungenMainFrame::Instance());
}

}  // namespace

void InstallDungeonScreens() {
    Screens::add("DungenMainFrame", [] { return DungenMainFrame::Instance(); });
    Screens::add("CleanHeroSetting", [] { return CleanHeroSetting::Instance(); });
    ItemUse::onUsed(CleanHeroSetting::TicketAndSweep,
                    [] { CleanHeroSetting::Instance()->DoRequestInstanceClean(); });
    PaidActions::on(PayCleanHeroSetting,
                    [](int stage) { CleanHeroSetting::Instance()->Show(SweepsDungeon, stage); });
    PlayerHub::on(PlayerHub::Tick::Dungeon,
                  [](float seconds) { DungenMainFrame::Instance()->Update(seconds); });
    Dungeons::attemptsChanged.listen([] { DungenMainFrame::Instance()->Update(0); });
    Dungeons::rewarded.listen([](uint16_t valley, int first, int last) {
        GetRewardFrame::Instance()->GoShowEctypeReward(valley, first, last);
    });
    Dungeons::swept.listen([](const Dungeons::Sweep& sweep) {
        playerNotices->tell(
            [sweep] {
                BattleReportFrame* report = BattleReportFrame::Instance();
                report->setHeroAddExpMap(sweep.gains);
                report->ShowDungeonCleanInfo(sweep.dungeon, sweep.learned, sweep.heroClips,
                                             [&dungeon = sweep.dungeon] { sweepAgain(dungeon); });
            },
            {"CleanHeroSetting", "DungenMainFrame", "BattleReportFrame"});
    });
    offersChanged.listen([](bool noVideo) {
        if (noVideo) DungenMainFrame::Instance()->ResetTapJoyStatus();
    });
}
