// Who fell on the road, and whom the barracks could train again.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/SoldierRecords.h"

struct LostSquad {
    int32_t barracks;
    uint16_t soldier;
    int count;
};

// As many as the queues have room for now, barracks by barracks; who takes most room comes first.
std::vector<LostSquad> initCanBuildSoldierSize();
int GetCanBuildSoldierSize();  // kinds

// In as many requests as it takes.
void RequestCreateSoldierBatch(const std::vector<SoldierBatchCreate>& barracks, bool credits, BatchMode mode);

// The server has done so.
void takeBatch(const MSG_RESP_CREATESOLDIER_BATCH& batch);

// After a battle whose losses count only once it is over: they are lost indeed, or all at home again.
void DeadBattleRecordLostSoldier(const PlayerBase::TrainedSoldiers& fallen);
void ReviveBattleRecordLostSoldier(const PlayerBase::TrainedSoldiers& fallen);
