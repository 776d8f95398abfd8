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
        WaitsForHeroes = 0,  // the sides enter
        Prepares = 1,
        Fights = 2,
        RoundEnd = 3,  // the next battle follows
        WaitsForNext = 4,
        BattleEnd = 5,  // the fort is decided, or the player leaves
    };
    TerritoryBattleWatchFrame();
    static TerritoryBattleWatchFrame* Instance() { return single<TerritoryBattleWatchFrame>(); }

    void Close(bool animated = false) override;
    void StartTerritoryWatch();  // begins the next battle
    void ChangeStatus(E_TerritoryBattleStatus status);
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
    void _sendHero();  // lets the heroes of the next side enter, if one is left
    void fight();
    void timeIsUp();      // ends the battle; lightning strikes the remaining heroes
    void finishBattle();  // continues with the next battle, or with the result
    void _showBattleEnd();
    void leave();       // stops the battle, and closes the screen
    void stopBattle();  // stops the battle without showing who holds the fort

    BattleCourse m_course;
    GuardianPanel m_guardian;
    Effects m_winnerEffects;
    int m_nextSide = 0;       // the side that enters next, an `E_Game_Camp_State`
    float m_untilFinish = 0;  // seconds until `finishBattle` is called, after the lightning; 0: never
};
