// The road into a battle and home again, the same for every mode:
//
//     if (Battles::setOut({BattleDungeon, RequestDungeon, DungePlayer::Instance(), Battles::NoWayBack}))
//         send(request(1800, dungeon));
//     …                                     the answer fills the other side
//     Battles::begin({StateDungeon, this});     false: the player has turned back meanwhile
//     …
//     Battles::home("DungenMainFrame");
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Signal.h"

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

// The rest of E_BattleRequest. Only whether one waits makes a difference.
constexpr auto RequestFlame = E_BattleRequest(5);
constexpr auto RequestBestOfThree = E_BattleRequest(8);
constexpr auto RequestLegionDefence = E_BattleRequest(10);
constexpr auto RequestLegionLeader = E_BattleRequest(11);
constexpr auto RequestUnchartedMonster = E_BattleRequest(12);
constexpr auto RequestUnchartedBoss = E_BattleRequest(13);
constexpr auto RequestCampDungeon = E_BattleRequest(14);
constexpr auto RequestFriend = E_BattleRequest(15);
constexpr auto RequestCampBoss = RequestCampDungeon;
constexpr auto RequestDefence = RequestFriend;

constexpr int BattleRefused = 13;  // the alert that follows, and then the way home

namespace Battles {

constexpr int NoWayBack = 0, SearchSeconds = 6;  // until the player may turn back on the way

struct Departure {
    uint8_t type;
    E_BattleRequest request;
    PlayerBase* enemy;           // is emptied, for the answer to fill; null: he comes to the player
    std::optional<int> curtain;  // falls at once, with a way back after so many seconds
    int entrance = 0;            // the screen that the player finds again afterwards
};
// False while another request waits for its answer: then nothing has happened, and nothing is to be sent.
bool setOut(const Departure& departure);
// On the way the player may turn back: what he set out for is given up, and its answer brings him home.
void turnBack();
// For every answer that would lead somewhere: he has, and it counts no more.
bool hasTurnedBack();
// A new way, on which he hasn't.
void goOn();

struct Arrival {
    E_Game_State state;
    PlayerBase* enemy;  // at whose place it is fought
    // Guardians come with their heroes. Nobody named: those whom the player may send.
    std::vector<const Hero*> attackers = {}, defenders = {};
    int32_t defenderPower = 0;
    uint16_t plunderScale = 10'000;  // of what lies there
    bool guarded = true;             // false: the mode brings the guardians itself
};
// The other side is complete. False when the player has turned back meanwhile: he is home again.
bool begin(const Arrival& arrival);

// The answer was no, or names nothing that the game knows.
void giveUp();
// Out of a battle, however it ended: to where the mode was entered, and there to a screen.
void home(const char* screen = nullptr);

// Somebody sets out: until the answer has come there is time to prepare.
inline Signal<> setsOut;

// The servers have counted a battle: with how many stars the player has won, or none.
inline Signal<uint8_t> ended;

// What heroes have learned in a battle or a sweep, by hero; the report comes after it.
inline Signal<const std::map<uint16_t, int32_t>&> heroesLearned;

// What it means for the player's army when somebody of it falls.
enum class Loss : uint8_t {
    Real,
    Later,     // the mode decides once the battle is over
    Returned,  // they are all at home again afterwards
};
Loss lossIn(int state);

}  // namespace Battles
