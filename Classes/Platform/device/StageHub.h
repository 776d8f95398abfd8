// What the root stage calls in its ticks. Features add their functions here, so that the stage needn't know
// them.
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

// A battle of several players. No device runs it beyond the frame that the server has released, until the
// server has ended the battle or the round is over.
class CoopPace {
public:
    virtual ~CoopPace() = default;
    virtual int releasedFrame() = 0;
    virtual bool serverEnded() = 0;            // no more frames will be released, those that are left may run
    virtual bool roundEnded() = 0;             // the rest of the round runs without the server
    virtual bool decided() = 0;                // the result of the round can't change any more
    virtual bool waiting() = 0;                // the report or a payment is on the screen
    virtual void createHeroes(int frame) = 0;  // adds the heroes who enter the battle in this frame
    virtual void endLocalLogic() = 0;          // called when this device runs no more steps of the round
};

struct StageHub {
    static StageHub& get();

    // Sets the battle for all game states that have this kind in `GameStates.h`.
    void battle(BattleKind kind, BattleSteps steps) { battles[size_t(kind)] = std::move(steps); }
    CoopPace* coop = nullptr;  // used in `StateCoopRoom`

    // Called while the player is logged in, with the seconds since the last call: `everySecond` once a
    // second, `ai` every 198 ms outside replays.
    Signal<float> everySecond, ai;
    // Called with the new battle speed (1, 2 or 4) when it has changed.
    Signal<int> speedUp;
    // Updates the interlude while it plays; gets the seconds since the last frame.
    std::function<void(float)> interlude;

    // The back key does nothing while one of the functions in `backKeyBlocks` returns true, or one of the
    // screens in `reports`, the reports after battles, is open.
    std::vector<std::function<bool()>> backKeyBlocks;
    std::vector<const char*> reports;
    // Called in order until one returns true, if the back key has done nothing else before.
    std::vector<std::function<bool()>> backKeys;

    std::array<BattleSteps, size_t(BattleKind::Replay) + 1> battles;  // by `BattleKind`
};
