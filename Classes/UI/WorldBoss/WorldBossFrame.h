// The world boss and the four ways to him. Each bears the name of whoever leads there.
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
    // Something heavy lands in so many seconds; what is left of it after each round. 0: it stands still
    // again.
    void shake(float after, float calms);
    // Or says why not.
    static void enter(int activity);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    Effects m_shine;
    enum { Dark, LeaderLocked, AllOpen } m_look = Dark;
};
