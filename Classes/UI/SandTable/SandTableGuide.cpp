// The guide to the Sand Table.
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextValleyInSand = 45317,
    TextEveryFieldHides = 45318,
    TextThreeLineUps = 45319,
    TextWhoWalks = 45320
};

void addSandTableGuide() {
    constexpr const char* table = "STMainFrame";
    constexpr Entrance way{
        .signpost = TrailSign, .area = TrailGround, .choice = ChoiceSandTable, .screen = table};
    const auto tell = [=](int text, const char* about) {
        return GuideStep{.act = on(table, [] {}),
                         .text = text,
                         .target = control(table, about),
                         .panel = GuidePanel::Right};
    };
    add({.guide = Guide::SandTable,
         .steps =
             throughSignpost(TextValleyInSand, way,
                             {tell(TextEveryFieldHides, "Guide1Canvs"),
                              tell(TextThreeLineUps, "TeamSetCanvas"), tell(TextWhoWalks, "TeamCanvas")}),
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
