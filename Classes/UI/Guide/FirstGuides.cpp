/*
 * Teaches a new player to summon a hero, train soldiers and attack a first dungeon, each as a list
 * of steps handed to IGuideFrame. A step's act usually does what the step before it pointed at,
 * and then the step points at its own target. The GuideTurn that an act returns can show the step,
 * jump to a named one, wait or end the guide. The begins methods choose from the player's state
 * whether a guide starts, and CheckStep moves it on when that state changes.
 */
#include "Classes/UI/Guide/FirstGuides.h"

#include <algorithm>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Dungeons/DungenMainFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Heroes/HeroFrame_Recruit.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextRingBell = 45242,
    TextSomebodyCame = 45243,
    TextPlentyOfDew = 45248,
    TextRoadIsQuiet = 45249,
    TextNeedsBell = 117569
};

using namespace Houses;
constexpr uint16_t FirstDungeon = 1;
constexpr int32_t DewForSoldiers = 2'000;  // the guide to soldiers begins once the player has this much dew

bool hasWon(uint16_t dungeon) {
    const uint8_t stars = playerDungeons->GetDungensStar(dungeon);
    return stars > 0 && stars != Dungeons::NeverPassed;
}

}  // namespace

// --- The Calling Bell

namespace {

// Labels for the steps that other code jumps to or asks about, not positions in the list:
// HurriesBell is 1 but names the seventh entry.
enum BellSteps { HurriesBell = 1, BellStands, Summons };

// Returns the step for a bell that is being built, or is finished.
BellSteps stepFor(const Building& bell) { return bell.GetWorkTime() > 0 ? HurriesBell : BellStands; }

const GuideTarget firstCard =
    row("HeroFrame_Recruit", "RecruitCanvsMenu.RecruitListBox", "ItemCanvas.BtnFreeCanvs|ItemCanvas");

// If the player already has a bell, skips the steps that build it.
GuideTurn findBell() {
    selectBuilding(nullptr);
    const Building* bell = buildingOf(CallingBell);
    return bell ? GuideTurn::to(stepFor(*bell)) : GuideTurn::show();
}

// The bell may have been finished since it was placed; then there is nothing to speed up, and the
// guide jumps past the hurrying steps.
GuideTurn selectUnfinishedBell() {
    if (player().IsBuilt(CallingBell)) return GuideTurn::to(BellStands);
    selectSilently(buildingOf(CallingBell));
    return GuideTurn::show();
}

void openCards() {
    HeroFrame_Recruit::Instance()->ShowHeroRecruitMenu(nullptr);
    HeroFrame_Recruit::Instance()->InitTabAndMenu();
}

}  // namespace

// With a bell under construction, findBell jumps to HurriesBell, and with a finished one to
// BellStands. The step that confirms the placing has no target; CheckStep can move the guide on
// from there once buildingOf finds the bell.
GuideFrameHeroAltar::GuideFrameHeroAltar()
    : IGuideFrame(Guide::HeroAltar,
                  {{.act = findBell, .text = TextNeedsBell},
                   {.target = shopButton()},
                   {.act = openShop(), .target = shelfWith(CallingBell)},
                   {.act = openShelfWith(CallingBell), .target = cardOf(CallingBell)},
                   {.act = place(CallingBell, Otherwise::Wait), .target = placingButton()},
                   {.act = confirmPlacing()},
                   {.name = HurriesBell,
                    .act = selectUnfinishedBell,
                    .target = control("GameFrame", "ButtomCanvas.SpeedBtn")},
                   {.act = hurry(CallingBell)},
                   {.name = BellStands, .act = deselectBuilding(), .text = TextRingBell},
                   {.target = building(CallingBell)},
                   {.act = choose(CallingBell), .target = control("GameFrame", "ButtomCanvas.HeroBookBtn")},
                   {.act = openCards, .target = firstCard},
                   {.name = Summons,
                    .act = [] { HeroFrame_Recruit::Instance()->GuideRecruitHero(); },
                    .text = TextSomebodyCame,
                    .target = control("HeroFrame_Recruit", "CloseImg"),
                    .hand = true,
                    .panel = GuidePanel::Right,
                    .later = 3},
                   {.act = [] {
                       HeroFrame_Recruit::Instance()->Close();
                       return GuideTurn::end();
                   }}}) {}

