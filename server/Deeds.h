// What somebody has done since he lives here: his deeds and the first week count it.
#pragma once

#include <cstdint>

namespace sample {

struct Deeds {
    int64_t dew = 0;  // gathered
    int32_t cleared = 0, soldiers = 0, raids = 0, nights = 0, boardTasks = 0;
    int32_t lessons = 0, talents = 0, eggs = 0;
    int32_t races = 0, heroBattles = 0, leagueWins = 0, bossFights = 0;
};

}  // namespace sample
