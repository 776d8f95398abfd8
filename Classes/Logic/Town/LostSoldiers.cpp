#include "Classes/Logic/Town/LostSoldiers.h"

#include <algorithm>
#include <set>

#include "Classes/Data/Soldiers.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/HomeNews.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Barracks/BarracksAllBuyAlertFrame.h"
#include "Classes/UI/Barracks/BarracksAllFrame.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Barracks/SoldierPage.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextAllDone = 63, TextDoneFor = 60535, TextNoLonger = 60538 };

Player& player() { return *GetMainPlayer(); }

void RemoveLostSoldierById(int32_t barracks, uint16_t soldier, int count) {
    const auto from = player().lostSoldiers.find(barracks);
    if (from == player().lostSoldiers.end()) return;
    const auto lost = from->second.find(soldier);
    if (lost == from->second.end()) return;
    lost->second -= count;
    if (lost->second <= 0) from->second.erase(lost);
}

void queued(const SoldierBatchCreate& batch, const SoldierBatchCreate::Entry& entry) {
    RemoveLostSoldierById(batch.barracks, entry.soldier, entry.count);
    // As if each barracks had been told by itself.
    player().training.Server_RespCreateSoldier(
        Message(MSG_RESP_SOLDIER{{sizeof(MSG_RESP_SOLDIER), 1404},
                                 batch.barracks,
                                 entry.soldier,
                                 entry.seconds,
                                 uint8_t(std::min<uint16_t>(entry.count, UINT8_MAX))}));
}

void finished(const SoldierBatchCreate& batch, const SoldierBatchCreate::Entry& entry) {
    for (int i = 0; i < entry.count; ++i) player().training.take(batch.barracks, entry.soldier, 1, true);
    player().AddTrainedSoldiers(batch.barracks, entry.soldier, entry.count);
}

void Server_RespCreateSoldierBatch(const Message& message) {
    const auto m = message.as<MSG_RESP_CREATESOLDIER_BATCH>();
    if (m.failed) {
        MsgInfoFrame::Instance()->ShowMsgWithTextID(TextNoLonger);
        return BarracksAllFrame::Instance()->RefreshShow();
    }
    const bool trains = m.mode == BatchTrains;
    for (const SoldierBatchCreate& batch : Message::entries(m.barracks, m.count))
        for (const auto& entry : Message::entries(batch.soldiers, batch.count))
            trains ? queued(batch, entry) : finished(batch, entry);
    BarracksFrame::Instance()->Refresh(false);
    player().UpdateBarrackSpace();
    auto* offer = BarracksAllBuyAlertFrame::Instance();
    if (trains) {
        BarracksAllFrame::Instance()->Close(true);
        if (offer->isCanShow()) offer->Show();
    } else if (m.credits == offer->price()) {
        MsgInfoFrame::Instance()->ShowMsgWithTextID(TextAllDone);
    } else {
        MsgInfoFrame::Instance()->ShowMsg(engine::formatText(GetTextInfo(TextDoneFor), m.credits));
    }
}

}  // namespace

std::vector<LostSquad> initCanBuildSoldierSize() {
    std::vector<LostSquad> fitting;
    for (const auto& [barracks, kinds] : player().lostSoldiers) {
        int room = Training::capacity(barracks) - player().training.queuedSpace(barracks);
        std::vector<LostSquad> lost;
        for (auto [soldier, count] : kinds)
            if (soldierKind(soldier)) lost.push_back({barracks, soldier, count});
        std::ranges::stable_sort(lost, std::greater{},
                                 [](const LostSquad& kind) { return soldierKind(kind.soldier)->Space; });
        for (LostSquad& kind : lost) {
            const int space = std::max<int>(soldierKind(kind.soldier)->Space, 1);
            kind.count = std::clamp(room / space, 0, kind.count);
            room -= kind.count * space;
            if (kind.count > 0) fitting.push_back(kind);
        }
    }
    return fitting;
}

int GetCanBuildSoldierSize() {
    std::set<uint16_t> kinds;
    for (const LostSquad& kind : initCanBuildSoldierSize()) kinds.insert(kind.soldier);
    return int(kinds.size());
}

void RequestCreateSoldierBatch(const std::vector<SoldierBatchCreate>& barracks, bool credits,
                               BatchMode mode) {
    for (size_t i = 0; i < barracks.size(); i += BatchSize) {
        auto m = request<MSG_REQUEST_CREATESOLDIER_BATCH>(1420);
        m.count = uint8_t(std::min(BatchSize, barracks.size() - i));
        std::copy_n(barracks.begin() + ptrdiff_t(i), m.count, m.barracks);
        m.credits = credits;
        m.mode = mode;
        send(m);
    }
}

namespace {

// The barracks count them again. Their figures haven't left meanwhile.
void countLostAgain() {
    for (const auto& [barracks, kinds] : player().lostSoldiers) {
        MSG_RESP_SOLDIERINFO m{};
        m.head = {sizeof m, 1401};
        m.barracks = uint16_t(barracks);
        const auto there = player().GetTrainedSoldiers().find(barracks);
        if (there == player().GetTrainedSoldiers().end()) continue;
        for (auto [soldier, count] : kinds)
            if (const auto left = there->second.find(soldier); left != there->second.end())
                m.soldiers[m.count++] = {soldier, uint16_t(left->second + count)};
        player().Server_RespSoldierInfo(Message(m));
    }
}

}  // namespace

void DeadBattleRecordLostSoldier() {
    countLostAgain();
    for (const auto& [barracks, kinds] : player().lostSoldiers)
        for (auto [soldier, count] : kinds) player().AddTrainedSoldiers(barracks, soldier, -count);
}

void ReviveBattleRecordLostSoldier() {
    countLostAgain();
    player().ClearLostSoldier();
}

void InstallLostSoldiers() {
    Messages::on(1421, Server_RespCreateSoldierBatch);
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
