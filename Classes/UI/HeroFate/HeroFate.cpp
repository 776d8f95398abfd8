#include "Classes/UI/HeroFate/HeroFate.h"

#include <cstdlib>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Net/HeroFateRecords.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/HeroFate/HeroFateHomeFrame.h"
#include "Classes/UI/HeroFate/HeroFateLvFrame.h"
#include "Classes/UI/HeroFate/HeroFateMapFrame.h"
#include "Classes/UI/HeroFate/HeroFateMapInfoFrame.h"
#include "Classes/UI/HeroFate/HeroFateUpgradeFrame.h"
#include "Classes/UI/HeroFate/HeroFateViewFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/Widgets/D_Canvas.h"

int numberIn(const std::string& name) {
    const size_t digits = name.find_first_of("0123456789");
    return digits == std::string::npos ? 0 : std::atoi(name.c_str() + digits);
}

void showFateFamily(D_Canvas* cell, uint16_t mark, const char* levelLabel) {
    const auto* fate = Player_HeroFate::Instance()->GetSingleHeroFateInfo(mark);
    showHeroKind(cell, Player_HeroFate::Instance()->head(mark), !fate, {.icon = "HeroImg"});
    cell->Show("FateImg", fate);
    cell->SetText(levelLabel, fate ? std::to_string(fate->level) : "");
}

// Defined here, since the rules in Player_HeroFate.cpp can't include screens.
void Player_HeroFate::show(uint8_t map) const {
    if (map) return HeroFateHomeFrame::Instance()->Show(map);
    if (!m_fates.empty()) return HeroFateHomeFrame::Instance()->Show(m_fates.begin()->second.map);
    HeroFateMapFrame::Instance()->Show();
}

void InstallHeroFateScreens() {
    Player_HeroFate::changed.listen([] {
        HeroFateHomeFrame::Instance()->RespHeroFateUpdate();
        HeroFateViewFrame::Instance()->Refresh();
    });
    Player_HeroFate::raised.listen([](const MSG_RESP_HEROFATE_UPGRADE& m) {
        HeroFateUpgradeFrame::Instance()->RespHeroFateUpgrade(m);
        HeroFrame::Instance()->RespHeroFateUpgrade(m);
    });
    Player_HeroFate::rewarded.listen([](ItemInfo reward) {
        GetRewardFrame::Instance()->Show({.rewards = {{RewardItem, reward.id, reward.count}}});
        HeroFateHomeFrame::Instance()->RespHeroFateMapReward();
    });
    Screens::add("HeroFateMapFrame", [] { return HeroFateMapFrame::Instance(); });
    Screens::add("HeroFateMapInfoFrame", [] { return HeroFateMapInfoFrame::Instance(); });
    Screens::add("HeroFateHomeFrame", [] { return HeroFateHomeFrame::Instance(); });
    Screens::add("HeroFateUpgradeFrame", [] { return HeroFateUpgradeFrame::Instance(); });
    Screens::add("HeroFateLvFrame", [] { return HeroFateLvFrame::Instance(); });
    Screens::add("HeroFateViewFrame", [] { return HeroFateViewFrame::Instance(); });
    // The player has agreed that sparks replace missing coins or dew.
    constexpr bool withSparks = true;
    PaidActions::on(PayHeroFate,
                    [](const PaidArgs&) { HeroFateUpgradeFrame::Instance()->DoReqUpgrade(withSparks); });
    PaidActions::on(PayUpgradeHero, [](const PaidArgs&) { HeroFrame::Instance()->DoReqUpgrade(withSparks); });
    CItemMgr::onCountChanged([](ItemInfo) {
        HeroFateUpgradeFrame::Instance()->ReflashItem();
        HeroFrame::Instance()->ReflashItem();
    });
}
