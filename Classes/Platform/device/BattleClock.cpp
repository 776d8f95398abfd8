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
    const bool begins = kind != BattleKind::Replay && battle.frame() == 0;
    if (begins)
        reset();
    else
        steps = stepsIn(dt);

    for (int i = 0; i < steps; ++i) {
        if (kind == BattleKind::Scene && !prepareStep(battle, coop)) continue;
        battle.step();
        if (kind == BattleKind::Scene && stepBudget > 0) --stepBudget;
    }
}

bool BattleClock::prepareStep(const BattleSteps& battle, CoopPace* coop) {
    const bool isInBudget = stepBudget > 0 || stepBudget == Unlimited;
    if (!coop) return isInBudget;
    if (!isInBudget || (coop->roundEnded() && coop->decided())) {
        coop->endLocalLogic();
        speedUp = 1;
        return false;
    }
    if (coop->roundEnded()) {
        const bool waits = coop->waiting();
        speedUp = waits ? 1 : 4;
        if (waits) return false;
        // Heroes still enter the battle in their frames.
        coop->createHeroes(battle.frame());
        return true;
    }

    const int frame = battle.frame(), behind = coop->releasedFrame() - frame;
    if (behind <= 0 && !coop->serverEnded()) return false;
    coop->createHeroes(frame);
    // A device that is more than a second behind the server runs faster to catch up, except at exactly two
    // seconds. It has to stay so, as all devices do the same.
    constexpr int oneSecond = 30, twoSeconds = 60;  // frames
    speedUp = behind > twoSeconds ? 4 : behind > oneSecond && behind != twoSeconds ? 2 : 1;
    return true;
}
