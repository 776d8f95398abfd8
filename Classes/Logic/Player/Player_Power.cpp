#include "Classes/Logic/Player/Player_Power.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/NobilityMessages.h"
#include "Classes/Platform/base/Screens.h"

Player_Power* Player_Power::Instance() {
    static Player_Power power;
    return &power;
}

int32_t Player_Power::GetFeatureOpenBattlePower(GameFeatureType feature) {
    switch (feature) {
        case FeatureRacing: return 1000;
        case FeatureDefensiveBattle: return 1500;
        case FeatureHeroFate: return 2000;
        case FeatureTeamDungeon: return 2500;
        case FeatureHeroBattle: return 3000;
        case FeatureWorldBoss: return 4000;
        case FeatureLeague: return 5000;
        case FeatureMultiPve: return 6000;
        case FeatureGoblin: return 7000;
        case FeatureChampionship: return 8000;
        case FeatureCampDungeon: return heroCampTables().campPower();
        case FeatureBestOfThree: return 9000;
        case FeatureSandTable: return 10000;
    }
    return 0;
}

bool Player_Power::IsFeatureOpen(GameFeatureType feature) const {
    return int64_t(GetMainPlayer()->GetBattlePower()) >= GetFeatureOpenBattlePower(feature);
}

bool Player_Power::CheckFeatureOpen(GameFeatureType feature) const {
    return GetMainPlayer()->CheckBattlePower(uint32_t(std::max(GetFeatureOpenBattlePower(feature), 0)));
}

const std::vector<T_GameFeature>* Player_Power::GetGameFeatures(int rank) const {
    const T_NobilityInfo* row = itemTables().GetNobilityInfo(rank);
    return row && !row->features.empty() ? &row->features : nullptr;
}

const T_NobilityGiftPackage* Player_Power::GetNobilityGift(int rank) const {
    const T_NobilityInfo* row = itemTables().GetNobilityInfo(rank);
    return row && !row->package.empty() ? &row->package[0] : nullptr;
}

bool Player_Power::IsNobilityGiftPurchased(int rank) const {
    const int bit = rank + 1;
    return bit >= 0 && bit < 64 && (m_bought >> bit & 1);
}

void Player_Power::Server_RespBuyNobilityGift(const MSG_RESP_BUYNOBILITYGIFT& m) {
    if (m.result) return;
    m_bought = m.bought;
    if (Screens::isShown("NobilityFrame")) Screens::showAgain("NobilityFrame");
}

void InstallPower() {
    Player_Power* power = Player_Power::Instance();
    Messages::on(*power, &Player_Power::Server_RespBuyNobilityGift);
    PlayerHub::on(PlayerHub::Clear::Power, [=] { power->Clear(); });
    PlayerHub::on(PlayerHub::Snapshot::Nobility,
                  [=](const MSG_RESP_ROLEINFO& role) { power->SetNobilityGiftFlag(role.nobilityGifts); });
}
