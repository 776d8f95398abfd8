// The goals of the first week, by their numbers in the table and on the server. A new goal also needs a row
// in Classes/UI/Base/Shortcuts.cpp, which leads the player to it, and a case in server/SevenDays.cpp.
#pragma once

#include <cstdint>

enum SevenDayGoal : uint16_t {
    GoalLamp = 1,           // level of the Great Lamp, on the first day
    GoalHeroes = 2,         // heroes who can fight
    GoalRoadStars = 3,      // stars on the Fog Road
    GoalEggs = 4,           // eggs drawn
    GoalBoardTasks = 5,     // tasks of the Notice Board
    GoalBestHero = 6,       // level of the best hero
    GoalHardRoadStars = 7,  // stars in the hard chapters of the Fog Road
    GoalRaces = 8,          // contests on the Contest Green
    GoalRaids = 9,          // raids won
    GoalNights = 10,        // nights won in the defence mode
    GoalLessons = 12,       // lessons that heroes give each other
    GoalHigherLamp = 13,    // as `GoalLamp`, on a later day
    GoalTeamDungeons = 14,
    GoalClub = 15,           // not in the sample table
    GoalTalents = 17,        // talents drawn without tea
    GoalHeroBattles = 18,    // victories over invading heroes
    GoalLeagueBattles = 19,  // victories in the league
    GoalBestOfThree = 21,    // not in the sample table
    GoalChampionship = 22,   // not in the sample table
    GoalTitle = 23,          // rank of nobility
    GoalBossVisits = 24,
    GoalStores = 25,        // how many of the two stores have reached a level
    GoalCalledHeroes = 26,  // as `GoalHeroes`
    GoalHeroLevel = 27,     // as `GoalBestHero`
};
