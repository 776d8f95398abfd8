#include "Classes/Logic/Bag/FunctionHelp.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Player/Expeditions.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"

namespace {

void pay(int credits, int action, const std::vector<int64_t>& args, FormBase* screen) {
    PaidActions::ask(PayCredits, credits, action, args, screen);
}

void payDraws(E_ItemDraw draws, FormBase* screen) {
    pay(itemTables().drawPrice(draws == TenDraws), PayDraw, {draws}, screen);
}

void addSandTableStamina(FormBase* screen) {
    if (playerItemUse->CanUseItem(StaminaItem))
        return Alerts::ask(AlertItemUse, {OnNothing, StaminaItem}, screen);
    StaticDB_ST* tables = StaticDB_ST::Instance();
    const SandTableProgress& player = sandTableProgress();
    const T_STL_LevelExp* level = tables->GetSTLvlInfo(player.level);
    if (!level) return;
    const int purchasesLeft = std::max(level->BuySP - player.staminaPurchases, 0);
    pay(tables->GetBuySPNeedCredit(player.staminaPurchases), PaySandTableStamina,
        {tables->GetRestoreSP(), purchasesLeft}, screen);
}

}  // namespace

void FunctionHelp::ResolveHelper(FHELP_TYPE kind, const std::vector<int64_t>& args, FormBase* screen) {
    switch (kind) {
        case HelpDungeon:
            if (!playerItemUse->CanUseItem(SweepTicket))
                pay(dungeonTables().GetDungenRefreshPrice(), PayDungeon, {}, screen);
            return;
        case HelpHeroPlace:
            if (playerItemUse->CanUseItem(HeroPlaceItem))
                return Alerts::ask(AlertBuyHeroPlace, {OnNothing, HeroPlaceItem}, screen);
            return pay(heroTables().heroHeader().TakeHeroCash, PayHeroPlace, {}, screen);
        case HelpSandTable: return addSandTableStamina(screen);
        case HelpUseItem: return playerItemUse->AlertUseItem(args, screen);
        case HelpDraw: return payDraws(OneDraw, screen);
        case HelpTenDraws: return payDraws(TenDraws, screen);
        case HelpTreasure: {
            constexpr size_t price = 2;  // index of the price in `args`
            if (args.size() > price) pay(int(args[price]), PayTreasure, args, screen);
            return;
        }
    }
}
