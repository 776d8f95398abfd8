#include "Classes/Logic/Town/Training.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/SoldierNews.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/SoldierRecords.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/AudioManager.h"

PerAccount<Training> playerTraining{PlayerHub::Clear::Training};

namespace {
constexpr uint32_t TextDismissed = 34626;

int spaceOf(uint16_t soldier) {
    const T_SoldierInfo* row = soldierTables().GetSoldierInfo(soldier);
    return row ? row->Space : 0;
}

// Returns the queue's entry for a kind of soldiers; the end of the queue if there is none.
Training::Queue::iterator entryOf(Training::Queue& queue, uint16_t soldier) {
    return std::ranges::find(queue, soldier, &BuildSoldier::soldier);
}

void report(int32_t barracks) {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    if (Building* building = GetMainPlayer()->GetBuilding(barracks)) home->UpdateBarrackSpace(building);
    SoldierNews::queueChanged();
    StepManager::Instance()->checkStep();
}

void playTrainedSound(uint16_t soldier) {
    const T_SoldierInfo* kind = soldierTables().GetSoldierInfo(soldier);
    if (kind && kind->Birth_Sound > 0 && GameLogic::Instance()->GetState() == StateMainCity)
        AudioManager::Instance()->PlayEffect(uint16_t(kind->Birth_Sound));
}

void requestFor(Number<MSG_REQUEST_SOLDIER> id, int32_t barracks, int soldier) {
    auto m = request<MSG_REQUEST_SOLDIER>(id);
    m.barracks = barracks;
    m.soldier = soldier;
    send(m);
}

}  // namespace

// --- Space for soldiers

const Training::Queue* Training::GetBuildSoldierList(int32_t barracks) const {
    auto queue = m_queues.find(barracks);
    return queue == m_queues.end() ? nullptr : &queue->second;
}

int Training::trainedSpace(int32_t barracks) const {
    int space = 0;
    const auto& trained = GetMainPlayer()->GetTrainedSoldiers();
    if (auto here = trained.find(barracks); here != trained.end())
        for (auto [soldier, count] : here->second) space += count * spaceOf(soldier);
    return space;
}

int Training::queuedSpace(int32_t barracks) const {
    int space = 0;
    if (const Queue* queue = GetBuildSoldierList(barracks))
        for (const BuildSoldier& entry : *queue) space += entry.count * spaceOf(entry.soldier);
    return space;
}

int Training::capacity(int32_t barracks) {
    const Building* building = GetMainPlayer()->GetBuilding(barracks);
    return building && building->GetBuildLvlInfo() ? building->GetBuildLvlInfo()->Soldiers_Total_Number : -1;
}

bool Training::CheckCreateSoldierNum(int32_t barracks, uint16_t soldier) const {
    return capacity(barracks) >= queuedSpace(barracks) + spaceOf(soldier);
}
bool Training::CheckSoldierSpace(int32_t barracks, uint16_t soldier) const {
    return capacity(barracks) >= trainedSpace(barracks) + spaceOf(soldier);
}
bool Training::CheckSpeedSoldier(int32_t barracks) const {
    return capacity(barracks) >= trainedSpace(barracks) + queuedSpace(barracks);
}

// --- Requests

void Training::CreatSoldier(int32_t barracks, int soldier, bool credits, int count) {
    auto m = request<MSG_REQUEST_CREATESOLDIER>();
    m.barracks = barracks;
    m.soldier = soldier;
    m.count = uint8_t(std::clamp(count, 0, 255));
    m.credits = credits;
    // While the connection is lost, the player doesn't see what he has ordered, and would tap on.
    g_GameSrvConnetState == LinkUp ? send(m) : sendOnce(m);
}

void Training::CancelSoldier(int32_t barracks, int soldier) { requestFor(1405, barracks, soldier); }
void Training::RequestDeleteSoldier(int32_t barracks, int soldier) { requestFor(1416, barracks, soldier); }
void RequestBuildSoldierInfo(int32_t barracks) { send(request(1408, barracks)); }

void Training::SpeedSoldier(int32_t barracks) {
    if (!CheckSpeedSoldier(barracks)) return;
    sendOnce(request(1414, barracks), {1407});
}

// --- Time

int32_t Training::secondsEach(int32_t barracks, uint16_t soldier) const {
    const T_SoldierInfo* row = soldierTables().GetSoldierInfo(soldier);
    const int level = GetMainPlayer()->GetSoldierLevel(soldier);
    const Building* building = GetMainPlayer()->GetBuilding(barracks);
    if (!row || level < 1 || size_t(level) > row->levels.size()) return 0;
    const float shorter =
        building && building->GetBuildLvlInfo() ? building->GetBuildLvlInfo()->Shorten_Time : 0;
    return trainingSeconds(row->levels[size_t(level - 1)].BuildTime, shorter);
}

