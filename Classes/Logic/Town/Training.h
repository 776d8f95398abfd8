// The barracks' training queues. In each of them the first entry is being trained.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"

struct MSG_RESP_BUILDSOLDIERINFO;
struct MSG_RESP_SOLDIER;

// Soldiers of one kind in a queue.
struct BuildSoldier {
    uint16_t soldier = 0;
    int count = 0;
    float seconds = 0;  // how long they all still take, without the soldiers before them
    int32_t each = 0;   // seconds for one soldier
};

class Training {
public:
    using Queue = std::vector<BuildSoldier>;
    // Null for a barracks without a queue.
    const Queue* GetBuildSoldierList(int32_t barracks) const;

    // --- Space for soldiers: what trained ones use, what the queue uses, and whether more fit
    int trainedSpace(int32_t barracks) const;
    int queuedSpace(int32_t barracks) const;
    static int capacity(int32_t barracks);  // -1: no such barracks, or not built yet
    // Whether one more soldier fits into the queue.
    bool CheckCreateSoldierNum(int32_t barracks, uint16_t soldier) const;
    // Whether one more soldier fits among the trained ones.
    bool CheckSoldierSpace(int32_t barracks, uint16_t soldier) const;
    // Whether the whole queue fits among the trained ones.
    bool CheckSpeedSoldier(int32_t barracks) const;

    // --- Requests. `credits`: sparks pay for missing dew
    void CreatSoldier(int32_t barracks, int soldier, bool credits, int count);
    void CancelSoldier(int32_t barracks, int soldier);
    void SpeedSoldier(int32_t barracks);  // finishes the queue for sparks, if all its soldiers fit
    void RequestDeleteSoldier(int32_t barracks, int soldier);  // dismisses a trained soldier

    // Called once a second. Counts down the training times. They stop at 0, since only the server's messages
    // finish soldiers.
    void update(float seconds);
    // Updates the times of a queue after the barracks has changed.
    void _reflashSingleBuildTime(int32_t barracks);

    // --- Answers
    void Server_RespCreateSoldier(const MSG_RESP_SOLDIER& message);
    void Server_RespCancelSoldier(const MSG_RESP_SOLDIER& message);
    void Server_RespSoldierCompleted(const MSG_RESP_SOLDIER& message);
    void Server_RespBuildSoldierInfo(const MSG_RESP_BUILDSOLDIERINFO& message);
    void Server_RespDeleteSoldier(const MSG_RESP_SOLDIER& message);
    // Moves soldiers of one kind, whom the server has finished, from the queue to their barracks.
    void finish(int32_t barracks, uint16_t soldier, int count);

private:
    // Removes a soldier from a queue. The next one of his kind starts from the beginning, or keeps the time
    // for which this one was trained.
    enum NextSoldier { StartsAnew, KeepsTime };
    void removeOne(int32_t barracks, uint16_t soldier, NextSoldier next);
    // The seconds that this barracks needs to train a soldier of this kind.
    int32_t secondsEach(int32_t barracks, uint16_t soldier) const;

    std::map<int32_t, Queue> m_queues;  // by barracks
};

extern PerAccount<Training> playerTraining;

// Requests the training queue of a barracks again.
void RequestBuildSoldierInfo(int32_t barracks);
