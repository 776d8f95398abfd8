#include "Classes/UI/Heroes/Porches.h"

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Base/BaseFrame.h"

namespace {

// Returns a porch that is built and has no hero; null if there is none.
const Building* freePorch() {
    const Player& player = *GetMainPlayer();
    for (const auto& [id, house] : player.GetBuildingList())
        if (house->isA(HouseKind::HeroPorch) && house->GetLvl() > 0 && !player.heroOn(*house)) return house;
    return nullptr;
}

}  // namespace

bool Porches::haveRoom() {
    const Player& player = *GetMainPlayer();
    return freePorch() ||
           player.GetBuildingNumByID(Houses::HeroPorch) < player.GetBuildingLimitNumByID(Houses::HeroPorch);
}

void Porches::go(BaseFrame* from) {
    from->Close();
    if (const Building* porch = freePorch())
        return Screens::show("HeroSiteFrame", {.building = porch->GetID()});
    const Player& player = *GetMainPlayer();
    const int porches = player.GetBuildingNumByID(Houses::HeroPorch);
    // The level of the Great Lamp from which one more porch is allowed.
    const int neededLamp = player.GetBuildingNextLevelByID(Houses::HeroPorch, porches);
    if (!player.GetCityCenter() || neededLamp <= player.GetCityCenter()->GetLvl())
        return Screens::show("ShopFrame", {.id = Houses::HeroPorch});
    Shortcuts::go(From::SevenDays, GoalLamp);  // the shortcut for this goal leads to the lamp
    say(neededLampText(Houses::HeroPorch, neededLamp));
}
