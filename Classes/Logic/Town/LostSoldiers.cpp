#include "Classes/Logic/Town/LostSoldiers.h"

#include <algorithm>
#include <set>

#include "Classes/Data/Soldiers.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/SoldierKinds.h"
#include "Classes/Logic/Town/SoldierNews.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Net/BaseRecords.h"

namespace {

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
    // Handled like the message about a single barracks.
    playerTraining->Server_RespCreateSoldier(
        MSG_RESP_SOLDIER{.head = {1404},
                         .barracks = batch.barracks,
                         .soldier = entry.soldier,
                         .seconds = entry.seconds,
                         .count = uint8_t(std::min<uint16_t>(entry.count, UINT8_MAX))});
}

// Adds the soldiers to their barracks again. Their figures are still on the map, so only the numbers are set,
// as by a message of the server.
void countAgain(const PlayerBase::TrainedSoldiers& fallen) {
    for (const auto& [barracks, kinds] : fallen) {
        const auto there = player().GetTrainedSoldiers().find(barracks);
        if (there == player().GetTrainedSoldiers().end()) continue;
        MSG_RESP_SOLDIERINFO m{};
        m.head = {1401};
        m.barracks = uint16_t(barracks);
        for (auto [soldier, count] : kinds)
            if (const auto left = there->second.find(soldier); left != there->second.end())
                m.soldiers[m.count++] = {soldier, uint16_t(left->second + count)};
        player().Server_RespSoldierInfo(m);
    }
}

}  // namespace

void takeBatch(const MSG_RESP_CREATESOLDIER_BATCH& m) {
    for (const SoldierBatchCreate& batch : Message::entries(m.barracks, m.count))
        for (const auto& entry : Message::entries(batch.soldiers, batch.count))
            if (m.mode == BatchTrains)
                queued(batch, entry);
            else
                playerTraining->finish(batch.barracks, entry.soldier, entry.count);
    SoldierNews::queueChanged();
    StepManager::Instance()->checkStep();
    player().UpdateBarrackSpace();
}

std::vector<LostSquad> initCanBuildSoldierSize() {
    std::vector<LostSquad> fitting;
    for (const auto& [barracks, kinds] : player().lostSoldiers) {
        int room = Training::capacity(barracks) - playerTraining->queuedSpace(barracks);
        std::vector<LostSquad> lost;
        for (auto [soldier, count] : kinds)
            if (soldierKind(soldier)) lost.push_back({barracks, soldier, count});
        std::ranges::stable_sort(lost, std::greater{},
                                 [](const LostSquad& squad) { return soldierKind(squad.soldier)->Space; });
        for (LostSquad& squad : lost) {
            const int space = std::max<int>(soldierKind(squad.soldier)->Space, 1);
            squad.count = std::clamp(room / space, 0, squad.count);
            room -= squad.count * space;
            if (squad.count > 0) fitting.push_back(squad);
        }
    }
    return fitting;
}

int GetCanBuildSoldierSize() {
    std::set<uint16_t> kinds;
    for (const LostSquad& squad : initCanBuildSoldierSize()) kinds.insert(squad.soldier);
    return int(kinds.size());
}

void RequestCreateSoldierBatch(const std::vector<SoldierBatchCreate>& barracks, bool credits,
                               BatchMode mode) {
    for (size_t i = 0; i < barracks.size(); i += BatchSize) {
        auto m = request<MSG_REQUEST_CREATESOLDIER_BATCH>();
        m.count = uint8_t(std::min(BatchSize, barracks.size() - i));
        std::copy_n(barracks.begin() + ptrdiff_t(i), m.count, m.barracks);
        m.credits = credits;
        m.mode = mode;
        sendOnce(m);
    }
}

void DeadBattleRecordLostSoldier(const PlayerBase::TrainedSoldiers& fallen) {
    // The battle has subtracted the dead soldiers, but left their figures on the map. So they are added again
    // first: `AddTrainedSoldiers` then removes them with their figures.
    countAgain(fallen);
    for (const auto& [barracks, kinds] : fallen)
        for (auto [soldier, count] : kinds) {
            player().lostSoldiers[barracks][soldier] += count;
            player().AddTrainedSoldiers(barracks, soldier, -count);
        }
}

void ReviveBattleRecordLostSoldier(const PlayerBase::TrainedSoldiers& fallen) { countAgain(fallen); }
