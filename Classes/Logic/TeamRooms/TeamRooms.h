// What team dungeons and team defence have in common, except the room itself, which is in RoomOfFour.h.
#pragma once

#include <algorithm>
#include <cstdint>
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

// Tells the player that a teammate has left the battle.
void sayHasLeft(const std::string& teammate);

// Returns the reward for the first victory in a stage: an item, or pieces of a hero's keepsake.
Goods firstRewardOf(const TeamStage& stage);

// The countdown to the battle, which the leader starts.
class ReadyCountdown {
public:
    // 0 stops the countdown. Half a second is added, so that no number is skipped if `pass` is called a
    // little late.
    void start(uint8_t seconds) { m_left = seconds ? float(seconds) + 0.5f : Stopped; }
    bool isStopped() const { return m_left == Stopped; }
    // Also false at the end of the countdown, while the battle is about to begin.
    bool runs() const { return m_left > 0; }
    int number() const { return int(m_left); }  // the seconds to show
    // Counts down by the seconds since the last call. Returns false if there is no number to show.
    bool pass(float seconds) {
        const bool shows = m_left >= 1;
        if (runs()) m_left = std::max(m_left - seconds, 0.f);
        return shows;
    }

private:
    static constexpr float Stopped = -1;
    float m_left = Stopped;  // seconds
};

// Tells the servers whether the battle may begin without asking the player, who waits in the queue.
enum class TeamMode : uint8_t { Dungeon = 0, Defend = 1 };
void RequestRoomBattleAuto(bool on, TeamMode mode);
