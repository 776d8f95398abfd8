// The guide to the Contest Green: the two squads, the places of the defenders, and the rivals.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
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

GuideTarget hero(const char* page) {
    return row(Squads, std::string(page) + ".CanvsBottom.HeroListBox", "HeroCanvs");
}
const GuideTarget runner = hero("CanvsMain.CanvasPage_1"), guard = hero("CanvsMain.CanvasPage_2"),
                  waiting = row(Green, "CanvasHero.ListBoxHero", "CanvasItem");

const CellTypeInfo* firstSquare() {
    constexpr int first = 1;
    ArenaScene* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena);
    return ground ? ground->GetCellTypeInfoByCamp(mapSideOf(CampDefender), first) : nullptr;
}

bool knowsRaces() {
    const LocalData_Racing& squads = UserLocalData::Instance()->GetRacingHeroInfo();
    return isExperienced() || playerRacing->defence.count > 0 || playerRacing->rewardWaits ||
           !squads.first.empty() || !squads.second.empty();
}

GuideBegin begins() {
    if (!isQuietCity()) return GuideBegin::Later;
    if (knowsRaces()) return GuideBegin::Learned;
    return nowIf(!player().GetName().empty() && Player_Power::Instance()->IsFeatureOpen(FeatureRacing) &&
                 player().CheckRacingTime(false) && player().IsBuilt(ContestGreen));
}

enum { AtRaces = 1, Chooses, OnGreen, Back };

// Returns the step that fits the open screen. The window of races is closed while the player chooses and
// places his squads, so if it is shown after step `Chooses`, he is back from there.
int follow(int reached) {
    if (Screens::isShown(Green)) return OnGreen;
    if (!Screens::isShown(Races)) return 0;
    return reached >= Chooses ? Back : AtRaces;
}

GuideStep tell(int text, const char* screen, const char* about, bool hand = false) {
    return {.text = text, .target = control(screen, about), .hand = hand, .panel = GuidePanel::Left};
}

}  // namespace

void InstallRacingGuide() {
    constexpr const char *save = "CanvsMain.CanvasPage_1.CanvasSave",
                         *place = "CanvsMain.CanvasPage_2.CanvasStart", *news = "CanvasMain.CanvsTop.Tab_2";
    add({.guide = Guide::Racing,
         .steps = {{.text = TextGreenIsOpen},
                   {.target = building(ContestGreen)},
                   {.act = choose(ContestGreen), .target = control("GameFrame", "ButtomCanvas.FunctionBtn")},
                   {.act =
                        [] {
                            if (!player().CheckRacingTime(false)) return GuideTurn::end();
                            Screens::show(Races);
                            return GuideTurn::stay();
                        }},
                   named(AtRaces, tell(TextPlaceToday, Races, "CanvasMain.CanvasRight")),
                   {.target = control(Races, "CanvasMain.CanvasRight.CanvasSet")},

                   {.act = press(Races, "CanvasMain.CanvasRight.CanvasSet"), .text = TextTwoSquads},
                   {.name = Chooses, .target = runner},
                   after(press(runner), tell(TextWriteItDown, Squads, save, true)),
                   {.act = press(Squads, save), .target = control(Squads, "CanvasTab_2")},
                   {.act = press(Squads, "CanvasTab_2"), .text = TextSecondSquad},
                   {.target = guard},
                   after(press(guard), tell(TextShowWhereToWait, Squads, place, true)),
                   {.act =
                        [=] {
                            if (Screens::isShown(Squads)) press(Squads, place)();
                            // If no hero was chosen, the window stays open, and the guide ends.
                            return Screens::isShown(Squads) ? GuideTurn::end() : GuideTurn::leave();
                        }},

                   named(OnGreen, tell(TextSquareForEach, Green, "CanvasHero")),
                   {.target = waiting},
                   {.act = press(waiting),
                    .target = []() -> engine::Node* {
                        const CellTypeInfo* square = firstSquare();
                        return square ? square->marker.get() : nullptr;
                    },
                    .circle = true},
                   {.act =
                        [] {
                            const CellTypeInfo* square = firstSquare();
                            if (square && square->marker)
                                ArenaFrame::Instance()->SendHero(square->marker->getPosition(), square);
                        },
                    .target = control(Green, "CanvasCheck")},
                   {.act = press(Green, "CanvasCheck"), .target = control(Green, "CloseImg")},
                   {.act =
                        [] {
                            if (Screens::isShown(Green)) press(Green, "CloseImg")();
                            return GuideTurn::leave();
                        }},

                   named(Back, after(on(Races, [] {}), tell(TextRivals, Races, "CanvasMain.CanvasEnemy"))),
                   tell(TextBestThree, Races, "CanvasMain.CanvsTop"),
                   {.target = control(Races, news)},
                   after(press(Races, news), tell(TextLastRaces, Races, "CanvasMain.CanvsTop"))},
         .begins = begins,
         .follow = follow,
         .onlyOnce = true});
}
