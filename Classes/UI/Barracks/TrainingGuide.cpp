// Guides the player through his first lesson for soldiers, in the Drill School.
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Barracks/TrainingFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t { TextSoldiersLearnHere = 37022, TextWhatDrillsBring = 37023 };

void addSchoolGuide() {
    constexpr const char *school = "TrainingFrame", *first = "CanvasMain.CanvasSoldier.Soldier_1";
    enum { Asks = 1, Waits, Over };
    const auto knows = [] { return player().GetSoldierLevel(Panhead) > 1; };
    const auto learns = [] { return player().soldierUpgrade.soldier == Panhead; };
    // Pays the price without a question, since the guide tells the player to do it.
    const auto pay = [](int action, std::vector<int64_t> values) {
        return [=] {
            PaidActions::action(action).run({.values = values});
            return GuideTurn::stay();
        };
    };
    // Skips steps if the player has already begun the lesson, or even ended it.
    const auto unlessBegun = [=](GuideAction act) {
        return [=] { return knows() ? GuideTurn::to(Over) : learns() ? GuideTurn::to(Waits) : act(); };
    };
    add({.guide = Guide::Training,
         .steps = {{.text = TextSoldiersLearnHere,
                    .target = control(school, first),
                    .hand = true,
                    .panel = GuidePanel::Right,
                    .npc = GuideNpcSame},
                   {.act = on(school, [] { TrainingFrame::Instance()->ShowSoldierInfo(Panhead); }),
                    .text = TextWhatDrillsBring,
                    .target = control(school, "CanvasInfo.CanvasLeft.AtrCanvs.AtrCanvs_1"),
                    .panel = GuidePanel::Right,
                    .npc = GuideNpcSame},
                   {.name = Asks,
                    .act = unlessBegun([] {}),
                    .target = control(school, "CanvasLearn.UpgradeBtn")},
                   {.act = unlessBegun(pay(PayUpgradeSoldier, {Panhead}))},
                   {.name = Waits, .target = control(school, "CanvasLearn.CanvasTopUpgrade.CanvasSpeed")},
                   {.act = pay(PayFinishSoldierUpgrade, {})},
                   {.name = Over, .act = end()}},
         .begins =
             [=] {
                 if (!isMainCity() || !Screens::isShown(school)) return GuideBegin::Later;
                 return knows() ? GuideBegin::Learned : GuideBegin::Now;
             },
         .follow = [=](int reached) -> int {
             if (knows()) return Over;
             return learns() && reached >= Asks ? Waits : 0;
         }});
}

}  // namespace

void InstallTrainingGuide() { addSchoolGuide(); }
