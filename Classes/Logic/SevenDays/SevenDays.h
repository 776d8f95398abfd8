// The first week of a new player: a few goals for each day, in levels, with something for each level.
#pragma once

#include <map>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/TasksRecords.h"

class SevenDays {
public:
    static constexpr int ShownDays = 5;

    // Null for one that the server hasn't told of.
    const AchievementTask* GetSevenDayTask(uint16_t id) const;
    bool isOpen() const { return m_open; }
    int day() const { return m_day; }  // from 1, and no further than the shown ones
    float untilNextDay() const { return m_untilNext; }
    // On a day that has come.
    bool hasReward() const;

    bool hasTaken() const;  // any reward so far

    void nextDay();
    void _SevenDayTimeUpdate(float seconds);
    void Server_RespTargetTaskInfo(const MSG_RESP_TARGETTASKINFO& m);
    void Server_RespUpdateTargetTask(const MSG_RESP_UPDATETARGETTASK& m);

private:
    std::map<uint8_t, AchievementTask> m_tasks;  // the level is that of the next reward, from 0
    bool m_open = false;
    int m_day = 1;
    float m_untilNext = 0;  // seconds
};

extern PerAccount<SevenDays> playerSevenDays;
