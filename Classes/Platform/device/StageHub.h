// Who takes part in the root stage's tick. Features install themselves here; the stage knows none of them.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Platform/base/Signal.h"

// A battle that the stage steps: 0.0333 s at a time, so that it runs alike on every device.
struct BattleSteps {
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

struct StageHub {
    static StageHub& get();

    // The battle of the states whose row names this kind.
    void battle(BattleKind kind, BattleSteps steps) { battles[size_t(kind)] = std::move(steps); }
    CoopPace* coop = nullptr;

    // While somebody is logged in: once a second; and every 198 ms outside replays.
    Signal<float> everySecond, ai;
    // Hear every new battle speed.
    Signal<int> speedUp;
    // While the interlude plays: every frame.
    std::function<void(float)> interlude;

    // The back key does nothing while one of these says so, or while one of these screens is open: what a battle has
    // brought is left by its own buttons, which tell the server and bring the player home.
    std::vector<std::function<bool()>> backKeyBlocks;
    std::vector<const char*> reports;
    // Asked in order before the stage closes a pop-up itself; true ends it.
    std::vector<std::function<bool()>> backKeys;

    std::array<BattleSteps, 4> battles;
};
