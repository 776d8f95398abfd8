// The war of the guilds for territory. Up to four guilds begin in the corners of the map. Players send
// line-ups to forts, where they fight for up to two minutes each; simulated guilds take a fort now and then.
// All accounts share one war: each member's step advances it for all, and players who have the map open are
// sent the changes. Times are in milliseconds, as now() returns them.
//
// Territory.cpp has the timetable, TerritoryRanks.cpp the points, rankings and prizes, TerritoryMap.cpp what
// players do on the map, TerritoryFights.cpp the battles for forts, TerritoryFighters.cpp who fights in them,
// and TerritoryWar.cpp what they all need.
#pragma once

#include <map>
#include <tuple>
#include <utility>
#include <vector>

#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "server/Heroes.h"

struct TerritoryFortInfo;

namespace sample {

using TerritoryRules::Lineups;
constexpr double WarLasts = ms(TerritoryRules::Rounds * TerritoryRules::RoundSeconds);
constexpr size_t MostGuilds = 4;  // in a war
using Phase = MSG_RESP_TERRITORY_TIME::Phase;
using enum MSG_RESP_TERRITORY_TIME::Phase;

struct LineupId {        // a player's line-up
    int64_t userId = 0;  // 0: none
    uint8_t lineup = 0;  // the line-up's number; simulated players have only one
    auto fields() { return std::tie(userId, lineup); }
    friend bool operator==(const LineupId&, const LineupId&) = default;
};
struct Fort {
    int32_t holder = 0, attacker = 0;  // ids of guilds; 0: none
    double began = 0;                  // when the battle began; 0: there is none
    uint16_t fights = 0;               // number of battles so far
    // The line-ups in the battle. If `defends` is empty, the fort's guards defend it.
    LineupId attacks, defends;
    auto fields() { return std::tie(holder, attacker, began, fights, attacks, defends); }
};
struct War {  // in World::sharedData()
    Phase phase = Closed;
    double ends = 0,             // end of the phase
        nextMove = 0;            // when simulated guilds next try to take a fort
    std::vector<int32_t> clubs;  // guilds that take part, in the order of their camps
    std::map<int32_t, Fort> forts;
    std::map<int32_t, int32_t> rally;     // fort where a guild gathers, by guild
    std::map<int32_t, int32_t> won;       // points of all wars, by guild
    std::map<int32_t, uint8_t> enrolled;  // the chosen war of the day, from 1, by guild
    int32_t turn = 0;                     // number of wars so far
    auto fields() { return std::tie(phase, ends, nextMove, clubs, forts, rally, won, enrolled, turn); }
};
struct Army {         // a player's line-ups in the war
    int32_t war = 0,  // the war's `turn`
        club = 0;     // the guild for which the player fights; 0: none
    TerritoryLineup lineups[Lineups] = {};
    double arrives[Lineups] = {};  // when a marching line-up reaches its next fort
    uint32_t score = 0;            // his own points in this war
    uint16_t reward = 0;           // prizes that he hasn't collected yet
    bool isThere = false;          // the player has the map open
    bool tookPart = false;         // the player has set a line-up
    auto fields() { return std::tie(war, club, lineups, arrives, score, reward, isThere, tookPart); }
};

struct Fallen {         // a player's dead heroes
    int32_t round = 0;  // the round in which they died, counted over all wars
    std::vector<uint8_t> heroes;
    auto fields() { return std::tie(round, heroes); }
};

// --- TerritoryWar.cpp: the war's state

War& war(World& world);
bool hasPlayers(const Club& club);                // whether real players belong to the guild
std::vector<const Club*> fighters(World& world);  // the guilds in the latest war
int32_t campOf(const War& war, int32_t club);     // the fort in which this guild has begun the war
const Club* fightsFor(Account& player);           // null if his guild doesn't take part
// The player's line-ups. They are reset for a new war, and when he leaves his guild.
Army& armyOf(Account& player);
std::vector<uint8_t>& fallenOf(Account& me);  // the player's heroes who have died in this round

const TerritoryFortInfo* rowOf(int fort);      // null for an unknown fort
bool isCamp(int fort);                         // whether a guild begins there; also true for unknown forts
bool areLinked(int a, int b);                  // whether a road joins two forts
const Fort& fortAt(World& world, int32_t id);  // an empty fort before the first war
// The players' line-ups in this fort that fight for this guild.
std::vector<LineupId> lineupsAt(World& world, int32_t fort, int32_t club);

// --- TerritoryWar.cpp: messages to the games

TerritoryFort stateOf(int32_t id, const Fort& fort);
void sendFort(World& world, int32_t id, const Fort& fort);
// Gives the fort to a guild, and reports it in the guilds' chats.
void giveFort(World& world, int32_t id, Fort& fort, int32_t club);
// Sends a line-up to other members of the guild who have the map open.
void sendLineupToMembers(Account& me, int index);
void sendLineup(Account& me, int index);  // like `sendLineupToMembers`, but also to the owner
void showMemberLineups(Account& me);      // sends `me` the line-ups of the other members

// --- TerritoryRanks.cpp

// Ranks the guilds, rewards the players, and reports the result.
void endWar(World& world);
// Sends the player the result of the last war, once, if his guild has fought in it. If he is offline, he gets
// it after his next login.
void sendWarResult(Account& me);

// --- TerritoryFights.cpp: advance the war to the present time

void march(World& world);   // lets line-ups reach their forts, and ends battles
void expand(World& world);  // lets a guild without players take or attack a fort, now and then
// Ends a battle early if a player was already sent its result, even if others still watch it.
void endSeenFight(World& world, int32_t fort);

// --- TerritoryFighters.cpp

struct PlacedHero {
    const Hero* hero;
    uint8_t square;  // number of the square, from 1 to 9
};
std::vector<PlacedHero> fightersOf(Account& player, int lineup);

// The fighters of a battle with all their values, in the form that is sent to players who watch the battle.
struct FortBattle {
    TerritoryBattleVideoEx video{};
    TerritoryBattleVideoHeroAddAttr skins{};
    auto fields() { return std::tie(video, skins); }
};
FortBattle battleAt(World& world, int32_t id, const Fort& fort);

}  // namespace sample
