// The guide to team dungeons, which begins at their signpost in the town.
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextGrumblesTooBig = 45287,
    TextChooseHeroes = 45290,
    TextTurnWheel = 45291,
    TextSpoonsAreTries = 45292
};

// Whether the player needs no guide: he has fought in the team dungeon, or has chosen heroes for it.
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
    constexpr Entrance way{
        .signpost = MeetingStone, .area = MeetingGround, .choice = ChoiceTeamDungeon, .screen = lobby};
    const GuideAction endIfClosed = on(lobby, [] {});
    const auto tell = [=](int text, const char* about) {
        return after(endIfClosed, say(text, lobby, about));
    };
    add({.guide = Guide::TeamDungeon,
         .steps = throughSignpost(TextGrumblesTooBig, way,
                                  {tell(TextChooseHeroes, "DungeonSelectCanvas.BottomCanvs.HeroTeamCanvs"),
                                   tell(TextTurnWheel, "DungeonSelectCanvas.DungeonGroupListCanvas"),
                                   tell(TextSpoonsAreTries, "DungeonSelectCanvas.CountCanvs")}),
         .begins =
             [] {
                 if (!isQuietCity()) return GuideBegin::Later;
                 return knowsTeamDungeons() ? GuideBegin::Learned : GuideBegin::Now;
             },
         .follow = followSignpost(way)});
}

}  // namespace

void InstallTeamDungeonGuide() { addTeamDungeonGuide(); }
