// The guilds' flames: what the files of this feature share. Flame.cpp has the lists, the thefts and the rewards,
// FlameFights.cpp the fights against thieves, and FlamePeriods.cpp what happens without a request: heroes
// return, simulated thieves set out, and a period ends.
// Times of type `double` are in milliseconds, as from `now()` in Clock.h.
#pragma once

#include <map>
#include <tuple>
#include <vector>

#include "server/Clock.h"
#include "server/Heroes.h"
#include "server/UnseenFight.h"

struct MSG_RESP_FLAME_DEFEND;

namespace sample {

struct Club;

constexpr uint16_t HighestFlame = 100;

// --- What is saved

// A hero who steals fire.
struct FlameRunner {
    int64_t userId;  // his owner
    int32_t number;  // identifies him among all runners
    uint8_t hero;    // his id among his owner's heroes
    uint16_t kind, level;
    int32_t club;   // guild whose fire he steals
    double setOut;  // when he set out
    double backAt;  // when the hero is home again
};
struct ClubFlame {
    uint16_t value = 45;
    std::vector<FlameRunner> runners;  // thieves who are on their way
    auto fields() { return std::tie(value, runners); }
};
struct ClubFlames {                    // in World::sharedData()
    double ends = 0;                   // end of the current period
    int32_t lastNumber = 0;            // the last `FlameRunner::number`
    std::map<int32_t, ClubFlame> all;  // by guild
    struct Helped {
        uint16_t points;  // fires stolen, and thieves stopped
        uint32_t last;    // when he last did one of these, in seconds since 1970
    };
    std::map<int64_t, Helped> records;  // by player
    auto fields() { return std::tie(ends, lastNumber, all, records); }
};
// A player's tries, his reward, the thief whom he fights, and his guild.
struct FlameTries {
    static constexpr int32_t NoClub = -1;

    uint8_t grabs = 0;        // how often the player has sent a hero to steal fire
    uint8_t defences = 0;     // how often he has fought thieves
    double grabsBack = 0;     // when `grabs` returns to 0
    double defencesBack = 0;  // when `defences` returns to 0
    bool rewardWaits = false;
    uint16_t rewardValue = 0;  // value of the flame when its period ended, or a part of it: see `endPeriod`
    int32_t thief = 0;         // number of the runner whom the member fights; 0: none
    double fightEnds = 0;   // other members can't fight this thief until then, unless the fight ends earlier
    double mayWinFrom = 0;  // earliest time of his victory; 0: he can't win
    int32_t club = 0;       // his guild; `NoClub`: he has left it; 0: he was in none yet
    double clubSince = 0;   // when he last joined or left a guild; joining his first one doesn't count
};

// --- Flame.cpp

ClubFlames& flames(World& world);
// Returns a guild's flame; for a guild that doesn't exist, one that isn't stored.
ClubFlame& flameOf(World& world, int32_t club);
// Adds fire to a flame, which can't get higher than `HighestFlame`.
void feed(ClubFlame& flame, uint16_t fire);
// Records that a member has stolen fire or stopped a thief.
void countHelp(World& world, int64_t userId, double when);
// Returns how long a hero of this kind needs to steal fire and bring it home, in milliseconds.
double flameTravelTime(uint16_t kind);
// Whether a hero can be sent: he fights, has the required level, and isn't on his way already.
bool isFreeForFlame(Account& me, const Hero& hero);
// Counts a try. At the time `back`, some time after the first try, `used` returns to 0.
void useFlameTry(uint8_t& used, double& back);
// Returns the seconds until all tries are back, as the client is sent them.
uint32_t triesRestoredIn(uint8_t used, double back);
// Called after a hero was stopped or has returned. If the flame that the hero's owner has looked at last is
// that of `runner.club`, updates the owner's list of heroes on their way there.
void tellOwner(World& world, const FlameRunner& runner);
// Sends the flame and its thieves to the guild's members.
void tellFlame(World& world, const Club& club);

// --- FlameFights.cpp

// Returns the state of the player who is fighting this thief; null: none is.
const FlameTries* defenderAgainst(World& world, int32_t thief);
// Plays the fight against a thief on the server, since a victory counts only if the player wins here, too.
// `fight` is the record that the guard's client gets.
UnseenFight flameFight(Account& guard, const MSG_RESP_FLAME_DEFEND& fight, uint32_t seed);

}  // namespace sample
