// The ids of achievements, and `sendTasks`, which sends achievements or daily tasks.
#pragma once

#include <map>

#include "Classes/Net/TasksRecords.h"
#include "server/Account.h"

namespace sample {

// Ids in assets/tables/tasks.xml. Achievements.cpp has what each counts and pays.
namespace AchievementIds {
enum Id : uint8_t {
    LampLevel = 1,
    CellarLevel = 2,
    DewGathered = 3,
    TidyHill = 4,
    RaidsWon = 5,
    SoldiersTrained = 6,
    RoadStars = 7,
    NightsHeld = 8,
    HeroesCalled = 9,
    HeroLevel = 10,
    PowerReached = 11,
    FriendsMade = 13,
    ClubHelped = 14,
    Welcome = 25,  // for the first days only; pays several things at once
};
}

// Sends all achievements (message 1901) or all daily tasks (1907), by their ids.
void sendTasks(Account& me, Number<MSG_RESP_ACHIEVEMENTINFO> id,
               const std::map<uint8_t, AchievementTask>& tasks);

}  // namespace sample
