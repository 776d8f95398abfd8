#include "Classes/UI/Guide/FirstGuides.h"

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
constexpr int32_t DewForSoldiers = 2'000;

bool hasWon(uint16_t dungeon) {
    const uint8_t stars = playerDungeons->GetDungensStar(dungeon);
    return stars > 0 && stars != Dungeons::NeverPassed;
}

enum BellSteps { HurriesBell = 1, BellStands, AfterCard };
enum YardSteps { Trains = 1, PointsAtHurry, Hurries };

// --- The Drill Yard's screen
constexpr const char* Yard = "BarracksFrame";
constexpr const char* YardSpeed = "CanvasMain.CanvasTop.CanvasTotal.CanvasSpeed";

bool isTraining() {
    const Building* yard = buildingOf(DrillYard);
    return yard && playerTraining->GetBuildSoldierList(yard->GetID());
}

int soldiersInTraining() {
    const Building* yard = buildingOf(DrillYard);
    const Training::Queue* queue = yard ? playerTraining->GetBuildSoldierList(yard->GetID()) : nullptr;
    int count = 0;
    if (queue)
        for (const BuildSoldier& soldiers : *queue) count += soldiers.count;
    return count;
}

}  // namespace

// --- The Calling Bell

GuideFrameHeroAltar::GuideFrameHeroAltar()
    : IGuideFrame(Guide::HeroAltar,
                  {{.act = [this] { return deselectBuilding()(), skipDoneSteps(); }, .text = TextNeedsBell},
                   {.target = control("GameFrame", "CanvasShop.ShopCanvs")},
                   {.act = openShop(), .target = shelfWith(CallingBell)},
                   {.act = openShelfWith(CallingBell), .target = cardOf(CallingBell)},
                   {.act = place(CallingBell, Otherwise::Wait), .target = placingButton()},
                   {.act = confirmPlacing()},
                   {.name = HurriesBell,
                    .act =
                        [] {
                            if (player().IsBuilt(CallingBell)) return GuideTurn::to(BellStands);
                            return choose(CallingBell)();
                        },
                    .target = control("GameFrame", "ButtomCanvas.SpeedBtn")},
                   {.act =
                        [] {
                            if (const Building* bell = buildingOf(CallingBell))
                                player().SpeedBuilding(bell->GetID());
                            return GuideTurn::stay();
                        }},
                   {.name = BellStands, .act = deselectBuilding(), .text = TextRingBell},
                   {.target = building(CallingBell)},
                   {.act = choose(CallingBell), .target = control("GameFrame", "ButtomCanvas.HeroBookBtn")},
                   {.act =
                        [] {
                            HeroFrame_Recruit::Instance()->ShowHeroRecruitMenu(nullptr);
                            HeroFrame_Recruit::Instance()->InitTabAndMenu();
                        },
                    .target = row("HeroFrame_Recruit", "RecruitCanvsMenu.RecruitListBox",
                                  "ItemCanvas.BtnFreeCanvs|ItemCanvas")},
                   {.name = AfterCard,
                    .act = [] { HeroFrame_Recruit::Instance()->GuideRecruitHero(); },
                    .text = TextSomebodyCame,
                    .target = control("HeroFrame_Recruit", "CloseImg"),
                    .hand = true,
                    .panel = GuidePanel::Right,
                    .later = 3},
                   {.act = [] {
                       HeroFrame_Recruit::Instance()->Close(false);
                       return GuideTurn::end();
                   }}}) {}

// Skips the steps that the player has already done.
GuideTurn GuideFrameHeroAltar::skipDoneSteps() const {
    const Building* bell = buildingOf(CallingBell);
    if (!bell) return GuideTurn::show();
    return GuideTurn::to(bell->GetWorkTime() > 0 ? HurriesBell : BellStands);
}

GuideBegin GuideFrameHeroAltar::begins() {
    if (!isQuietCity()) return GuideBegin::Later;
    if (!buildingOf(CallingBell)) return GuideBegin::Now;
    const auto& heroes = player().GetHeroList();
    const bool untrained = std::all_of(heroes.begin(), heroes.end(),
                                       [](const auto& entry) { return entry.second->GetLvl() <= 1; });
    const bool newcomer =
        untrained && player().IsHaveHeroByBaseID(MartaRye) && player().IsHaveHeroByBaseID(StrawFellow);
    return newcomer ? GuideBegin::Now : GuideBegin::Learned;
}

bool GuideFrameHeroAltar::isLearned() { return player().IsBuilt(CallingBell); }

void GuideFrameHeroAltar::CheckStep() {
    if (const Building* bell = buildingOf(CallingBell))
        goTo(bell->GetWorkTime() > 0 ? HurriesBell : BellStands);
}

void GuideFrameHeroAltar::RefreshHeroRecruitMenu() {
    if (!IsShow() || !isNext(AfterCard) || !Screens::isShown("HeroFrame_Recruit")) return;
    if (engine::Node* card = row("HeroFrame_Recruit", "RecruitCanvsMenu.RecruitListBox",
                                 "ItemCanvas.BtnFreeCanvs|ItemCanvas")())
        _setHand(card);
}

// --- The Drill Yard

