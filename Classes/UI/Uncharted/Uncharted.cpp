#include "Classes/UI/Uncharted/Uncharted.h"

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Uncharted/UNC_AlertFrame.h"
#include "Classes/UI/Uncharted/UNC_BattleReportFrame.h"
#include "Classes/UI/Uncharted/UNC_BossFrame.h"
#include "Classes/UI/Uncharted/UNC_MainFrame.h"
#include "Classes/UI/Uncharted/UNC_MonsterFrame.h"
#include "Classes/UI/Uncharted/UNC_RankFrame.h"

void InstallUnchartedScreens() {
    Screens::add("UNC_MainFrame", [] { return UNC_MainFrame::Instance(); });
    Screens::add("UNC_AlertFrame", [] { return UNC_AlertFrame::Instance(); });
    Screens::add("UNC_MonsterFrame", [] { return UNC_MonsterFrame::Instance(); });
    Screens::add("UNC_BossFrame", [] { return UNC_BossFrame::Instance(); });
    Screens::add("UNC_BattleReportFrame", [] { return UNC_BattleReportFrame::Instance(); });
    Screens::add("UNC_RankFrame", [] { return UNC_RankFrame::Instance(); });
    Rankings::on(RankUncharted, [](const MSG_RESP_RANKINFO& m) { UNC_RankFrame::Instance()->AppendItem(m); });
    StageHub::get().backKeyBlocks.push_back([] { return UNC_AlertFrame::Instance()->holdsBackKey(); });
    PlayerHub::onRefreshUI([](float) {
        UNC_MainFrame::Instance()->Update();
        UNC_AlertFrame::Instance()->Update();
    });
    CHeroTeamMgr::Instance()->onChanged([](EType_Team kind) {
        if (kind == TeamUncharted) UNC_MainFrame::Instance()->RefreshHeroTeamNum();
    });
}
