// The steps into a battle and back to the town, the same for most modes:
//
//     if (Battles::setOut({BattleDungeon, DungePlayer::Instance(), Battles::NoWayBack}))
//         send(request(1800, dungeon));
//     …
//     if (!Battles::answered(BattleDungeon)) return;     it comes too late, or twice
//     …                                                  the answer fills the other side
//     Battles::begin({StateDungeon, this});              false: the player has turned back meanwhile
//     …
//     Battles::home("DungenMainFrame");
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Signal.h"

namespace Battles {

constexpr int NoWayBack = 0, SearchSeconds = 6;  // for `Departure::backSeconds`

struct Departure {
    uint8_t type;       // what the player requests: a number of BattleRequest.h
    PlayerBase* enemy;  // is reset, and filled by the answer; null in defences
    // If set, the loading screen opens at once, and the player can turn back after this many seconds. With
    // `NoWayBack`, he can turn back once no answer is expected any more.
    std::optional<int> backSeconds;
    int entrance = 0;  // an E_ChoosePlayerEntrance, or 0
};
// Prepares a battle. Returns false while another request waits for its answer: then nothing may be sent.
bool setOut(const Departure& departure);
// For a battle that another player begins for a team: cancels what the player has requested.
void follow(const Departure& departure);
// Call it with the first answer. If it returns false, the player no longer waits for this battle: the answer
// may change data, but must open nothing.
bool answered(uint8_t type);
// For modes that start their battle without `begin`. Returns false if the player no longer waits for it.
bool arrived();
// The player turns back while the battle is loading: its answer then brings him home.
void turnBack();
// If the player has turned back, brings him home and returns true.
bool goHomeIfTurnedBack();

struct Arrival {
    E_Game_State state;
    PlayerBase* enemy;  // whose town or dungeon is attacked
    // Heroes whose guardians take part. If `attackers` is empty, the heroes of the player's army.
    std::vector<const Hero*> attackers = {}, defenders = {};
    int32_t defenderPower = 0;
    uint16_t plunderScale = 10'000;  // in 1/10,000: the part of the enemy's resources that can be robbed
    bool guarded = true;             // false: the mode adds the guardians itself
};
// Starts the battle when the enemy's data are complete. Returns false if the player no longer waits for it.
bool begin(const Arrival& arrival);

// Cancels the battle, for instance if the server refuses it, if its answer has unknown ids, or if nobody
// waits for it any more.
void giveUp();

// The battle that a result belongs to.
struct Fought {
    uint8_t type = 0;
    int64_t place = 0;  // id of the attacked player or dungeon
    Player::Fallen undecided = {};
    bool isAsked = false;  // false: the server has sent the result without a request, or again
    bool isLeft = false;   // the player has left without the result, and may be in the next battle
};
// Called when the result of the current battle was requested.
void resultAsked();
// Whether the result of a battle of this type was requested and hasn't arrived yet.
bool expectsResult(uint8_t type);
// Called with each result of a kind: passes its battle to `handler` as soon as it is clear which one it is.
void matchResult(uint8_t type, std::function<void(const Fought&)> handler);
// The player has left this battle, and its result is no longer expected.
inline Signal<const Fought&> resultLost;
// Called when the game's state changes: sets `isLeft` for battles whose results are awaited.
void leaveResults();
// A minute after the player has left a battle, its result counts as lost. `seconds`: since the last call.
void updateResults(float seconds);

// Leaves a battle, whether it has ended or not, for the place where the mode was entered.
void home(const char* screen = nullptr);

// A battle or visit was requested: until the answer arrives, there is time to load.
inline Signal<> battleRequested;

// A `MSG_RESP_FINISHBATTLE` that isn't refused has arrived: the number of stars that the player has won, or 0.
inline Signal<const Fought&, uint8_t> ended;

// The experience that heroes have gained in a battle or a sweep, by hero id. It is sent before the report.
inline Signal<const std::map<uint16_t, int32_t>&> heroesLearned;

// What happens to the player's army when a unit dies.
enum class Loss : uint8_t {
    Real,
    Later,     // the mode decides once the battle is over
    Returned,  // all units are alive again afterwards
};
Loss lossIn(int state);

}  // namespace Battles