GuideFrameBarracks::GuideFrameBarracks()
    : IGuideFrame(Guide::Barracks,
                  {{.act = deselectBuilding(), .text = TextPlentyOfDew},
                   {.target = building(DrillYard)},
                   {.act = choose(DrillYard), .target = control("GameFrame", "ButtomCanvas.FunctionBtn")},
                   {.act =
                        [] {
                            const Building* yard = buildingOf(DrillYard);
                            if (!yard) return GuideTurn::end();
                            BarracksFrame::Instance()->Show(yard->GetID());
                            return isTraining() ? GuideTurn::to(PointsAtHurry) : GuideTurn::show();
                        },
                    .target = row(Yard, "CanvasMain.CanvasSoldier.ListBoxSoldier", "ItemCanvas")},
                   {.name = Trains,
                    .act =
                        [] {
                            // The first kind of soldier.
                            BarracksFrame::Instance()->_createSoldierClick(Panhead);
                            return GuideTurn::stay();
                        }},
                   {.name = PointsAtHurry, .target = control(Yard, YardSpeed)},
                   {.name = Hurries,
                    .act =
                        [] {
                            const Building* yard = buildingOf(DrillYard);
                            if (!isTraining() || !playerTraining->CheckSpeedSoldier(yard->GetID()))
                                return GuideTurn::end();
                            BarracksFrame::Instance()->_btnSpeedClick(nullptr);
                            return GuideTurn::show();
                        },
                    .target = control("PayAlertFrame", "CanvasMain.SubMitCanvas")},
                   {.act = [] {
                       press("PayAlertFrame", "CanvasMain.SubMitCanvas")();
                       return GuideTurn::end();
                   }}}) {}

GuideBegin GuideFrameBarracks::begins() {
    if (!isQuietCity() || !StepManager::Instance()->IsGuideFinish(Guide::HeroSite) ||
        player().GetCrystal() < DewForSoldiers)
        return GuideBegin::Later;
    const Building* yard = buildingOf(DrillYard);
    const bool hasSoldiers = yard && player().GetTrainedSoldiers().contains(yard->GetID());
    return hasSoldiers || hasWon(FirstDungeon) || StepManager::Instance()->IsGuideFinish(Guide::DungenSub)
               ? GuideBegin::Learned
               : GuideBegin::Now;
}

void GuideFrameBarracks::CheckStep() {
    constexpr int enough = 2;
    const Building* yard = buildingOf(DrillYard);
    // The soldiers may be ready before the player was shown how to speed them up.
    if (reached() >= Trains && !isTraining() && yard &&
        player().GetTrainedSoldiers().contains(yard->GetID())) {
        for (const char* window : {"PayAlertFrame", Yard}) Screens::close(window, false);
        return Close(true);
    }
    // The server has accepted the order.
    if (isNext(Trains) && Screens::isShown(Yard) && isTraining())
        return goTo(control(Yard, YardSpeed)() ? PointsAtHurry : Hurries);
    // Ends the guide if there is neither a payment to accept nor a button that speeds up the training.
    if (isNext(Hurries) && soldiersInTraining() > enough && !Screens::isShown("PayAlertFrame") &&
        !control(Yard, YardSpeed)())
        Close(true);
}

void GuideFrameBarracks::tidyUp() { deselectBuilding()(); }

// --- The first dungeon

namespace {

constexpr const char* Road = "DungenMainFrame";
const GuideTarget firstDoor = row(Road, "CanvasMain.ListBoxDungen", "CanvasItem"),
                  firstStage = row(Road, "CanvasSub.ListBoxSub", "1");

int tagOf(const GuideTarget& target) {
    const engine::Node* control = target();
    return control ? control->getTag() : 0;
}

constexpr int PointsAtStage = 1;

}  // namespace

GuideFrameDungenSub::GuideFrameDungenSub()
    : IGuideFrame(Guide::DungenSub,
                  {{.text = TextRoadIsQuiet},
                   {.target = control("GameFrame", "AttackCanvas.AttackImg"), .circle = true},
                   {.act = press("GameFrame", "AttackCanvas.AttackImg"),
                    .target = control("GameFrame", "ShowAttackMoreBtnCanvas.DungenCanvas"),
                    .circle = true},
                   {.act =
                        [] {
                            Screens::show(Road);
                            return control(Road, "CanvasSub")() ? GuideTurn::to(PointsAtStage)
                                                                : GuideTurn::show();
                        },
                    .target = firstDoor},
                   {.name = PointsAtStage,
                    .act =
                        [] {
                            if (!control(Road, "CanvasSub")())
                                DungenMainFrame::Instance()->ShowSubByGroupId(tagOf(firstDoor));
                        },
                    .target = firstStage,
                    .circle = true},
                   {.act = [this] {
                       const auto dungeon = uint16_t(tagOf(firstStage));
                       Close(true);
                       if (player().CheckBattle()) AttackDungen(dungeon);
                   }}}) {}

GuideBegin GuideFrameDungenSub::begins() {
    if (hasWon(FirstDungeon)) return GuideBegin::Learned;
    return nowIf(isQuietCity() && player().CheckBattle());
}

void InstallFirstGuides() {
    Screens::add("GuideFrameHeroAltar", [] { return GuideFrameHeroAltar::Instance(); });
    Screens::add("GuideFrameBarracks", [] { return GuideFrameBarracks::Instance(); });
    Screens::add("GuideFrameDungenSub", [] { return GuideFrameDungenSub::Instance(); });
}
