// The guide to the league: its road of stages, and choosing heroes.
#include <algorithm>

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

static bool knowsLeague() {
    const Player& player = *GetMainPlayer();
    const auto hasFallen = [](const auto& entry) { return entry.second->fallenInLeague; };
    return isExperienced() || player.leagueWins > 0 ||
           !UserLocalData::Instance()->_checkHeroIds(LocalLeague).empty() ||
           std::ranges::any_of(player.GetHeroList(), hasFallen);
}

void InstallLeagueGuide() {
    constexpr const char *league = "LeagueFrame", *leagueButton = "ShowAttackMoreBtnCanvas.LeagueCanvas",
                         *chooseButton = "CanvsMain.CanvasPage_1.ButtomCanvas.SelectHero",
                         *heroList = "CanvsMain.CanvasPage_1_2.CanvsBottom.HeroListBox";
    const auto tell = [=](int text, const char* about) {
        return GuideStep{.text = text, .target = control(league, about), .panel = GuidePanel::Left};
    };
    const GuideTarget firstHero = row(league, heroList, "HeroCanvs");
    constexpr int hasChosen = 1;
    add({.guide = Guide::League,
         .steps = {{.act = openAttackMenu,
                    .text = TextTenTownsWait,
                    .target = control("GameFrame", leagueButton),
                    .hand = true,
                    .panel = GuidePanel::Right},
                   after(open(league), tell(TextFlagForEachTown, "CanvsMain.CanvasPage_1.ListBoxSub")),
                   {.target = control(league, chooseButton)},
                   after(press(league, chooseButton), tell(TextWhoComesAlong, heroList)),
                   {.act = [=] { return firstHero() ? GuideTurn::show() : GuideTurn::to(hasChosen); },
                    .target = firstHero,
                    .circle = true},
                   {.name = hasChosen,
                    .act =
                        [=] {
                            if (firstHero()) press(firstHero)();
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
                 return knowsLeague() ? GuideBegin::Learned : GuideBegin::Now;
             },
         .onlyOnce = true});
}
