// The guide to the nights on the hedge, in which Grumbles attack the town. It leads there by the alarm post
// on the hill.
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextFiveNights = 37201,
    TextGrumblingOutside = 45252,
    TextSwordsAreTries = 45253,
    TextNeighboursNights = 45254
};

constexpr const char* Nights = "DefensiveBattleFrame";
constexpr Entrance Way{.signpost = AlarmPost, .area = AlarmGround, .choice = ChoiceDefence, .screen = Nights};

// Shows a text beside a part of the screen of the nights. If that screen was closed, the guide ends.
GuideStep tell(int text, const char* about) {
    return after(on(Nights, [] {}), say(text, Nights, about));
}

}  // namespace

void InstallDefenceGuide() {
    add({.guide = Guide::DefensiveBattle,
         .steps = throughSignpost(TextGrumblingOutside, Way,
                                  {tell(TextFiveNights, "CanvsMain.CanvasPage_1.ListBoxEntrance"),
                                   tell(TextSwordsAreTries, "CanvsMain.CanvasPage_1.CountCanvs"),
                                   tell(TextNeighboursNights, "CanvsMain.CanvasPage_1.CanvsRank")}),
         .begins =
             [] {
                 if (!isMainCity() || !g_bMonsterAtk) return GuideBegin::Later;
                 return playerDefence->cleared() > 1 ? GuideBegin::Learned : nowIf(isQuietCity());
             },
         .follow = followSignpost(Way)});
}
