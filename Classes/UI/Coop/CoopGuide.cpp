// The guide to battles of two players.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t { TextSomebodySearches = 124048, TextTwoTowns = 124049 };

constexpr const char* MenuEntry = "ShowAttackMoreBtnCanvas.MultiPveCanvas";

}  // namespace

void InstallCoopGuide() {
    add({.guide = Guide::MultiPve,
         .steps = {after(openAttackMenu, say(TextSomebodySearches, "GameFrame", MenuEntry)),
                   say(TextTwoTowns, "GameFrame", MenuEntry, WithHand),
                   {.act =
                        [] {
                            Shortcuts::go(From::City, MoreMultiPve);
                            return GuideTurn::end();
                        }}},
         .begins = [] {
             if (!isMainCity()) return GuideBegin::Later;
             if (isExperienced() || !UserLocalData::Instance()->_checkHeroIds(LocalCoop).empty())
                 return GuideBegin::Learned;
             return nowIf(isQuietCity() && buildingOf(Houses::CallingBell) &&
                          Player_Power::Instance()->IsFeatureOpen(FeatureMultiPve) &&
                          MultiBattleFrame::Instance()->isOpen());
         }});
}
