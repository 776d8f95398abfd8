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
    enum : uint32_t { TextDoneFor = 60535, TextNoLonger = 60538 };
    auto* lost = BarracksAllFrame::Instance();
    if (m.failed) {
        say(TextNoLonger);
        return lost->RefreshShow();
    }
    takeBatch(m);
    auto* offer = BarracksAllBuyAlertFrame::Instance();
    if (m.mode == BatchTrains) {
        lost->Close(true);
        if (offer->isCanShow()) offer->Show();
    } else if (m.credits == offer->price()) {
        say(Texts::Finish);
    } else {
        say(engine::formatText(GetTextInfo(TextDoneFor), m.credits));
    }
}

}  // namespace

void InstallBarracks() {
    auto* barracks = BarracksFrame::Instance();
    auto* school = TrainingFrame::Instance();
    SoldierNews::queueChanged.listen([=] { barracks->Refresh(); });
    SoldierNews::squadChanged.listen(
        [](int32_t id) { BuildUpgradeFrame::Instance()->Reflash(id); });  // this window lists the soldiers
    SoldierNews::levelsChanged.listen([=] { school->Refresh(); });
    PlayerHub::onRefreshUI([=](float seconds) {
        barracks->Update(seconds);
        school->Update(seconds);
    });
    Messages::on<MSG_RESP_CREATESOLDIER_BATCH>(RespCreateSoldierBatch);
    Screens::add("BarracksFrame", [] { return BarracksFrame::Instance(); });
    Screens::add("TrainingFrame", [] { return TrainingFrame::Instance(); });
    Screens::add("BarracksAllFrame", [] { return BarracksAllFrame::Instance(); });
    Screens::add("BarracksAllBuyAlertFrame", [] { return BarracksAllBuyAlertFrame::Instance(); });
    HomeNews::on(News::LostSoldiers, {.waits = [] { return GetCanBuildSoldierSize() > 0; },
                                      .open =
                                          [](Building* barracks) {
                                              Screens::show("BarracksAllFrame",
                                                            {.building = barracks ? barracks->GetID() : 0});
                                          }});
    PaidActions::on(PayTrainLost, [](const PaidArgs& a) {
        RequestCreateSoldierBatch(BarracksAllFrame::Instance()->batch(), a.credits, BatchTrains);
    });
    PaidActions::on(PayTrainLostNow, [](const PaidArgs&) {
        RequestCreateSoldierBatch(BarracksAllBuyAlertFrame::Instance()->batch(), true, BatchFinishes);
    });
}
