// Goals for the first days of a new player. Each goal has several levels, with a reward for each level.
#pragma once

#include <map>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/TasksRecords.h"

class SevenDays {
public:
    static constexpr int ShownDays = 5;

    // `id`: a `SevenDayGoal`. Null for a goal that the server hasn't sent.
    const AchievementTask* GetSevenDayTask(uint16_t id) const;
    bool isOpen() const { return m_open; }  // whether the first week isn't over yet
    int day() const { return m_day; }  // the number of today, from 1; on the last days it stays `ShownDays`
    float untilNextDay() const { return m_untilNext; }  // seconds
    // Whether a reward waits for a goal of today or an earlier day.
    bool hasReward() const;
    // Whether the player has collected the first reward of a goal with several levels.
    bool hasTaken() const;

    void nextDay();  // called at midnight
    void _SevenDayTimeUpdate(float seconds);
    void Server_RespTargetTaskInfo(const MSG_RESP_TARGETTASKINFO& m);
    void Server_RespUpdateTargetTask(const MSG_RESP_UPDATETARGETTASK& m);

private:
    std::map<uint8_t, AchievementTask> m_tasks;  // by goal
    bool m_open = false;
    int m_day = 1;
    float m_untilNext = 0;  // seconds
};

extern PerAccount<SevenDays> playerSevenDays;
