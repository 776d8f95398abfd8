// Soldiers who were lost in battles, and can be trained again.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/SoldierRecords.h"

// Lost soldiers of one kind from one barracks.
struct LostSquad {
    int32_t barracks;
    uint16_t soldier;
    int count;
};

// The lost soldiers who fit into the training queues now, by barracks. Those who need most space come first.
std::vector<LostSquad> initCanBuildSoldierSize();
int GetCanBuildSoldierSize();  // how many kinds of lost soldiers fit into the queues

// Orders soldiers for several barracks, with as many requests as necessary. `credits`: sparks pay for missing
// dew.
void RequestCreateSoldierBatch(const std::vector<SoldierBatchCreate>& barracks, bool credits, BatchMode mode);

// Handles the server's answer to `RequestCreateSoldierBatch`.
void takeBatch(const MSG_RESP_CREATESOLDIER_BATCH& batch);

// For battles that decide only at their end whether losses count.
// Losses count: removes the dead soldiers.
void DeadBattleRecordLostSoldier(const PlayerBase::TrainedSoldiers& fallen);
// Losses don't count: returns all dead soldiers.
void ReviveBattleRecordLostSoldier(const PlayerBase::TrainedSoldiers& fallen);
