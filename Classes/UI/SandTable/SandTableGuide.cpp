// To the Sand Table, past its signpost on the hill.
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

void addSandTableGuide() {
    constexpr const char* table = "STMainFrame";
    constexpr Entrance way{.signpost = 4, .area = 4, .choice = 2408, .screen = table};
    const auto tell = [=](int text, const char* about) {
        return GuideStep{.act = on(table, [] {}),
                         .text = text,
                         .target = control(table, about),
                         .panel = GuidePanel::Right};
    };
    add({.guide = Guide::SandTable,
         .steps = throughSignpost(
             45317, way,
             {tell(45318, "Guide1Canvs"), tell(45319, "TeamSetCanvas"), tell(45320, "TeamCanvas")}),
         .begins =
             [] {
                 const bool near = isMainCity() || Screens::isShown(table);
                 if (!near || FrameManager::Instance()->IsShowPop() ||
                     !StepManager::Instance()->IsGuideFinish(Guide::Best3Start))
                     return GuideBegin::Later;
                 return GetPuzzlePlayer()->GetExp() ? GuideBegin::Learned : GuideBegin::Now;
             },
         .follow = followSignpost(way)});
}

}  // namespace

void InstallSandTableGuide() { addSandTableGuide(); }
