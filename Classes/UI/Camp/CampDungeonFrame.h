// The steps down to the guardians: where the player stands, what waits above and below, and who comes along.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/Refreshable.h"

class CampDungeonFrame : public BaseFrame, public Refreshable {
public:
    CampDungeonFrame();
    static CampDungeonFrame* Instance() { return single<CampDungeonFrame>(); }

    void Refresh() override;
    void Update(float seconds);
    void RefreshHeroTeamNum();
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void updateInfo();
    void updateBossTime();
    void updateFloorInfo();
    void openBoss();

    Effects m_clouds, m_ranks;
};
