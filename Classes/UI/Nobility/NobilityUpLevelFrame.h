// A rank or a step of an achievement has been reached: only the partner's edition announces it in a window of
// its own. Everywhere else the main screen does.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"

class NobilityUpLevelFrame : public BaseFrame {
public:
    NobilityUpLevelFrame();
    static NobilityUpLevelFrame* Instance() { return single<NobilityUpLevelFrame>(); }

    enum Kind { Rank = 1, Achievement = 2 };
    // The kind as its tab, and the rank's or the achievement's number.
    void ShowFor(const ScreenTarget& target) override;

protected:
    void _initUI() override;
    void _initData() override;

private:
    Kind m_kind = Rank;
    int m_id = 0;
    Effects m_effect;
};
