// The road into a battle and home again, the same for every mode:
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

constexpr int NoWayBack = 0, SearchSeconds = 6;  // until the player may turn back on the way

struct Departure {
    uint8_t type;
    PlayerBase* enemy;           // is emptied, for the answer to fill; null: he comes to the player
    std::optional<int> curtain;  // falls at once, with a way back after so many seconds
    int entrance = 0;            // the screen that the player finds again afterwards
};
// False while another request waits for its answer: then nothing has happened, and nothing is to be sent.
bool setOut(const Departure& departure);
// For a battle that others begin, and the player with them: what else he has asked for is given up.
void follow(const Departure& departure);
// For the first answer to it. False when nobody waits for that any more: then it may change what the game knows,
// and opens nothing.
bool answered(uint8_t type);
// For whatever begins without `begin`: the player is there. False as above.
bool arrived();
// On the way the player may turn back: what he set out for is given up, and its answer brings him home.
void turnBack();
// He has, and is home again.
bool hasTurnedBack();

struct Arrival {
    E_Game_State state;
    PlayerBase* enemy;  // at whose place it is fought
    // Guardians come with their heroes. Nobody named: those whom the player may send.
    std::vector<const Hero*> attackers = {}, defenders = {};
    int32_t defenderPower = 0;
    uint16_t plunderScale = 10'000;  // of what lies there
    bool guarded = true;             // false: the mode brings the guardians itself
};
// The other side is complete. False when nobody waits for it.
bool begin(const Arrival& arrival);

// The answer was no, or names nothing that the game knows, or nobody waits for one any longer.
void giveUp();

// A battle that is over, as its result finds it.
struct Fought {
    uint8_t type = 0;
    int64_t place = 0;  // in whose town, or which dungeon
    Player::Fallen undecided = {};
    bool isAsked = false;  // false: the servers tell it by themselves, or once more
    bool isLeft = false;   // without its result: the player may be in the next one by now
};
// The servers are asked what the battle has brought.
void resultAsked();
bool expectsResult(uint8_t type);
// A battle of that kind has ended: `hear` is told which one, as soon as that is clear.
void matchResult(uint8_t type, std::function<void(const Fought&)> hear);
// Nobody will hear any more how that one has ended.
inline Signal<const Fought&> resultLost;
void leaveResults();  // the player goes elsewhere
void updateResults(float seconds);

// Out of a battle, however it ended: to where the mode was entered, and there to a screen.
void home(const char* screen = nullptr);

// Somebody sets out: until the answer has come there is time to prepare.
inline Signal<> battleRequested;

// The servers have counted a battle: with how many stars the player has won it, or none.
inline Signal<const Fought&, uint8_t> ended;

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
