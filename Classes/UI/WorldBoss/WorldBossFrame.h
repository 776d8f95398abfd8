// The screen of the world boss, with the entrances of four activities. Each entrance shows who leads the
// activity's ranking.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/Refreshable.h"

class WorldBossFrame : public BaseFrame, public Refreshable {
public:
    WorldBossFrame() : BaseFrame("WorldBoss.xml") {}
    static WorldBossFrame* Instance() { return single<WorldBossFrame>(); }

    void Refresh() override;
    void Close(bool animated = false) override;
    // Shakes the screen in `after` seconds. `calms` is the part of the shaking that is left after each round.
    void shake(float after, float calms);
    void stopShaking();
    // Opens an activity (`WB_ActivityType`), or tells the player why he can't enter it.
    static void enter(int activity);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    Effects m_shine;                                     // effects of the entrances
    enum { Dark, LeaderLocked, AllOpen } m_look = Dark;  // how the entrances shine
};
