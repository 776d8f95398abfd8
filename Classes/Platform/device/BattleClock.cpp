#include "Classes/Platform/device/BattleClock.h"

#include <algorithm>

#include "Classes/Platform/device/StageHub.h"

// Keep the number types: another rounding would give another number of steps.
int BattleClock::stepsIn(float dt) {
    constexpr double StepSeconds = 0.0333;
    if (speedUp > 1) dt *= float(speedUp);
    double time = dt + m_remainder;
    int steps = int(time / StepSeconds);
    m_remainder = time - steps * StepSeconds;
    return std::max(steps, 0);
}

void BattleClock::run(BattleKind kind, BattleSteps& battle, CoopPace* coop, float dt) {
    int steps = 1;
    if (kind != BattleKind::Replay && battle.frame() == 0)
        reset();
    else
        steps = stepsIn(dt);

    for (int i = 0; i < steps; ++i) {
        if (kind == BattleKind::Scene && !mayStep(battle, coop)) continue;
        battle.step();
        if (kind == BattleKind::Scene && stepBudget > 0) --stepBudget;
    }
}

// Whether the next step may run. If not, it is skipped, not postponed.
bool BattleClock::mayStep(const BattleSteps& battle, CoopPace* coop) {
    const bool allowed = stepBudget > 0 || stepBudget == Unlimited;
    if (!coop) return allowed;
    if (!allowed || (coop->roundEnded() && coop->decided())) {
        coop->endLocalLogic();
        speedUp = 1;
        return false;
    }
    if (coop->roundEnded()) {
        speedUp = coop->waiting() ? 1 : 4;
        if (coop->waiting()) return false;
        // Heroes still enter the battle in their frames.
        coop->createHeroes(battle.frame());
        return true;
    }

    const int frame = battle.frame(), lead = coop->releasedFrame() - frame;
    if (lead <= 0 && !coop->serverEnded()) return false;
    coop->createHeroes(frame);
    // A device that is behind runs faster to catch up.
    constexpr int far = 60, behind = 30;
    speedUp = lead > far ? 4 : lead > behind ? 2 : 1;
    return true;
}
