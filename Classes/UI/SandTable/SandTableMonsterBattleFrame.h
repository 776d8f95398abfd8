// The screen over battles between heroes alone: at the sand table, and with monsters of the uncharted lands.
// Both sides come, one after the other; then they fight for three minutes by themselves.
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
    // Once a second, and every frame while it goes fast.
    void Update(float seconds);

    void ShowBattleReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);
    // Won with sparks: lightning strikes whoever still stands there, and then the report comes.
    void ShowBattleSnatchReport(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result);
    // The same for other modes, with a report of their own.
    void endWith(std::function<void()> report);
    void strikeThenEndWith(std::function<void()> report);
    // Waits once more, for the result that the player has paid for. If it doesn't come, he can leave.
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
    int m_side = 0;  // that comes next
    std::function<void()> m_report;
    float m_reportIn = 0;
    bool m_isTold = false;  // how it has ended
};
