// The guide to the league: its road of stages, and choosing heroes.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

enum : uint32_t {
    TextTenTownsWait = 45300,
    TextFlagForEachTown = 45301,
    TextWhoComesAlong = 45302,
    TextHeroesForLeague = 45303
};

void InstallLeagueGuide() {
    constexpr const char *league = "LeagueFrame", *menu = "ShowAttackMoreBtnCanvas.LeagueCanvas",
                         *choose = "CanvsMain.CanvasPage_1.ButtomCanvas.SelectHero",
                         *heroes = "CanvsMain.CanvasPage_1_2.CanvsBottom.HeroListBox";
    const auto tell = [=](int text, const char* about) {
        return GuideStep{.text = text, .target = control(league, about), .panel = GuidePanel::Left};
    };
    const GuideTarget first = row(league, heroes, "HeroCanvs");
    constexpr int hasChosen = 1;
    add({.guide = Guide::League,
         .steps = {{.act = openAttackMenu,
                    .text = TextTenTownsWait,
                    .target = control("GameFrame", menu),
                    .hand = true,
                    .panel = GuidePanel::Right},
                   after(open(league), tell(TextFlagForEachTown, "CanvsMain.CanvasPage_1.ListBoxSub")),
                   {.target = control(league, choose)},
                   after(press(league, choose), tell(TextWhoComesAlong, heroes)),
                   {.act = [=] { return first() ? GuideTurn::show() : GuideTurn::to(hasChosen); },
                    .target = first,
                    .circle = true},
                   {.name = hasChosen,
                    .act =
                        [=] {
                            if (first()) press(first)();
                        },
                    .text = TextHeroesForLeague,
                    .target = control(league, "CanvsMain.CanvasPage_1_2.CanvsTop.SelectedListBox"),
                    .panel = GuidePanel::Left}},
         .begins =
             [=] {
                 if (!isQuietCity() || !Screens::get(league) ||
                     !StepManager::Instance()->IsGuideFinish(Guide::WorldBoss) ||
                     !GetMainPlayer()->IsBuilt(Houses::ContestGreen))
                     return GuideBegin::Later;
                 const Player& player = *GetMainPlayer();
                 bool knows = isExperienced() || player.leagueWins > 0 ||
                              !UserLocalData::Instance()->_checkHeroIds(LocalLeague).empty();
                 for (const auto& [id, hero] : GetMainPlayer()->GetHeroList()) knows |= hero->fallenInLeague;
                 return knows ? GuideBegin::Learned : GuideBegin::Now;
             },
         .onlyOnce = true});
}
