// Achievements and daily tasks are sent in the same way.
#pragma once

#include "Classes/Net/TasksRecords.h"
#include "server/Account.h"

namespace sample {

// Sends all achievements (message 1901) or all daily tasks (1907).
void sendTasks(Account& me, Number<MSG_RESP_ACHIEVEMENTINFO> id,
               const std::map<uint8_t, AchievementTask>& tasks);

}  // namespace sample
