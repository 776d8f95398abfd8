// To the dungeons that take a team, past their signpost on the hill.
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

bool knowsTeamDungeons() {
    if (isExperienced() ||
        GetMainPlayer()->GetTeamDungeonEnterNum() < teamTables().teamDungeonLimits().number)
        return true;
    CHeroTeamMgr& teams = *CHeroTeamMgr::Instance();
    const HeroLineup* team = teams.GetTeamDungeonTeam(teams.GetEnableTeamId(TeamInDungeon));
    return team && !CHeroTeamMgr::IsTeamEmpty(*team);
}

void addTeamDungeonGuide() {
    constexpr const char* lobby = "TeamDungeonFrame";
    constexpr Entrance way{.signpost = 13, .area = 3, .choice = 1642, .screen = lobby};
    const auto tell = [=](int text, const char* about) {
        return after(on(lobby, [] {}), say(text, lobby, about));
    };
    add({.guide = Guide::TeamDungeon,
         .steps = throughSignpost(45287, way,
                                  {tell(45290, "DungeonSelectCanvas.BottomCanvs.HeroTeamCanvs"),
                                   tell(45291, "DungeonSelectCanvas.DungeonGroupListCanvas"),
                                   tell(45292, "DungeonSelectCanvas.CountCanvs")}),
         .begins =
             [] {
                 if (!isQuietCity()) return GuideBegin::Later;
                 return knowsTeamDungeons() ? GuideBegin::Learned : GuideBegin::Now;
             },
         .follow = followSignpost(way)});
}

}  // namespace

void InstallTeamDungeonGuide() { addTeamDungeonGuide(); }
