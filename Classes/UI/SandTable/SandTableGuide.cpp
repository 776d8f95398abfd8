// The guide to the Sand Table. It leads there by the trail sign on the hill.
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

constexpr const char* TableScreen = "STMainFrame";

// A text beside a part of the table's screen. If the player has closed that screen, the guide ends.
GuideStep sayAtTable(int text, const char* part) {
    return {.act = on(TableScreen, [] {}),
            .text = text,
            .target = control(TableScreen, part),
            .panel = GuidePanel::Right};
}

GuideBegin whenToBegin() {
    // The player can also have opened the table without the guide.
    const bool isAtHomeOrTable = isMainCity() || Screens::isShown(TableScreen);
    const bool hasSeenEarlierGuide = StepManager::Instance()->IsGuideFinish(Guide::Best3Start);
    if (!isAtHomeOrTable || !hasSeenEarlierGuide || FrameManager::Instance()->IsShowPop())
        return GuideBegin::Later;
    return GetPuzzlePlayer()->exp ? GuideBegin::Learned : GuideBegin::Now;
}

}  // namespace

void InstallSandTableGuide() {
    constexpr Entrance way{
        .signpost = TrailSign, .area = TrailGround, .choice = ChoiceSandTable, .screen = TableScreen};
    add({.guide = Guide::SandTable,
         .steps = throughSignpost(
             TextValleyInSand, way,
             {sayAtTable(TextEveryFieldHides, "Guide1Canvs"), sayAtTable(TextThreeLineUps, "TeamSetCanvas"),
              sayAtTable(TextWhoWalks, "TeamCanvas")}),
         .begins = whenToBegin,
         .follow = followSignpost(way)});
}
