// The guide to the first trunk in the bag, since new players don't know that there is a hero in it.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

constexpr Guide TrunkGuide{58};
enum : uint32_t { TextKnocks = 990892 };

GuideBegin begins() {
    return nowIf(isQuietCity() && CItemMgr::Instance()->GetItemNumByID(HerosTrunk) &&
                 !playerItemUse->CheckUseItemValid(HerosTrunk));
}

}  // namespace

void InstallTrunkGuide() {
    add({.guide = TrunkGuide,
         .steps = {{.act = deselectBuilding(),
                    .text = TextKnocks,
                    .target = control("GameFrame", "AttackCanvas.BagHouseBtnCanvas"),
                    .hand = true},
                   {.act =
                        [] {
                            GetRewardFrame::Instance()->open({HerosTrunk, 1});
                            return GuideTurn::end();
                        }}},
         .begins = begins});
    constexpr bool beforeOthers = true;
    offerAtHome(TrunkGuide, beforeOthers);
}
