// Over a battle for a fort, as the player watches it: who fights for whom, and how many still wait for their
// turn.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class TerritoryBattleWatchFrame : public BaseFrame {
public:
    enum E_TerritoryBattleStatus {
        WaitsForHeroes = 0,
        Prepares = 1,
        Fights = 2,
        RoundEnd = 3,
        WaitsForNext = 4,
        BattleEnd = 5,
    };
    TerritoryBattleWatchFrame();
    static TerritoryBattleWatchFrame* Instance() { return single<TerritoryBattleWatchFrame>(); }

    void Close(bool animated = false) override;
    void StartTerritoryWatch();  // the next one
    void ChangeStatus(int status);
    int GetStatus() const { return m_course.phase(); }
    void Update(float seconds);  // once a second
    void NotifyTerritoryEnd();   // the war is over
    void FinishAttack();         // somebody has won

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showSides();
    void _sendHero();
    void fight();
    void strike();
    void clean();  // the field is empty again
    void _showBattleEnd();
    void leave();

    BattleCourse m_course;
    GuardianPanel m_guardian;
    Effects m_shine;
    int m_side = 0;          // that comes next
    float m_untilClean = 0;  // seconds after the strike
};
