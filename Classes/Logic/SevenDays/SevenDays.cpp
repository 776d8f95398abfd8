#include "Classes/Logic/SevenDays/SevenDays.h"

#include <algorithm>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/CmdMgr.h"

PerAccount<SevenDays> playerSevenDays{PlayerHub::Clear::SevenDays};

namespace {

// Goals that are reported to statistics services, which call the levels of `GoalHeroes` a hero's levels 40
// and 50. It has to stay so.
struct Milestone {
    SevenDayGoal goal;
    uint8_t level;  // counts from 0
    NC::Event event;
};
constexpr Milestone milestones[] = {{GoalHeroes, 1, NC::HeroOfForty},
                                    {GoalHeroes, 2, NC::HeroOfFifty},
                                    {GoalBoardTasks, 1, NC::ThreeBoardTasks}};

}  // namespace

const AchievementTask* SevenDays::GetSevenDayTask(uint16_t id) const {
    const auto found = m_tasks.find(uint8_t(id));
    return found == m_tasks.end() ? nullptr : &found->second;
}

bool SevenDays::hasReward() const {
    return std::any_of(m_tasks.begin(), m_tasks.end(), [this](const auto& entry) {
        const SevenDayVecInfo* row = eventTables().GetSevenDayInfo(entry.first);
        return row && entry.second.isClaimable() && row->Days <= m_day;
    });
}

bool SevenDays::hasTaken() const {
    return std::any_of(m_tasks.begin(), m_tasks.end(),
                       [](const auto& entry) { return entry.second.level > 0; });
}

void SevenDays::nextDay() { m_day = std::min(m_day + 1, ShownDays); }

void SevenDays::_SevenDayTimeUpdate(float seconds) { m_untilNext = std::max(m_untilNext - seconds, 0.f); }

void SevenDays::Server_RespTargetTaskInfo(const MSG_RESP_TARGETTASKINFO& m) {
    m_open = m.open == 1;
    m_day = int(std::clamp<uint32_t>(m.day, 1, ShownDays));
    m_untilNext = float(m.secondsToNext);
    for (const AchievementTask& task : Message::entries(m.tasks, m.count)) m_tasks[task.id] = task;
}

void SevenDays::Server_RespUpdateTargetTask(const MSG_RESP_UPDATETARGETTASK& m) {
    const AchievementTask& task = m.task;
    m_tasks[task.id] = task;
    if (!task.isClaimable()) return;
    for (const Milestone& milestone : milestones)
        if (milestone.goal == task.id && milestone.level == task.level) NC::Notify(milestone.event);
}
