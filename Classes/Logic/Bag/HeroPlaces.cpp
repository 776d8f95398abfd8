#include "Classes/Logic/Bag/HeroPlaces.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Alerts.h"

bool HeroPlaces::canBuy() {
    return GetMainPlayer()->GetUnlockedHeroGridNum() < heroTables().heroHeader().MaxChargeHeroNum;
}

bool HeroPlaces::ensureFree(int heroes, FormBase* screen, ThenTo then) {
    if (GetMainPlayer()->GetEmptyHeroGridNum() >= heroes) return true;
    if (canBuy())
        FunctionHelp::WantToDo(HelpHeroPlace, screen);
    else
        Alerts::ask(AlertNoHeroPlace, {}, then == Screen ? screen : nullptr);
    return false;
}
