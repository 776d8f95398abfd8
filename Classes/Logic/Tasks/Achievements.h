// The player's goals: achievements in several levels, the server's daily tasks, and goals with an extra
// reward for a limited time.
#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/TasksRecords.h"
#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_DELETEACHIEVEMENT;

// Kinds of daily tasks that the client treats differently from the others.
enum E_ActiveTaskKind : uint8_t {
    TaskReportedByClient = 1,  // see RequesCompleteActiveTask
    TaskWithoutReward = 10,
    TaskTwice = 13,  // only listed when its progress is 2 or more
    TaskDoubleProduction = 21,
};

class Achievements {
public:
    // These return null for an unknown id, or if there is no task of this kind.
    const AchievementTask* GetAchievementTask(uint8_t id) const;
    const AchievementTask* GetActiveTask(uint8_t id) const;            // a daily task
    const AchievementTask* GetActiveTaskByMarkId(uint8_t kind) const;  // the first daily task of this kind
    // The description of a daily task.
    const MSG_RESP_ACTIVETASKCOMMENT_TEMP* GetActiveTaskCommentInfo(uint8_t id) const;
    // An achievement's extra reward.
    const MSG_RESP_REBATEACHIEVEMENT_INFO_TMP* GetRebateachievementInfo(uint8_t id) const;
    const std::map<uint8_t, AchievementTask>& activeTasks() const { return m_active; }
    // The current main task, which only the partner's edition has. Its ids begin at 100.
    const AchievementTask& mainTask() const { return m_mainTask; }

    // How many rewards wait on the achievements' own screen.
    int GetAchievementsGainNum() const;
    void GainAchievementAward(uint8_t id);             // requests the reward of an achievement
    void _updateRebateachievementInfo(float seconds);  // counts down the time of the extra rewards

    void Server_RespAchievementInfo(const MSG_RESP_ACHIEVEMENTINFO& message);
    void Server_RespUpdateAchievementInfo(const MSG_RESP_UPDATEACHIEVEMENT& message);
    void Server_RespDeleteAchievement(const MSG_RESP_DELETEACHIEVEMENT& message);
    void Server_RespActiveTaskInfo(const MSG_RESP_ACHIEVEMENTINFO& message);
    void Server_RespUpdateActiveTask(const MSG_RESP_UPDATEACHIEVEMENT& message);
    void Server_RespActiveTaskComment(const MSG_RESP_ACTIVETASKCOMMENT& message);
    void Server_RespRebateachievementInfo(const MSG_RESP_REBATEACHIEVEMENT_INFO& message);

    static inline Signal<uint8_t> reached;  // a goal was reached, and a message about it is shown
    // Registers a function for screens that show goals. It is called when a message has changed them.
    static void onChange(std::function<void()> refresh);

private:
    std::map<uint8_t, AchievementTask> m_tasks, m_active;               // achievements, and daily tasks
    std::map<uint8_t, MSG_RESP_ACTIVETASKCOMMENT_TEMP> m_descriptions;  // descriptions of the daily tasks
    std::map<uint8_t, MSG_RESP_REBATEACHIEVEMENT_INFO_TMP> m_rebates;
    AchievementTask m_mainTask{};
};

extern PerAccount<Achievements> playerAchievements;
