// What team dungeons and team defence have in common.
#pragma once

#include <algorithm>
#include <string>

#include "Classes/Logic/Player/PerAccount.h"

struct TeamRooms {
    // The player waits until the servers have found a room for him. In one mode at a time.
    bool queued = false;
};
extern PerAccount<TeamRooms> playerTeamRooms;

// At home, or in the views of a team. Elsewhere a room that opens late would take the battle's place.
bool isWhereRoomsOpen();

// Amid the fight.
void sayHasLeft(const std::string& comrade);

// From the leader's word until it begins.
struct ReadyCountdown {
    float left = -1;  // seconds; below 0: nobody counts

    void start(uint8_t seconds) { left = seconds ? float(seconds) + 0.5f : -1; }
    bool runs() const { return left > 0; }
    // Whether there is a number to see after so many seconds more.
    bool count(float seconds) {
        const bool seen = left >= 1;
        if (left > 0 && (seen || seconds >= left)) left = std::max(left - seconds, 0.f);
        return seen;
    }
};

// 2640: the battle begins without asking him.
enum class TeamMode : uint8_t { Dungeon = 0, Defend = 1 };
void RequestRoomBattleAuto(bool on, TeamMode mode);
