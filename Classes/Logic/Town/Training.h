// What the barracks train: a queue for each, of which the first entry is at work.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_BUILDSOLDIERINFO;
struct MSG_RESP_SOLDIER;

// Soldiers of one kind that wait their turn.
struct BuildSoldier {
    uint16_t soldier = 0;
    int count = 0;
    float seconds = 0;  // until all of them are done
    int32_t each = 0;
};

class Training {
public:
    using Queue = std::vector<BuildSoldier>;
    // Null for a barracks without one.
    const Queue* GetBuildSoldierList(int32_t barracks) const;

    // --- Room: what stands there, what waits, and one more
    int trainedSpace(int32_t barracks) const;
    int queuedSpace(int32_t barracks) const;
    static int capacity(int32_t barracks);
    bool CheckCreateSoldierNum(int32_t barracks, uint16_t soldier) const;  // in the queue
    bool CheckSoldierSpace(int32_t barracks, uint16_t soldier) const;      // among those who are done
    bool CheckSpeedSoldier(int32_t barracks) const;                        // for the whole queue at once

    // --- Requests
    void CreatSoldier(int32_t barracks, int soldier, bool credits, int count);
    void CancelSoldier(int32_t barracks, int soldier);
    void SpeedSoldier(int32_t barracks);
    void RequestDeleteSoldier(int32_t barracks, int soldier);

    // Once a second. Who is done waits for the server to say so.
    void update(float seconds);
    // A barracks trains faster, or a kind takes longer, from now on.
    void _reflashSingleBuildTime(int32_t barracks);

    // --- Answers
    void Server_RespCreateSoldier(const MSG_RESP_SOLDIER& message);
    void Server_RespCancelSoldier(const MSG_RESP_SOLDIER& message);
    void Server_RespSoldierCompleted(const MSG_RESP_SOLDIER& message);
    void Server_RespBuildSoldierInfo(const MSG_RESP_BUILDSOLDIERINFO& message);
    void Server_RespDeleteSoldier(const MSG_RESP_SOLDIER& message);
    void take(int32_t barracks, uint16_t soldier, int count, bool fromAnew);

private:
    int32_t secondsEach(int32_t barracks, uint16_t soldier) const;
    std::map<int32_t, Queue> m_queues;
};

extern PerAccount<Training> playerTraining;

void InstallTraining();
