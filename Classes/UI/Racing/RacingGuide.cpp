// The guide to the Contest Green: the two squads, the places of the defenders, and the rivals.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Racing/ArenaFrame.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextGreenIsOpen = 45278,
    TextPlaceToday = 45279,
    TextTwoSquads = 45280,
    TextWriteItDown = 45281,
    TextSecondSquad = 45282,
    TextShowWhereToWait = 45283,
    TextSquareForEach = 45284,
    TextRivals = 45285,
    TextLastRaces = 45286,
    TextBestThree = 45295
};

using namespace Houses;
constexpr const char *Races = "RacingFrame", *Squads = "RacingSetting", *Green = "ArenaFrame";
// Buttons of these screens.
constexpr const char *ChooseSquads = "CanvasMain.CanvasRight.CanvasSet",
                     *LastRaces = "CanvasMain.CanvsTop.Tab_2",
                     *SaveSquad = "CanvsMain.CanvasPage_1.CanvasSave", *SecondSquad = "CanvasTab_2",
                     *PlaceSquad = "CanvsMain.CanvasPage_2.CanvasStart", *SavePlaces = "CanvasCheck",
                     *GreenExit = "CloseImg";

// Returns the first hero in the list of a page.
GuideTarget heroOn(const char* page) {
    return row(Squads, std::string(page) + ".CanvsBottom.HeroListBox", "HeroCanvs");
}
const GuideTarget firstAttacker = heroOn("CanvsMain.CanvasPage_1"),
                  firstDefender = heroOn("CanvsMain.CanvasPage_2"),
                  firstInBar = row(Green, "CanvasHero.ListBoxHero", "CanvasItem");

// The square on which the guide places a defender; null while another map is open.
const CellTypeInfo* firstSquare() { return ArenaFrame::squareOf(CampDefender, 1); }

bool knowsRaces() {
    const LocalData_Racing& squads = UserLocalData::Instance()->GetRacingHeroInfo();
    return isExperienced() || playerRacing->defence.count > 0 || playerRacing->rewardWaits ||
           !squads.first.empty() || !squads.second.empty();
}

GuideBegin begins() {
    if (!isQuietCity()) return GuideBegin::Later;
    if (knowsRaces()) return GuideBegin::Learned;
    return nowIf(!player().GetName().empty() && Player_Power::Instance()->IsFeatureOpen(FeatureRacing) &&
                 player().CheckRacingTime(WithoutTelling) && player().IsBuilt(ContestGreen));
}

enum { AtRaces = 1, Chooses, OnGreen, Back };

// Returns the step that fits the open screen. The window of races is closed while the player chooses and
// places his squads, so if it is shown after step `Chooses`, he is back from there.
int follow(int reached) {
    if (Screens::isShown(Green)) return OnGreen;
    if (!Screens::isShown(Races)) return 0;
    return reached >= Chooses ? Back : AtRaces;
}

GuideTurn openRaces() {
    if (!player().CheckRacingTime(WithoutTelling)) return GuideTurn::end();
    Screens::show(Races);
    return GuideTurn::stay();
}

GuideTurn goToGreen() {
    if (Screens::isShown(Squads)) press(Squads, PlaceSquad)();
    // If no hero was chosen, the window stays open, and the guide ends.
    return Screens::isShown(Squads) ? GuideTurn::end() : GuideTurn::leave();
}

engine::Node* markerOfFirstSquare() {
    const CellTypeInfo* square = firstSquare();
    return square ? square->marker.get() : nullptr;
}

void placeDefender() {
    if (const engine::Node* marker = markerOfFirstSquare())
        ArenaFrame::Instance()->SendHero(marker->getPosition(), firstSquare());
}

GuideTurn leaveGreen() {
    if (Screens::isShown(Green)) press(Green, GreenExit)();
    return GuideTurn::leave();
}

}  // namespace

void InstallRacingGuide() {
    const GuideAction isOpenAgain = on(Races, [] {});
    add({.guide = Guide::Racing,
         .steps = {{.text = TextGreenIsOpen},
                   {.target = building(ContestGreen)},
                   {.act = choose(ContestGreen), .target = control("GameFrame", "ButtomCanvas.FunctionBtn")},
                   {.act = openRaces},
                   named(AtRaces, beside(TextPlaceToday, Races, "CanvasMain.CanvasRight")),
                   {.target = control(Races, ChooseSquads)},

                   {.act = press(Races, ChooseSquads), .text = TextTwoSquads},
                   {.name = Chooses, .target = firstAttacker},
                   after(press(firstAttacker), beside(TextWriteItDown, Squads, SaveSquad, WithHand)),
                   {.act = press(Squads, SaveSquad), .target = control(Squads, SecondSquad)},
                   {.act = press(Squads, SecondSquad), .text = TextSecondSquad},
                   {.target = firstDefender},
                   after(press(firstDefender), beside(TextShowWhereToWait, Squads, PlaceSquad, WithHand)),
                   {.act = goToGreen},

                   named(OnGreen, beside(TextSquareForEach, Green, "CanvasHero")),
                   {.target = firstInBar},
                   {.act = press(firstInBar), .target = markerOfFirstSquare, .circle = true},
                   {.act = placeDefender, .target = control(Green, SavePlaces)},
                   {.act = press(Green, SavePlaces), .target = control(Green, GreenExit)},
                   {.act = leaveGreen},

                   named(Back, after(isOpenAgain, beside(TextRivals, Races, "CanvasMain.CanvasEnemy"))),
                   beside(TextBestThree, Races, "CanvasMain.CanvsTop"),
                   {.target = control(Races, LastRaces)},
                   after(press(Races, LastRaces), beside(TextLastRaces, Races, "CanvasMain.CanvsTop"))},
         .begins = begins,
         .follow = follow,
         .onlyOnce = true});
}
