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

constexpr const char* School = "TrainingFrame";
enum Step { Asks = 1, Waits, Over };

bool hasLearned() { return player().GetSoldierLevel(Panhead) > 1; }
bool isLearning() { return player().soldierUpgrade.soldier == Panhead; }

// Pays the price without a question, since the guide tells the player to do it.
GuideAction pay(int action, std::vector<int64_t> values) {
    return [=] {
        PaidActions::action(action).run({.values = values});
        return GuideTurn::stay();
    };
}

// Skips steps if the player has already begun the lesson, or even ended it.
GuideAction unlessBegun(GuideAction act) {
    return [=] {
        if (hasLearned()) return GuideTurn::to(Over);
        return isLearning() ? GuideTurn::to(Waits) : act();
    };
}

}  // namespace

void InstallTrainingGuide() {
    add({.guide = Guide::Training,
         .steps = {{.text = TextSoldiersLearnHere,
                    .target = control(School, "CanvasMain.CanvasSoldier.Soldier_1"),
                    .hand = true,
                    .panel = GuidePanel::Right,
                    .npc = GuideNpcSame},
                   {.act = on(School, [] { TrainingFrame::Instance()->ShowSoldierInfo(Panhead); }),
                    .text = TextWhatDrillsBring,
                    .target = control(School, "CanvasInfo.CanvasLeft.AtrCanvs.AtrCanvs_1"),
                    .panel = GuidePanel::Right,
                    .npc = GuideNpcSame},
                   {.name = Asks,
                    .act = unlessBegun([] {}),
                    .target = control(School, "CanvasLearn.UpgradeBtn")},
                   {.act = unlessBegun(pay(PayUpgradeSoldier, {Panhead}))},
                   {.name = Waits, .target = control(School, "CanvasLearn.CanvasTopUpgrade.CanvasSpeed")},
                   {.act = pay(PayFinishSoldierUpgrade, {})},
                   {.name = Over, .act = end()}},
         .begins =
             [] {
                 if (!isMainCity() || !Screens::isShown(School)) return GuideBegin::Later;
                 return hasLearned() ? GuideBegin::Learned : GuideBegin::Now;
             },
         .follow = [](int reached) -> int {
             if (hasLearned()) return Over;
             return isLearning() && reached >= Asks ? Waits : 0;
         }});
}
