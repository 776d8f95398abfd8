// Who takes part in the root stage's tick. Features install themselves here; the stage knows none of them.
#pragma once

#include <functional>
#include <initializer_list>
#include <utility>
#include <vector>

// A battle that the stage steps: 0.0333 s at a time, so that it runs alike on every device.
struct BattleSteps {
    enum Kind {
        Replay,
        Arena,
        Scene,  // the server may limit the steps
    } kind;
    std::function<int()> frame;  // steps done; 0 before the first
    std::function<void()> step;
};

// The battle of several players: nobody steps further than the server has released.
class CoopPace {
public:
    virtual ~CoopPace() = default;
    virtual int releasedFrame() = 0;
    virtual bool serverEnded() = 0;  // no more frames will be released, those that are left may run
    virtual bool roundEnded() = 0;   // the rest of the round runs without the server
    virtual bool decided() = 0;      // one side has nothing left
    virtual bool waiting() = 0;      // the report or a payment is on the screen
    virtual void createHeroes(int frame) = 0;
    virtual void endLocalLogic() = 0;
};

namespace StageHub {

using Seconds = std::function<void(float)>;

// The owner of these game states gets their once-a-second update.
void owner(std::initializer_list<int> states, Seconds update);
void battle(std::initializer_list<int> states, BattleSteps steps);
void coop(CoopPace* pace);

// While somebody is logged in: once a second; and every 198 ms outside replays.
void everySecond(Seconds update);
void ai(Seconds update);
// Hears every new battle speed.
void speedUp(std::function<void(int)> changed);
// While the interlude plays: every frame.
void interlude(Seconds update);

// The back key does nothing while one of these says so.
void blockBackKey(std::function<bool()> blocks);
// Asked in order before the stage closes a pop-up itself; true ends it.
void backKey(std::function<bool()> handles);

// The stage's side.
struct Rows {
    Seconds* owner(int state);
    BattleSteps* battle(int state);

    std::vector<std::pair<std::vector<int>, Seconds>> owners;
    std::vector<std::pair<std::vector<int>, BattleSteps>> battles;
    CoopPace* coop = nullptr;
    std::vector<Seconds> everySecond, ai, interlude;
    std::vector<std::function<void(int)>> speedUp;
    std::vector<std::function<bool()>> backKeyBlocks, backKeys;
};
Rows& rows();

}  // namespace StageHub
