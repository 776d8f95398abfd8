#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"

#include <algorithm>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Platform/base/NotBuilt.h"

CHeroTeamMgr* CHeroTeamMgr::Instance() {
    static CHeroTeamMgr manager;
    return &manager;
}

bool CHeroTeamMgr::IsHeroInTeam(EType_Team kind, const Hero& hero) const {
    const auto saved = [&](E_UserLocalDataType lineups) {
        for (int i = 0; i < 3; ++i) {
            const LocalData_Lineup* lineup = UserLocalData::Instance()->GetLocalLineup(lineups, i);
            if (lineup && std::count(lineup->heroes.begin(), lineup->heroes.end(), hero.GetID())) return true;
        }
        return false;
    };
    switch (kind) {
        case TeamHome: return hero.GetHeroTeamId() > 0;
        case TeamSandTable: return saved(LocalSandTable);
        case TeamInDungeon: return saved(LocalTeamDungeon);
        case TeamAny: return hero.GetHeroTeamId() > 0 || saved(LocalSandTable) || saved(LocalTeamDungeon);
        default: return false;
    }
}

void CHeroTeamMgr::GotoTeamSetting(EType_Team, FormBase*) { NOT_BUILT("CHeroTeamMgr::GotoTeamSetting"); }
void CHeroTeamMgr::GotoTeamSettingWithHero(EType_Team, int32_t, FormBase*) {
    NOT_BUILT("CHeroTeamMgr::GotoTeamSettingWithHero");
}
