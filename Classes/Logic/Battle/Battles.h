// The road into a battle and home again, the same for every mode:
//
//     if (!Battles::setOut({BattleDungeon, RequestDungeon, DungePlayer::Instance(), Battles::NoWayBack}))
//     return; send(request(1800, dungeon)); …                                       // the answer fills the
//     other side Battles::begin({StateDungeon, this});   // false: the player has turned back meanwhile …
//     Battles::home("DungenMainFrame");
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Classes/Data/GameStates.h"

class Hero;
class PlayerBase;

// Which kind of battle it is. The numbers are the servers'.
extern uint8_t g_BattleType;
enum : uint8_t {
    BattleSearch = 1,  // against whom the server picks
    BattlePlayer = 2,
    BattleDungeon = 3,
    BattleGuildBoss = 4,
    BattleLeague = 5,
    BattleTeamDungeon = 6,  // and the room for two
    BattleTeamDefend = 7,
    BattleSandTableMonster = 8,
    BattleSandTablePlayer = 9,
    BattleSandTableBoss = 10,
    BattleBestOfThree = 11,
    BattleGuild = 12,
    BattleLegionDefence = 14,
    BattleLegionLeader = 15,
    BattleUnchartedMonster = 16,
    BattleUnchartedBoss = 17,
    BattleCampDungeon = 18,
    BattleFriend = 19,
    BattleCampBoss = 20,
};

// A battle request that waits for the server's answer. Only one at a time.
enum E_BattleRequest : int32_t {
    RequestNone = 0,
    RequestPlayer = 1,  // also one of the sand table
    RequestDungeon = 2,
    RequestGuildBoss = 3,
    RequestLeague = 4,
    RequestFlame = 5,
    RequestSandTableMonster = 6,
    RequestSandTableBoss = 7,
    RequestBestOfThree = 8,
    RequestGuildBattle = 9,
    RequestLegionDefence = 10,
    RequestLegionLeader = 11,
    RequestUnchartedMonster = 12,
    RequestUnchartedBoss = 13,
    RequestCampDungeon = 14,
    RequestFriend = 15,
    RequestCampBoss = 16,
    RequestDefence = 17,
};

namespace Battles {

constexpr int NoWayBack = 0, SearchSeconds = 6;  // until the player may turn back on the way

struct Departure {
    uint8_t type;
    E_BattleRequest request;
    PlayerBase* enemy;           // is emptied, for the answer to fill
    std::optional<int> curtain;  // falls at once, with a way back after so many seconds
    int entrance = 0;            // the screen that the player finds again afterwards
};
// False while another request waits for its answer: then nothing has happened, and nothing is to be sent.
bool setOut(const Departure& departure);

struct Arrival {
    E_Game_State state;
    PlayerBase* enemy;  // at whose place it is fought
    // Guardians come with their heroes. Nobody named: those whom the player may send.
    std::vector<const Hero*> attackers = {}, defenders = {};
    int32_t defenderPower = 0;
    uint16_t plunderScale = 10'000;  // of what lies there
};
// The other side is complete. False when the player has turned back meanwhile: he is home again.
bool begin(const Arrival& arrival);

// Out of a battle, however it ended: to where the mode was entered, and there to a screen.
void home(const char* screen = nullptr);

}  // namespace Battles
