// Tells the player that he has reached a rank or a step of an achievement. Only the partner's edition has
// this window; in all others the main screen tells him.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"

class NobilityUpLevelFrame : public BaseFrame {
public:
    NobilityUpLevelFrame();
    static NobilityUpLevelFrame* Instance() { return single<NobilityUpLevelFrame>(); }

    enum Kind { Rank = 1, Achievement = 2 };
    // The target's `tab` is a Kind; its `id` is the number of the rank or achievement.
    void ShowFor(const ScreenTarget& target) override;

protected:
    void _initUI() override;
    void _initData() override;

private:
    Kind m_kind = Rank;
    int m_id = 0;
    Effects m_effect;
};
