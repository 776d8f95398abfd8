// The report of a battle on the Folk paths (camp dungeon): for a floor the losses of both sides and the
// reward, for the boss the damage and the gifts for it.
#pragma once

#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/BattleFinale.h"

class CampBattleReportFrame : public BaseFrame {
public:
    CampBattleReportFrame() : BaseFrame("CampBattleReport.xml") {}
    static CampBattleReportFrame* Instance() { return single<CampBattleReportFrame>(); }

    void Show(const MSG_RESP_FINISHBATTLE& result);  // shows the report for a floor
    void ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    enum Kind { OfFloor, OfBoss };
    void open(Kind kind);  // shows the frame, still without a result
    void showGifts(const std::string& cells, const std::vector<Goods>& rewards);
    // Shows the pane of the result and the effects, and returns the pane.
    D_Canvas* end(const char* pane, const BattleFinale::Ending& ending);
    // Lists the losses of both sides, beside the pane of the result. `units`: as `listFallen`.
    void showFallen(const std::string& units, D_Canvas* pane);
    void leave();  // closes the report, and leaves the map

    Effects m_cheer;
};
