// The main screen of the Folk paths: the player's floor and those around it, the reward, and which of his
// line-ups is used.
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
