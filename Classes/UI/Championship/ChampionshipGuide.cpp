// The guide to the championship: the player places a hero on the map, and gives him a talent and an
// inscription.
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Championship/Championship.h"
#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"
#include "Classes/UI/Championship/HeroChampionshipFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;
using Editor = HeroChampionshipEditFrame;

namespace {

enum : uint32_t {
    TextHillsWantChampion = 45304,
    TextLineUpFirst = 45305,
    TextHeroesBelow = 45306,
    TextTalentsForEverybody = 45307,
    TextVersesToo = 45308,
    TextGroundChanges = 45309,
    TextStarsLiftYou = 45310,
    TextHereItStarts = 45311
};

constexpr const char *Home = "HeroChampionshipFrame", *Lineup = "HeroChampionshipEditFrame";

const CellTypeInfo* firstSquare() {
    constexpr int First = 1;
    ArenaScene* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
    return ground ? ground->GetCellTypeInfoByCamp(MapSide::Right, First) : nullptr;
}
engine::Node* squareNode() {
    const CellTypeInfo* square = firstSquare();
    return square ? square->marker.get() : nullptr;
}

// Calls `act` with the editor of the line-up. If that was closed, the guide ends.
template <class Act>
GuideAction inLineup(Act act) {
    return [act] {
        if (!Screens::isShown(Lineup)) return GuideTurn::end();
        act(Editor::Instance());
        return GuideTurn::show();
    };
}

bool knowsIt() {
    constexpr uint32_t Experienced = 10'000;
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = playerChampionship->info();
    return ownBattlePower() >= Experienced || info.segment || info.reward ||
           !UserLocalData::Instance()->GetHeroChampionship().fighters.empty();
}

GuideBegin begins() {
    if (!isQuietCity() || !StepManager::Instance()->IsGuideFinish(Guide::League) ||
        playerChampionship->status() != Player_HeroChampionship::Fights)
        return GuideBegin::Later;
    return knowsIt() ? GuideBegin::Learned : GuideBegin::Now;
}

enum { AtHome = 1, AtLineup, BackHome };

int follow(int reached) {
    if (Screens::isShown(Lineup)) return AtLineup;
    if (!Screens::isShown(Home)) return 0;
    return reached >= AtLineup ? BackHome : AtHome;
}

}  // namespace

void InstallChampionshipGuide() {
    add({.guide = Guide::HeroChampionship,
         .steps = {{.act = openAttackMenu,
                    .text = TextHillsWantChampion,
                    .target = control("GameFrame", "ShowAttackMoreBtnCanvas.ChampionshipCanvas"),
                    .hand = true,
                    .panel = GuidePanel::Right},
                   {.act =
                        [] {
                            HeroChampionshipFrame::Instance()->Show();
                            return GuideTurn::stay();
                        }},
                   {.name = AtHome,
                    .act =
                        [] {
                            const bool isNew = CHeroTeamMgr::Instance()->IsHeroChampionshipEditEmpty();
                            return Screens::isShown(Home) && isNew ? GuideTurn::show() : GuideTurn::end();
                        },
                    .text = TextLineUpFirst,
                    .target = control(Home, "CanvasMain.BtnFormation"),
                    .hand = true,
                    .panel = GuidePanel::Left},
                   {.act =
                        [] {
                            if (playerChampionship->status() != Player_HeroChampionship::Fights)
                                return GuideTurn::end();
                            if (Screens::isShown(Home)) {
                                HeroChampionshipFrame::Instance()->Close();
                                CHeroTeamMgr::Instance()->GotoHeroChampionshipEdit();
                            }
                            return GuideTurn::leave();
                        }},
                   named(AtLineup, beside(TextHeroesBelow, Lineup, "CanvasBottom.ListBoxHero")),
                   {.target = row(Lineup, "CanvasBottom.ListBoxHero", "CanvasItem")},
                   {.act = inLineup([](Editor* editor) { editor->tapEntry(Editor::Heroes, 0); }),
                    .target = squareNode,
                    .circle = true},
                   {.act = inLineup([](Editor* editor) {
                        if (const CellTypeInfo* square = firstSquare()) editor->SendHero({}, square);
                    }),
                    .target = row(Lineup, "CanvasRight.ListBoxTeam", "CanvasItem.CanvasTalent"),
                    .circle = true},
                   after(inLineup([](Editor* editor) { editor->equip(Editor::Talents, 0); }),
                         beside(TextTalentsForEverybody, Lineup, "CanvasBottom.ListBoxTalent")),
                   {.target = row(Lineup, "CanvasBottom.ListBoxTalent", "CanvasItem")},
                   {.act = inLineup([](Editor* editor) { editor->tapEntry(Editor::Talents, 0); }),
                    .target = row(Lineup, "CanvasRight.ListBoxTeam", "CanvasItem.CanvasPosy"),
                    .circle = true},
                   after(inLineup([](Editor* editor) { editor->equip(Editor::Inscriptions, 0); }),
                         beside(TextVersesToo, Lineup, "CanvasBottom.ListBoxPosy")),
                   {.target = row(Lineup, "CanvasBottom.ListBoxPosy", "CanvasItem")},
                   {.act = inLineup([](Editor* editor) { editor->tapEntry(Editor::Inscriptions, 0); }),
                    .target = control(Lineup, "CanvasCenter.CanvasSave")},
                   {.act = press(Lineup, "CanvasCenter.CanvasSave"), .target = control(Lineup, "CanvasBack")},
                   {.act =
                        [] {
                            if (Screens::isShown(Lineup)) press(Lineup, "CanvasBack")();
                            return GuideTurn::leave();
                        }},
                   named(BackHome, beside(TextGroundChanges, Home, "CanvasMain.MapCanvas")),
                   beside(TextStarsLiftYou, Home, "CanvasMain.LeftCanvas"),
                   beside(TextHereItStarts, Home, "CanvasMain.BottomCanvas")},
         .begins = begins,
         .follow = follow,
         .onlyOnce = true});
}
