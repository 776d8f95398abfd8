// What team dungeons and team defence have in common.
#pragma once

#include <algorithm>
#include <string>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/Player/PerAccount.h"

struct TeamStage;

struct TeamRooms {
    // The player waits until the servers have found a room for him, in one mode at a time.
    bool queued = false;
};
extern PerAccount<TeamRooms> playerTeamRooms;

// Whether a room may open: in the main city and the screens of team defence, unless a battle is requested.
bool isWhereRoomsOpen();

// Tells the player that a member has left the battle.
void sayHasLeft(const std::string& comrade);

// Returns the reward for the first victory in a stage: an item, or pieces of a hero's keepsake.
Goods firstRewardOf(const TeamStage& stage);

// The countdown to the battle, which the leader starts.
struct ReadyCountdown {
    float left = -1;  // seconds; below 0: no countdown

    void start(uint8_t seconds) { left = seconds ? float(seconds) + 0.5f : -1; }
    bool runs() const { return left > 0; }
    // Counts `seconds` down. Returns whether there is a number to show.
    bool count(float seconds) {
        const bool seen = left >= 1;
        if (left > 0 && (seen || seconds >= left)) left = std::max(left - seconds, 0.f);
        return seen;
    }
};

// Message 2640: switches automatic battles on or off.
enum class TeamMode : uint8_t { Dungeon = 0, Defend = 1 };
void RequestRoomBattleAuto(bool on, TeamMode mode);
