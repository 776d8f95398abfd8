// The screen over a battle for a fort that the player watches: name, guild and battle power of each side, and
// how many of its line-ups still wait.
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
    void StartTerritoryWatch();     // begins the next battle
    void ChangeStatus(int status);  // an `E_TerritoryBattleStatus`
    int GetStatus() const { return m_course.phase(); }
    void Update(float seconds);  // once a second
    void NotifyTerritoryEnd();   // called when the war is over
    void FinishAttack();         // called when one side has fallen

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showSides();
    void _sendHero();
    void fight();
    void strike();
    void finishBattle();  // continues with the next battle, or with the result
    void _showBattleEnd();
    void leave();

    BattleCourse m_course;
    GuardianPanel m_guardian;
    Effects m_shine;
    int m_side = 0;           // the side that enters next
    float m_untilFinish = 0;  // seconds until `finishBattle` is called, after the lightning
};
