// The tasks on the Notice Board: up to ten small tasks with a time limit, then a pause until the next board.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"

struct T_RewardTaskCompleteInfo;
struct T_RewardTaskInfo;

// By what the amounts of a task are multiplied, if the value is true.
struct TaskFactors {
    bool perTask = false;           // the number of tasks on the board
    bool forRemainingTime = false;  // the time that was left when the last reward was collected
};

class RewardTasks {
public:
    enum State : int16_t { Unknown = -1, NoBoard = 0, Running = 1, Pausing = 2 };
    static constexpr int FirstBoardPrice = 10'000;  // coins
    // Values of `MakeId` for which the code has rules of its own. `ForTimeLeft`: the reward for finishing the
    // board early.
    enum Kind : uint16_t { ForGuild = 109, TakesResources = 110, TakesSoldiers = 111, ForTimeLeft = 200 };
    static constexpr int TakesCoins = 20;  // `TaskType` of tasks that take coins; other resources are dew

    State state() const { return m_state; }
    int countdown() const;                 // whole seconds, until the board or the pause is over
    int quickFinishes = 0, refreshes = 0;  // today
    const std::map<uint16_t, ExtBattleTask>& tasks() const { return m_tasks; }  // by id
    // The board's own task: to collect the rewards of a number of the others.
    const std::optional<ExtBattleTask>& milestone() const { return m_milestone; }
    // Copies one of `tasks`. Returns false if the board hasn't got it.
    bool GetNormalRewardTask(uint16_t id, ExtBattleTask& task) const;
    int collectedTasks() const;  // for how many tasks the player has collected the reward

    // Computes a requirement or a reward that grows with the player. `rate` is a text like
    // "what%share,divisor[,more]" and means `m_scale` * share / divisor + more; "what" isn't used. For other
    // texts, returns -1.
    int GetNeedNum(const std::string& rate, TaskFactors factors = {}) const;
    int needed(const T_RewardTaskInfo& task) const;  // the progress that completes the task
    // The amount in `text`, which is a number or a rate for `GetNeedNum`.
    int amount(const std::string& text, TaskFactors factors = {}) const;

    // The steps of the board's own task: how many tasks have to be collected for each, and their rewards.
    static std::array<int, 3> milestoneSteps(const T_RewardTaskCompleteInfo& board);
    std::vector<Goods> milestoneRewards(const T_RewardTaskCompleteInfo& board) const;

    // Whether a New Task Slip can be used, which ends the pause between two boards.
    bool CanUseRefreshCDCard() const { return m_state == Pausing && m_left > 0; }
    // Returns how the map shows the Notice Board; nothing until the server has sent its state.
    std::optional<BoardLook> boardLook() const;

    // --- Messages of the server
    void SetExtBattletaskInfo(const MSG_RESP_EXTBATTLETASKINFO& message);
    // Returns the task's id if its reward has just been collected, else 0. For `milestone` always 0.
    uint16_t UpdateBattleTaskInfo(const MSG_RESP_UPDATEBATTLETASKINFO& message);
    // Stores how much time was left. Returns the id of the task that gives the reward for this time.
    uint16_t RemainTimeTaskAward(const MSG_RESP_REMAINTIMETASKAWARD& message);
    void update(float seconds);

private:
    State m_state = Unknown;
    float m_left = 0;  // seconds until the board or the pause is over
    // Values for `GetNeedNum`.
    uint32_t m_scale = 0,  // the factor by which amounts grow
        m_remaining = 0;   // the seconds for which `forRemainingTime` pays
    std::map<uint16_t, ExtBattleTask> m_tasks;
    std::optional<ExtBattleTask> m_milestone;
};

extern PerAccount<RewardTasks> rewardTasks;
