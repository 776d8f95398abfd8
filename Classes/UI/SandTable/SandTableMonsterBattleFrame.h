// The screen of battles between heroes only: on the Sand Table, and with monsters of the uncharted lands. The
// sides enter one after the other, then fight for up to three minutes without the player.
#pragma once

#include <functional>

#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class SandTableMonsterBattleFrame : public PlayerInfoFrame {
public:
    SandTableMonsterBattleFrame();
    static SandTableMonsterBattleFrame* Instance() { return single<SandTableMonsterBattleFrame>(); }

    void Close(bool animated = false) override;
    // Called once a second, in accelerated battles in each frame.
    void Update(float seconds);

    void ShowBattleReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);
    // For a victory that the player has paid for with sparks: lightning strikes the remaining enemies, then
    // the report opens.
    void ShowBattleSnatchReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);
    // These two end a battle, and call `report`, which opens the mode's own report. `strikeThenEndWith` first
    // lets lightning strike the remaining enemies.
    void endWith(std::function<void()> report);
    void strikeThenEndWith(std::function<void()> report);
    // Waits for the result that the player has paid for. If none arrives, he can leave.
    void waitAgain();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_SandTableMonsterBattleStatus { HeroesEnter = 0, Prepares = 1, Fights = 2, Ended = 3 };
    void nextSide();
    void finish();

    BattleCourse m_course;
    GuardianPanel m_guardian;
    int m_side = 0;  // the next wave of enemies to enter, from 0
    std::function<void()> m_report;
    float m_reportIn = 0;
    bool m_isTold = false;  // whether the result has arrived
};
