// Installs the screens of the Drill Yards, which are called barracks in code, and of the Drill School.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/LostSoldiers.h"
#include "Classes/Logic/Town/SoldierNews.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Barracks/BarracksAllBuyAlertFrame.h"
#include "Classes/UI/Barracks/BarracksAllFrame.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Barracks/TrainingFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "engine/base/FormatText.h"

namespace {

void RespCreateSoldierBatch(const MSG_RESP_CREATESOLDIER_BATCH& m) {
    constexpr uint32_t textDoneFor = 60535;
    auto* refill = BarracksAllFrame::Instance();
    if (m.failed) {
        say(BarracksAllFrame::TextNoLonger);
        return refill->RefreshShow();
    }
    takeBatch(m);
    auto* offer = BarracksAllBuyAlertFrame::Instance();
    if (m.mode == BatchTrains) {
        refill->Close(true);
        if (offer->isCanShow()) offer->Show();
    } else if (m.credits == offer->price()) {
        say(Texts::Finish);
    } else {  // the price has changed since the offer opened
        say(engine::formatText(GetTextInfo(textDoneFor), m.credits));
    }
}

}  // namespace

void InstallBarracks() {
    auto* yard = BarracksFrame::Instance();
    auto* school = TrainingFrame::Instance();
    SoldierNews::queueChanged.listen([=] { yard->Refresh(); });
    // The window about a building lists the soldiers in it.
    SoldierNews::squadChanged.listen(
        [](int32_t barracks) { BuildUpgradeFrame::Instance()->Reflash(barracks); });
    SoldierNews::levelsChanged.listen([=] { school->Refresh(); });
    PlayerHub::onRefreshUI([=](float seconds) {
        yard->Update(seconds);
        school->Update(seconds);
    });
    Messages::on<MSG_RESP_CREATESOLDIER_BATCH>(RespCreateSoldierBatch);
    Screens::add("BarracksFrame", [] { return BarracksFrame::Instance(); });
    Screens::add("TrainingFrame", [] { return TrainingFrame::Instance(); });
    Screens::add("BarracksAllFrame", [] { return BarracksAllFrame::Instance(); });
    Screens::add("BarracksAllBuyAlertFrame", [] { return BarracksAllBuyAlertFrame::Instance(); });
    HomeNews::on(News::LostSoldiers, {.waits = [] { return GetCanBuildSoldierSize() > 0; },
                                      .open = [](Building*) { Screens::show("BarracksAllFrame"); }});
    PaidActions::on(PayTrainLost, [](const PaidArgs& a) {
        RequestCreateSoldierBatch(BarracksAllFrame::Instance()->batch(), a.credits, BatchTrains);
    });
    // Nothing asks for this payment at present, since the offer has a button of its own.
    PaidActions::on(PayTrainLostNow,
                    [](const PaidArgs&) { BarracksAllBuyAlertFrame::Instance()->finishTraining(); });
}
