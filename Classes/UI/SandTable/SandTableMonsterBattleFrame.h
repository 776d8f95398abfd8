// The screen of battles between heroes only: on the Sand Table, and with monsters of the uncharted lands. The
// heroes enter in waves, then fight for up to three minutes without the player.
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

    // Called when the result of the battle has arrived. They end the battle and open the report, but do nothing
    // if the player has left. `report` opens the mode's own report, `ShowBattleReport` that of the Sand Table.
    void endWith(std::function<void()> report);
    void ShowBattleReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);
    // Likewise for a victory that the player has paid for with sparks: before the report opens, lightning
    // strikes the remaining enemies.
    void strikeThenEndWith(std::function<void()> report);
    void ShowBattleSnatchReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);
    // Called when the player pays for a victory after his defeat: waits for its result. If none arrives, he
    // can leave.
    void waitAgain();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_SandTableMonsterBattleStatus { HeroesEnter = 0, Prepares = 1, Fights = 2, Ended = 3 };
    void enterNextWave();
    void finish();      // ends the fight, and waits for the result
    bool takeResult();  // ends the fight, as the result has arrived; false if the player has left

    BattleCourse m_course;
    GuardianPanel m_guardian;
    int m_wave = 0;                  // the wave of heroes that enters next, from 0
    bool m_hasResult = false;        // the result of the battle has arrived
    std::function<void()> m_report;  // opens the report in `m_reportIn` seconds, after the lightning
    float m_reportIn = 0;            // seconds until `m_report` is called; 0: no report waits
};
