// Installs the screens of ranks.
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/NobilityMessages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Nobility/BattlePowerAddFrame.h"
#include "Classes/UI/Nobility/NobilityFrame.h"
#include "Classes/UI/Nobility/NobilityInfoPopFrame.h"
#include "Classes/UI/Nobility/NobilityUpLevelFrame.h"

void InstallNobility() {
    Screens::add("NobilityFrame", [] { return NobilityFrame::Instance(); });
    Screens::add("NobilityInfoPopFrame", [] { return NobilityInfoPopFrame::Instance(); });
    Screens::add("NobilityUpLevelFrame", [] { return NobilityUpLevelFrame::Instance(); });
    Screens::add("BattlePowerAddFrame", [] { return BattlePowerAddFrame::Instance(); });
    PlayerNews::battlePowerAdded.listen(
        [](int gain) { BattlePowerAddFrame::Instance()->SetBattlePower(gain); });
    // A gain that couldn't be shown at once is shown later.
    StageHub::get().everySecond.listen([](float) {
        const int gain = GetMainPlayer()->pendingBattlePower;
        if (gain > 0 && GameLogic::Instance()->GetState() == StateMainCity && BattlePowerAddFrame::mayShow())
            BattlePowerAddFrame::Instance()->SetBattlePower(gain);
    });
    Messages::on<MSG_RESP_GAINNOBILITYAWARD>([](auto& message) {
        GetMainPlayer()->SetNobilityGainAward(message.taken);
        NobilityFrame::Instance()->UpdateNobility();
    });
    PaidActions::on(PayNobilityGift, [](int32_t gift) { RequestBuyNobilityGift(gift); });
}