void Training::update(float seconds) {
    for (auto& [barracks, queue] : m_queues) {
        if (queue.empty()) continue;
        BuildSoldier& first = queue.front();
        // Training stops while the barracks has no space for the soldier.
        if (!CheckSoldierSpace(barracks, first.soldier)) continue;
        // The time stops at that of the other soldiers of this kind, since the next one begins only when the
        // server has finished the first.
        const int timeOfOthers = std::max(first.each * (first.count - 1), 0);
        first.seconds = std::max(first.seconds - seconds, float(timeOfOthers));
    }
}

void Training::_reflashSingleBuildTime(int32_t barracks) {
    auto queue = m_queues.find(barracks);
    if (queue == m_queues.end()) return;
    for (BuildSoldier& entry : queue->second) {
        entry.each = secondsEach(barracks, entry.soldier);
        entry.seconds = std::min(entry.seconds, float(entry.each * entry.count));
    }
}

// --- Changes of the queues

void Training::finish(int32_t barracks, uint16_t soldier, int count) {
    for (int i = 0; i < count; ++i) removeOne(barracks, soldier, StartsAnew);
    GetMainPlayer()->AddTrainedSoldiers(barracks, soldier, count);
    playTrainedSound(soldier);
}

void Training::removeOne(int32_t barracks, uint16_t soldier, NextSoldier next) {
    auto queue = m_queues.find(barracks);
    if (queue == m_queues.end()) return;
    const auto entry = entryOf(queue->second, soldier);
    if (entry == queue->second.end()) return;
    // The time for which the current soldier has already been trained.
    int done = next == StartsAnew ? 0 : int(float(entry->count * entry->each) - entry->seconds);
    if (done < 0 || done >= entry->each) done = 0;
    --entry->count;
    entry->seconds = float(entry->each * entry->count - done);
    if (entry->count > 0) return;
    queue->second.erase(entry);
    if (queue->second.empty()) m_queues.erase(queue);
}

// --- Answers

void Training::Server_RespCreateSoldier(const MSG_RESP_SOLDIER& m) {
    const auto soldier = uint16_t(m.soldier);
    if (!m.count || !soldierTables().GetSoldierInfo(soldier)) return;
    Queue& queue = m_queues[m.barracks];
    auto entry = entryOf(queue, soldier);
    if (entry == queue.end())
        entry = queue.insert(entry, {.soldier = soldier, .each = secondsEach(m.barracks, soldier)});
    entry->count += m.count;
    entry->seconds += float(m.seconds);
    report(m.barracks);
}

void Training::Server_RespCancelSoldier(const MSG_RESP_SOLDIER& m) {
    removeOne(m.barracks, uint16_t(m.soldier), KeepsTime);
    report(m.barracks);
}

void Training::Server_RespSoldierCompleted(const MSG_RESP_SOLDIER& m) {
    finish(m.barracks, uint16_t(m.soldier), 1);
    report(m.barracks);
}

void Training::Server_RespBuildSoldierInfo(const MSG_RESP_BUILDSOLDIERINFO& m) {
    m_queues.erase(m.barracks);
    for (const auto& entry : Message::entries(m.soldiers, m.count))
        m_queues[m.barracks].push_back({.soldier = entry.soldier,
                                        .count = entry.count,
                                        .seconds = float(entry.seconds),
                                        .each = secondsEach(m.barracks, entry.soldier)});
    report(m.barracks);
}

void Training::Server_RespDeleteSoldier(const MSG_RESP_SOLDIER& m) {
    if (!GetMainPlayer()->AddTrainedSoldiers(m.barracks, uint16_t(m.soldier), -1)) return;
    say(TextDismissed);
    report(m.barracks);
}

// Removes soldiers who were given for a task.
static void DonateSoldierTask(const MSG_RESP_DONATESOLDIERTASK& m) {
    for (const auto& squad : Message::entries(m.given, m.count)) {
        GetMainPlayer()->AddTrainedSoldiers(squad.barracks, squad.soldier, -squad.count);
        SoldierNews::soldiersDonated(squad.soldier, squad.count);
        report(squad.barracks);
    }
}

void InstallTraining() {
    Messages::on(1404, *playerTraining, &Training::Server_RespCreateSoldier);
    Messages::on(1406, *playerTraining, &Training::Server_RespCancelSoldier);
    Messages::on(1407, *playerTraining, &Training::Server_RespSoldierCompleted);
    Messages::on(*playerTraining, &Training::Server_RespBuildSoldierInfo);
    Messages::on(1417, *playerTraining, &Training::Server_RespDeleteSoldier);
    Messages::on<MSG_RESP_DONATESOLDIERTASK>(DonateSoldierTask);
    PaidActions::on(PayTrain, [](const PaidArgs& args) {
        const int64_t barracks = args[0], soldier = args[1], count = args[2];
        playerTraining->CreatSoldier(barracks, soldier, args.credits, count);
    });
    PaidActions::on(PayFinishTraining, [](int32_t barracks) { playerTraining->SpeedSoldier(barracks); });
}
