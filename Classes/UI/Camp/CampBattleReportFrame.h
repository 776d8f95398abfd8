// How a battle under the Folk Moot has ended: on the steps whom both sides have lost and what the floor has
// paid, at the boss what he has left behind.
#pragma once

#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/BattleFinale.h"

class CampBattleReportFrame : public BaseFrame {
public:
    CampBattleReportFrame() : BaseFrame("CampBattleReport.xml") {}
    static CampBattleReportFrame* Instance() { return single<CampBattleReportFrame>(); }

    void Show(const MSG_RESP_FINISHBATTLE& result);
    void ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    void open(bool boss);
    D_Canvas* end(const char* pane, const BattleFinale::Ending& ending);
    void leave();

    Effects m_cheer;
};
