// The clubs' war for territory. Four clubs begin in the corners of a valley; the others take a fort now and
// then, and what a line-up meets is fought out within a minute. There is one war for all: each step brings it
// on for everybody, whoever's step it is, and who is on the map hears of it.
//
// Territory.cpp has its hours and its prizes, TerritoryMap.cpp what players do on the map, and
// TerritoryFights.cpp how the forts change hands.
#pragma once

#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "server/Feature.h"
#include "server/Guild.h"

struct TerritoryFortInfo;

namespace sample {

constexpr int Lineups = 3;
enum Phase : uint8_t { Waits, Enrols, Closed, Fights };

struct LineupId {        // somebody's line-up
    int64_t userId = 0;  // 0: nobody's
    uint8_t lineup = 0;  // neighbours have one each
    auto fields() { return std::tie(userId, lineup); }
};
struct Fort {
    int32_t holder = 0, attacker = 0;  // clubs
    double began = 0;                  // of the fight; 0: there is none
    uint16_t fights = 0;               // until now
    LineupId attacks, defends;         // where nobody's defends, the fort's guards do
    auto fields() { return std::tie(holder, attacker, began, fights, attacks, defends); }
};
struct War {  // in World::sharedData()
    Phase phase = Closed;
    double ends = 0, nextMove = 0;
    std::vector<int32_t> clubs;  // who fight it, in the order of their camps
    std::map<int32_t, Fort> forts;
    std::map<int32_t, int32_t> rally;     // by club
    std::map<int32_t, int32_t> won;       // points of all wars
    std::map<int32_t, uint8_t> enrolled;  // for which hour
    int32_t turn = 0;
    auto fields() { return std::tie(phase, ends, nextMove, clubs, forts, rally, won, enrolled, turn); }
};
struct Army {  // a player's
    int32_t war = 0, club = 0;
    TerritoryLineup lineups[Lineups] = {};
    double arrives[Lineups] = {};
    uint32_t score = 0;
    uint16_t reward = 0;
    bool isThere = false;   // on the map
    bool tookPart = false;  // has sent somebody
    auto fields() { return std::tie(war, club, lineups, arrives, score, reward, isThere, tookPart); }
};

struct Fallen {  // a player's heroes, in this round of the war
    int32_t round = 0;
    std::vector<uint8_t> heroes;
    auto fields() { return std::tie(round, heroes); }
};

War& war(World& world);
bool hasPlayers(const Club& club);
std::vector<const Club*> fighters(World& world);
int32_t campOf(const War& war, int32_t club);
const Club* fightsFor(Account& player);  // null while his club doesn't take part
Army& armyOf(Account& player);
std::vector<uint8_t>& fallenOf(Account& me);

const TerritoryFortInfo* rowOf(int fort);
bool areLinked(int a, int b);
const Fort& fortAt(World& world, int32_t id);  // nobody's before the first war
// The players' line-ups that stand there for this club.
std::vector<LineupId> lineupsAt(World& world, int32_t fort, int32_t club);

// --- What the game hears

void answer(Account& me, Number<TerritoryAnswer> id, uint8_t result, uint8_t first = 0, uint8_t second = 0);
TerritoryFort stateOf(int32_t id, const Fort& fort);
void tellFort(World& world, int32_t id, const Fort& fort);
// The chat of each club that has won or lost it.
void changeHands(World& world, int32_t id, Fort& fort, int32_t club);
void tellLineup(Account& me, int index);
void tellComrades(Account& me, int index);  // those of his club who are on the map, too
void showComrades(Account& me);             // where their line-ups are

// --- TerritoryFights.cpp: what has come to pass since the last step

void march(World& world);
void expand(World& world);
// Whoever has watched how it ends needn't wait for those who still do.
void endSeenFight(World& world, int32_t fort);

}  // namespace sample
