// To what is played with other towns: team dungeons, the world boss, and battles of two.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Platform/base/Ways.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Guide/ModeGuides.h"

using namespace guide;

namespace {

bool isOpen(GameFeatureType feature) { return Player_Power::Instance()->IsFeatureOpen(feature); }

// --- Team dungeons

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
    const auto tell = [=](int text, const char* about) { return after(on(lobby, [] {}), say(text, lobby, about)); };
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

// --- The world boss

bool knowsWorldBoss() {
    if (isExperienced()) return true;
    const WorldBossMgr& boss = *WorldBossMgr::Instance();
    const MSG_RESP_WORLDBOSS_SELF& own = boss.self();
    const auto any = [](const auto& values) {
        return std::any_of(std::begin(values), std::end(values), [](auto value) { return value != 0; });
    };
    return boss.IsSelfInit() && (own.lastLegionDamage || own.legionDamage || own.leaderDamage || own.lastScore ||
                                 own.score || own.donation || any(own.rank) || any(own.donated));
}

void addWorldBossGuide() {
    add({.guide = Guide::WorldBoss,
         .steps = {after(openAttackMenu, say(45298, "GameFrame", "ShowAttackMoreBtnCanvas.WorldBossCanvas", true)),
                   {.act = open("WorldBossFrame"), .text = 45299}},
         .begins =
             [] {
                 if (!isQuietCity()) return GuideBegin::Later;
                 if (knowsWorldBoss()) return GuideBegin::Learned;
                 return nowIf(WorldBossMgr::Instance()->isOpen() && isOpen(FeatureWorldBoss));
             },
         .onlyOnce = true});
}

// --- Battles of two

void addPartnerGuide() {
    constexpr const char* entry = "ShowAttackMoreBtnCanvas.MultiPveCanvas";
    add({.guide = Guide::MultiPve,
         .steps = {after(openAttackMenu, say(124048, "GameFrame", entry)),
                   say(124049, "GameFrame", entry, true),
                   {.act =
                        [] {
                            Ways::go(Door::City, MoreMultiPve);
                            return GuideTurn::end();
                        }}},
         .begins = [] {
             constexpr uint16_t bell = 2;
             if (!isMainCity()) return GuideBegin::Later;
             if (isExperienced() || !UserLocalData::Instance()->_checkHeroIds(LocalCoop).empty())
                 return GuideBegin::Learned;
             return nowIf(isQuietCity() && houseOf(bell) && isOpen(FeatureMultiPve) &&
                          MultiBattleFrame::Instance()->isOpen());
         }});
}

}  // namespace

void InstallTogetherGuides() {
    addTeamDungeonGuide();
    addWorldBossGuide();
    addPartnerGuide();
}
