// The goals of the first week, by their numbers in the table and on the server.
#pragma once

#include <cstdint>

enum SevenDayGoal : uint16_t {
    GoalLamp = 1,
    GoalHeroes = 2,
    GoalRoadStars = 3,
    GoalEggs = 4,
    GoalBoardTasks = 5,
    GoalBestHero = 6,
    GoalHardRoadStars = 7,
    GoalRaces = 8,
    GoalRaids = 9,
    GoalNights = 10,
    GoalLessons = 12,
    GoalHigherLamp = 13,
    GoalTeamDungeons = 14,
    GoalClub = 15,
    GoalTalents = 17,
    GoalHeroBattles = 18,
    GoalLeagueBattles = 19,
    GoalBestOfThree = 21,
    GoalChampionship = 22,
    GoalTitle = 23,
    GoalBossVisits = 24,
    GoalStores = 25,  // both stores, since raids fill both
    GoalCalledHeroes = 26,
    GoalHeroLevel = 27,
};