// Outside a quiet city the answer is Later whatever the player owns, and without a bell it is Now.
// With a bell, the guide still begins while no hero is above level 1; a single hero at level 2
// makes it Learned.
GuideBegin GuideFrameHeroAltar::begins() {
    if (!isQuietCity()) return GuideBegin::Later;
    if (!buildingOf(CallingBell)) return GuideBegin::Now;
    const auto& heroes = player().GetHeroList();
    // This is also true for an empty list, so hasFirstHeroes has to hold as well before the guide
    // begins.
    const bool areUntrained = std::all_of(heroes.begin(), heroes.end(),
                                          [](const auto& entry) { return entry.second->GetLvl() <= 1; });
    // All players have these two heroes from the start.
    const bool hasFirstHeroes =
        player().IsHaveHeroByBaseID(MartaRye) && player().IsHaveHeroByBaseID(StrawFellow);
    return areUntrained && hasFirstHeroes ? GuideBegin::Now : GuideBegin::Learned;
}

// Asks for a finished bell, which is stricter than the test in begins: buildingOf also finds one
// that is still being built.
bool GuideFrameHeroAltar::isLearned() { return player().IsBuilt(CallingBell); }

void GuideFrameHeroAltar::CheckStep() {
    if (const Building* bell = buildingOf(CallingBell)) goTo(stepFor(*bell));
}

// The card is the target of an unnamed step just before Summons, so isNext(Summons) tells that the
// hand belongs there.
void GuideFrameHeroAltar::RefreshHeroRecruitMenu() {
    if (!IsShow() || !isNext(Summons) || !Screens::isShown("HeroFrame_Recruit")) return;
    if (engine::Node* card = firstCard()) _setHand(card);
}

// --- The Drill Yard

namespace {

// These values must rise in the order of the list, because CheckStep compares reached() with
// Trains by size.
enum YardSteps { Trains = 1, PointsAtHurry, Hurries };

constexpr const char* Yard = "BarracksFrame";
constexpr const char* YardSpeed = "CanvasMain.CanvasTop.CanvasTotal.CanvasSpeed";
const GuideTarget firstSoldier = row(Yard, "CanvasMain.CanvasSoldier.ListBoxSoldier", "ItemCanvas");

// Returns the soldiers in training, or null.
const Training::Queue* queueOfYard() {
    const Building* yard = buildingOf(DrillYard);
    return yard ? playerTraining->GetBuildSoldierList(yard->GetID()) : nullptr;
}

// Adds up the soldiers of every batch instead of counting batches: 5 and 3 give 8. Without a yard
// or a queue the result is 0.
int soldiersInTraining() {
    int count = 0;
    if (const Training::Queue* queue = queueOfYard())
        for (const BuildSoldier& soldiers : *queue) count += soldiers.count;
    return count;
}

bool hasTrainedSoldiers() {
    const Building* yard = buildingOf(DrillYard);
    return yard && player().GetTrainedSoldiers().contains(yard->GetID());
}

// Opens the yard's window. If soldiers are already in training, skips the step that orders one.
GuideTurn openYard() {
    const Building* yard = buildingOf(DrillYard);
    if (!yard) return GuideTurn::end();
    BarracksFrame::Instance()->Show(yard->GetID());
    return queueOfYard() ? GuideTurn::to(PointsAtHurry) : GuideTurn::show();
}

// Orders soldiers. `CheckStep` goes on when the server has accepted the order.
GuideTurn orderSoldiers() {
    constexpr uint16_t firstKind = Panhead;
    BarracksFrame::Instance()->_createSoldierClick(firstKind);
    // Staying keeps Trains the next step, which CheckStep tests with isNext(Trains) before it
    // looks for the new queue.
    return GuideTurn::stay();
}

GuideTurn hurrySoldiers() {
    const Building* yard = buildingOf(DrillYard);
    // queueOfYard returns null when there is no yard, so testing it first keeps yard->GetID() from
    // being reached with a null pointer. The guide also ends here if the soldiers were finished in
    // the meantime.
    if (!queueOfYard() || !playerTraining->CheckSpeedSoldier(yard->GetID())) return GuideTurn::end();
    BarracksFrame::Instance()->_btnSpeedClick(nullptr);
    return GuideTurn::show();
}

}  // namespace

GuideFrameBarracks::GuideFrameBarracks()
    : IGuideFrame(Guide::Barracks,
                  {{.act = deselectBuilding(), .text = TextPlentyOfDew},
                   {.target = building(DrillYard)},
                   {.act = choose(DrillYard), .target = control("GameFrame", "ButtomCanvas.FunctionBtn")},
                   {.act = openYard, .target = firstSoldier},
                   {.name = Trains, .act = orderSoldiers},
                   {.name = PointsAtHurry, .target = control(Yard, YardSpeed)},
                   {.name = Hurries,
                    .act = hurrySoldiers,
                    .target = control("PayAlertFrame", "CanvasMain.SubMitCanvas")},
                   {.act = [] {
                       press("PayAlertFrame", "CanvasMain.SubMitCanvas")();
                       return GuideTurn::end();
                   }}}) {}

