// The guides to best of three, its line-ups and its season.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextNewContest = 45312,
    TextFillEachCard = 45313,
    TextNeighboursWait = 45314,
    TextMatchesLeft = 45315,
    TextLevelGrows = 45316
};

using Houses::ContestGreen;
// The names under which `InstallBestOfThreeScreens` registers the windows. `Screens::isShown`
// looks them up, so they have to match.
constexpr const char *Season = "Best3RacingFrame", *Teams = "Best3TeamFrame";

// A score or a reward shows that the player already knows the mode, even if he doesn't count as
// experienced. The guides that use `whenOpen` then count as learned.
bool hasPlayed() {
    const MSG_RESP_BEST3_INFO& info = BestOfThree::Instance()->info;
    return isExperienced() || info.score || info.reward;
}

// When the guide to a screen begins.
GuideBegin whenOpen(const char* screen) {
    // Checked first, so outside the main city nothing is decided yet, not even for a player who
    // has already played.
    if (!isMainCity()) return GuideBegin::Later;
    return hasPlayed() ? GuideBegin::Learned : nowIf(buildingOf(ContestGreen) && Screens::isShown(screen));
}

// A text beside a part of the season's screen. If the player has closed the screen, the guide ends.
GuideStep sayInSeason(int text, const char* part) {
    return after(on(Season, [] {}), say(text, Season, part));
}

}  // namespace

void InstallBestOfThreeGuides() {
    // Leads from the city to the building, to its button and then into the mode. The last step
    // waits for either window, because the line-up window opens instead of the season if line-ups
    // are missing.
    add({.guide = Guide::Best3Start,
         .steps = {{.text = TextNewContest},
                   {.target = building(ContestGreen)},
                   {.act = choose(ContestGreen), .target = control("GameFrame", "ButtomCanvas.Best3Btn")},
                   {.act =
                        [] {
                            // If the mode can't be entered, the guide ends here instead of waiting
                            // for a window that won't open.
                            return BestOfThree::Instance()->GoToBest3Racing() ? GuideTurn::show()
                                                                              : GuideTurn::end();
                        }},
                   // These screens have guides of their own.
                   {.when = [] { return Screens::isShown(Season) || Screens::isShown(Teams); },
                    .act = end()}},
         .begins = [] {
             if (!isMainCity()) return GuideBegin::Later;
             if (isExperienced() || UserLocalData::Instance()->LoadUserLocalData(LocalBestOfThree))
                 return GuideBegin::Learned;
             // All three conditions must hold: the city is quiet, the building exists, and the
             // guide to the hero championship is finished.
             return nowIf(isQuietCity() && buildingOf(ContestGreen) &&
                          StepManager::Instance()->IsGuideFinish(Guide::HeroChampionship));
         }});
    add({.guide = Guide::Best3Team,
         .steps = {beside(TextFillEachCard, Teams, "HeroTeamListCanvas")},
         .begins = [] { return whenOpen(Teams); },
         .onlyOnce = true});
    // Goes through the opponents, the battles that are left and the level, one text for each part
    // of the screen.
    add({.guide = Guide::Best3,
         .steps = {sayInSeason(TextNeighboursWait, "CanvasMain.CanvasEnemy"),
                   sayInSeason(TextMatchesLeft, "CanvasMain.CanvsTop.CanvasLeft"),
                   sayInSeason(TextLevelGrows, "CanvasMain.CanvsTop.CanvasRight")},
         .begins = [] { return whenOpen(Season); },
         .onlyOnce = true});
}
