// Divides the time of a frame into the fixed steps of the running battle.
#pragma once

#include "Classes/Data/GameStates.h"

class CoopPace;
struct BattleSteps;

class BattleClock {
public:
    static constexpr int Unlimited = -9999;

    int speedUp = 1;             // 1, 2 or 4
    int stepBudget = Unlimited;  // how many steps may still run; for scene battles only

    void reset() { m_remainder = 0; }
    // Runs the steps that are due after `dt` seconds. A battle's first step runs at once, whatever `dt` is,
    // except in replays. `coop` is null if the player fights alone.
    void run(BattleKind kind, BattleSteps& battle, CoopPace* coop, float dt);

private:
    int stepsIn(float dt);
    // Prepares the next step of a scene battle. Returns false if the step may not run. It is then skipped,
    // not postponed.
    bool prepareStep(const BattleSteps& battle, CoopPace* coop);

    double m_remainder = 0;  // seconds that didn't fill a step, for the next frame
};
