// The guide to the window of the first week.
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/SevenDays/SevenDays.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t { TextFirstWeek = 117568 };

void addWeekGuide() {
    add({.guide = Guide::SevenDay,
         .steps = {{.text = TextFirstWeek},
                   {.target = control("GameFrame", "SevenDayCanvas"), .circle = true},
                   {.act =
                        [] {
                            Screens::show("SevenDayFrame");
                            playerNotices->followGuide();
                            return GuideTurn::end();
                        }}},
         .begins = [] {
             if (playerSevenDays->isOpen() && playerSevenDays->hasTaken()) return GuideBegin::Learned;
             return nowIf(isQuietCity() && playerSevenDays->isOpen() &&
                          StepManager::Instance()->IsGuideFinish(Guide::Name));
         }});
}

}  // namespace

void InstallSevenDaysGuide() { addWeekGuide(); }
