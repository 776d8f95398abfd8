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

bool isLineupAllowed() { return playerChampionship->status() == Player_HeroChampionship::Fights; }

// --- When the guide begins, and with which step it continues

bool knowsIt() {
    constexpr uint32_t experienced = 10'000;  // battle power
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = playerChampionship->info();
    return ownBattlePower() >= experienced || info.segment || info.reward ||
           !UserLocalData::Instance()->GetHeroChampionship().fighters.empty();
}

GuideBegin begins() {
    if (!isQuietCity() || !StepManager::Instance()->IsGuideFinish(Guide::League) || !isLineupAllowed())
        return GuideBegin::Later;
    return knowsIt() ? GuideBegin::Learned : GuideBegin::Now;
}

// Names of steps.
enum { AtHome = 1, AtLineup, BackHome };

int follow(int reached) {
    if (Screens::isShown(Lineup)) return AtLineup;
    if (!Screens::isShown(Home)) return 0;
    return reached >= AtLineup ? BackHome : AtHome;
}

// --- Actions and targets of steps

const CellTypeInfo* firstSquare() {
    constexpr int first = 1;
    ArenaScene* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory);
    return ground ? ground->GetCellTypeInfoByCamp(MapSide::Right, first) : nullptr;
}
engine::Node* squareNode() {
    const CellTypeInfo* square = firstSquare();
    return square ? square->marker.get() : nullptr;
}

GuideTurn openHome() {
    HeroChampionshipFrame::Instance()->Show();
    return GuideTurn::stay();
}

// Ends the guide if the player has a line-up already, or has closed the main window.
GuideTurn askForLineup() {
    const bool isNew = CHeroTeamMgr::Instance()->IsHeroChampionshipEditEmpty();
    return Screens::isShown(Home) && isNew ? GuideTurn::show() : GuideTurn::end();
}

GuideTurn openLineup() {
    if (!isLineupAllowed()) return GuideTurn::end();
    if (Screens::isShown(Home)) {
        HeroChampionshipFrame::Instance()->Close();
        CHeroTeamMgr::Instance()->GotoHeroChampionshipEdit();
    }
    return GuideTurn::leave();
}

GuideTurn closeLineup() {
    if (Screens::isShown(Lineup)) press(Lineup, "CanvasBack")();
    return GuideTurn::leave();
}

// Calls `act` with the editor of the line-up. If that was closed, the guide ends.
template <class Act>
GuideAction inLineup(Act act) {
    return on(Lineup, [act] { act(Editor::Instance()); });
}
GuideAction tapFirst(Editor::List list) {
    return inLineup([list](Editor* editor) { editor->tapEntry(list, 0); });
}
// Opens the list of talents or inscriptions for the first hero of the line-up.
GuideAction equipFirst(Editor::List with) {
    return inLineup([with](Editor* editor) { editor->equip(with, 0); });
}
void placeOnFirstSquare(Editor* editor) {
    if (const CellTypeInfo* square = firstSquare()) editor->SendHero({}, square);
}

}  // namespace

void InstallChampionshipGuide() {
    add({.guide = Guide::HeroChampionship,
         .steps = {{.act = openAttackMenu,
                    .text = TextHillsWantChampion,
                    .target = control("GameFrame", "ShowAttackMoreBtnCanvas.ChampionshipCanvas"),
                    .hand = true,
                    .panel = GuidePanel::Right},
                   {.act = openHome},
                   {.name = AtHome,
                    .act = askForLineup,
                    .text = TextLineUpFirst,
                    .target = control(Home, "CanvasMain.BtnFormation"),
                    .hand = true,
                    .panel = GuidePanel::Left},
                   {.act = openLineup},
                   named(AtLineup, beside(TextHeroesBelow, Lineup, "CanvasBottom.ListBoxHero")),
                   {.target = row(Lineup, "CanvasBottom.ListBoxHero", "CanvasItem")},
                   {.act = tapFirst(Editor::Heroes), .target = squareNode, .circle = true},
                   {.act = inLineup(placeOnFirstSquare),
                    .target = row(Lineup, "CanvasRight.ListBoxTeam", "CanvasItem.CanvasTalent"),
                    .circle = true},
                   after(equipFirst(Editor::Talents),
                         beside(TextTalentsForEverybody, Lineup, "CanvasBottom.ListBoxTalent")),
                   {.target = row(Lineup, "CanvasBottom.ListBoxTalent", "CanvasItem")},
                   {.act = tapFirst(Editor::Talents),
                    .target = row(Lineup, "CanvasRight.ListBoxTeam", "CanvasItem.CanvasPosy"),
                    .circle = true},
                   after(equipFirst(Editor::Inscriptions),
                         beside(TextVersesToo, Lineup, "CanvasBottom.ListBoxPosy")),
                   {.target = row(Lineup, "CanvasBottom.ListBoxPosy", "CanvasItem")},
                   {.act = tapFirst(Editor::Inscriptions),
                    .target = control(Lineup, "CanvasCenter.CanvasSave")},
                   {.act = press(Lineup, "CanvasCenter.CanvasSave"), .target = control(Lineup, "CanvasBack")},
                   {.act = closeLineup},
                   named(BackHome, beside(TextGroundChanges, Home, "CanvasMain.MapCanvas")),
                   beside(TextStarsLiftYou, Home, "CanvasMain.LeftCanvas"),
                   beside(TextHereItStarts, Home, "CanvasMain.BottomCanvas")},
         .begins = begins,
         .follow = follow,
         .onlyOnce = true});
}
