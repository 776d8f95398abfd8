// Computes what missing resources and waiting time cost in credits. The server computes the same prices: keep
// the types and the order of the operations.
#include <cmath>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"

namespace {

constexpr int CannotBeBought = 999999;
constexpr int Hour = 3600, FreeSeconds = 300;
constexpr int CreditsPerHour = 10;  // before the discount; soldiers cost twice as much

// The price per hour falls with the waiting time, down to half. `full`: the price without discount.
float discount(float full) { return 1 - 0.5f * full / (full + 500); }

}  // namespace

int Player::ProduceExchange(int32_t amount, int resource) {
    if ((resource != Resource::Coins && resource != Resource::Dew) || amount == 0) return 0;
    constexpr int price = 45, amountForIt = 100'000;
    return int(float(amount) * price / amountForIt + 1);
}

int Player::TimeExchange(int32_t seconds) {
    if (seconds <= FreeSeconds) return 0;
    const float full = float(seconds - FreeSeconds) / Hour * CreditsPerHour;
    return int(full * discount(full) + 1);
}

int Player::SoldierTimeExchange(int32_t seconds) {
    const float hours = float(seconds) / Hour;
    return int(2 * CreditsPerHour * hours * discount(CreditsPerHour * hours) + 1);
}

int Player::BuildingTimeExchange(const Building& building) {
    const int seconds = int(std::ceil(building.GetWorkTime()));
    if (seconds < 0) return CannotBeBought;
    if (building.isA(HouseType::Tent)) return goblinTable().GoblinTimeExchange(seconds);
    return building.GetBaseID() <= LastHomeBuilding ? TimeExchange(seconds) : guildFinishPrice(seconds);
}

int Player::GetFindBattleMoney() const { return nextRivalPrice(GetBattlePower()); }