// The tests for Later come first and hide what the player knows: with 1,999 dew the answer is
// Later even if soldiers were trained. With 2,000, and the other conditions met, the signs below
// decide.
GuideBegin GuideFrameBarracks::begins() {
    if (!isQuietCity() || !StepManager::Instance()->IsGuideFinish(Guide::HeroSite) ||
        player().GetCrystal() < DewForSoldiers)
        return GuideBegin::Later;
    const bool knowsSoldiers = hasTrainedSoldiers() || hasWon(FirstDungeon) ||
                               StepManager::Instance()->IsGuideFinish(Guide::DungenSub);
    return knowsSoldiers ? GuideBegin::Learned : GuideBegin::Now;
}

void GuideFrameBarracks::CheckStep() {
    // The soldiers may be ready before the player was shown how to speed them up.
    if (reached() >= Trains && !queueOfYard() && hasTrainedSoldiers()) {
        for (const char* window : {"PayAlertFrame", Yard}) Screens::close(window);
        return Close();
    }
    // Without this button there is nothing for PointsAtHurry to show, so the guide goes straight
    // to Hurries, whose act ends it if the soldiers can't be sped up.
    const auto canHurry = [] { return control(Yard, YardSpeed)() != nullptr; };
    // The server has accepted the order.
    if (isNext(Trains) && Screens::isShown(Yard) && queueOfYard())
        return goTo(canHurry() ? PointsAtHurry : Hurries);
    // If many soldiers are in training, ends the guide unless it can go on: with a payment to accept, or with
    // the button that speeds up the training.
    constexpr int few = 2;
    // Hurries is next while the guide points at the button. With 3 soldiers in training and
    // neither the payment window nor the button there, the guide closes; with 2 it waits for them
    // to be ready.
    if (isNext(Hurries) && soldiersInTraining() > few && !Screens::isShown("PayAlertFrame") && !canHurry())
        Close();
}

void GuideFrameBarracks::tidyUp() { selectBuilding(nullptr); }

// --- The first dungeon

namespace {

constexpr const char* Road = "DungenMainFrame";
const GuideTarget firstDoor = row(Road, "CanvasMain.ListBoxDungen", "CanvasItem"),
                  firstStage = row(Road, "CanvasSub.ListBoxSub", "1");

// Returns the id of the valley behind a door, or of the dungeon behind a stage; 0: the target isn't shown.
int idAt(const GuideTarget& target) {
    const engine::Node* control = target();
    return control ? control->getTag() : 0;
}

constexpr int PointsAtStage = 1;

bool areStagesShown() { return control(Road, "CanvasSub")() != nullptr; }

// Opens the road's window. If it shows the stages of a valley, skips the step that points at a door.
GuideTurn openRoad() {
    Screens::show(Road);
    return areStagesShown() ? GuideTurn::to(PointsAtStage) : GuideTurn::show();
}

// When openRoad jumped here, the stages are already shown, so a valley is opened only if needed.
void openFirstValley() {
    if (!areStagesShown()) DungenMainFrame::Instance()->ShowSubByGroupId(idAt(firstDoor));
}

}  // namespace

GuideFrameDungenSub::GuideFrameDungenSub()
    : IGuideFrame(Guide::DungenSub,
                  {{.text = TextRoadIsQuiet},
                   {.target = control("GameFrame", "AttackCanvas.AttackImg"), .circle = true},
                   {.act = press("GameFrame", "AttackCanvas.AttackImg"),
                    .target = control("GameFrame", "ShowAttackMoreBtnCanvas.DungenCanvas"),
                    .circle = true},
                   {.act = openRoad, .target = firstDoor},
                   {.name = PointsAtStage, .act = openFirstValley, .target = firstStage, .circle = true},
                   {.act = [this] {
                       const auto dungeon = uint16_t(idAt(firstStage));
                       Close();
                       // begins tested this too, but the answer may have changed while the guide
                       // ran; then it closes without attacking.
                       if (player().CheckBattle()) AttackDungen(dungeon);
                   }}}) {}

// Unlike the other two guides, this one tests for Learned first, so a player who has won gets that
// answer even when the city isn't quiet.
GuideBegin GuideFrameDungenSub::begins() {
    if (hasWon(FirstDungeon)) return GuideBegin::Learned;
    return nowIf(isQuietCity() && player().CheckBattle());
}

void InstallFirstGuides() {
    Screens::add("GuideFrameHeroAltar", [] { return GuideFrameHeroAltar::Instance(); });
    Screens::add("GuideFrameBarracks", [] { return GuideFrameBarracks::Instance(); });
    Screens::add("GuideFrameDungenSub", [] { return GuideFrameDungenSub::Instance(); });
}
