// The main screen of the Folk paths (camp dungeon): the player's floor and those around it, the reward, and
// which of his groups of heroes fights.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/Refreshable.h"

class CampDungeonFrame : public BaseFrame, public Refreshable {
public:
    CampDungeonFrame();
    static CampDungeonFrame* Instance() { return single<CampDungeonFrame>(); }

    void Refresh() override;
    void Update(float seconds);  // called once a second
    void RefreshHeroTeamNum();   // marks the group of heroes that fights
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void updateInfo();       // updates the boss's button: whether it is shown, its picture and its text
    void updateBossTime();   // updates the text on the boss's button
    void updateFloorInfo();  // updates the floors, and the button to attack
    void openBoss();  // opens the boss's screen, or the last season's reward if it waits for the player

    Effects m_clouds, m_ranks;  // `m_ranks`: on the button that opens the ranking
};
