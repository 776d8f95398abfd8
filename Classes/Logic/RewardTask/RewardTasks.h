// The tasks on the Notice Board: ten small ones for a while, then a pause until the next.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"

struct T_RewardTaskCompleteInfo;
struct T_RewardTaskInfo;

class RewardTasks {
public:
    enum State : int16_t { Unknown = -1, NoBoard = 0, Running = 1, Pausing = 2 };
    static constexpr int FirstBoardPrice = 10'000;  // coins, for who doesn't want to wait for it

    State state() const { return m_state; }
    int countdown() const;                 // whole seconds, until the board or the pause is over
    int quickFinishes = 0, refreshes = 0;  // today
    const std::map<uint16_t, ExtBattleTask>& tasks() const { return m_tasks; }
    // The task of the board itself: so many others done.
    const std::optional<ExtBattleTask>& milestone() const { return m_milestone; }
    bool GetNormalRewardTask(uint16_t id, ExtBattleTask& task) const;
    int collectedTasks() const;

    // A need or a reward that grows with the player: "what%rate,divisor[,more]". -1 for no such text.
    int GetNeedNum(const std::string& rate, bool perTask = false, bool forRemainingTime = false) const;
    int needed(const T_RewardTaskInfo& task) const;
    // An amount is a number or such a rate.
    int amount(const std::string& text, bool perTask = false, bool forRemainingTime = false) const;

    // What the board itself pays, step by step.
    std::vector<Goods> milestoneRewards(const T_RewardTaskCompleteInfo& board) const;

    bool CanUseRefreshCDCard() const { return m_state == Pausing && m_left > 0; }
    // How the board on the hill looks; see SelfScene::SetBulletinBoardStatus.
    int boardMark() const;

    // --- The server
    void SetExtBattletaskInfo(const MSG_RESP_EXTBATTLETASKINFO& message);
    // The task, when its reward has just been collected; else 0.
    uint16_t UpdateBattleTaskInfo(const MSG_RESP_UPDATEBATTLETASKINFO& message);
    uint16_t RemainTimeTaskAward(const MSG_RESP_REMAINTIMETASKAWARD& message);  // the task
    void update(float seconds);

private:
    State m_state = Unknown;
    float m_left = 0;
    uint32_t m_scale = 0, m_remaining = 0;
    std::map<uint16_t, ExtBattleTask> m_tasks;
    std::optional<ExtBattleTask> m_milestone;
};

extern PerAccount<RewardTasks> rewardTasks;
