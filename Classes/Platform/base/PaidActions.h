// What the player can pay for, by number. A feature adds what happens once the price is settled, from its own
// front door:
//     PaidActions::on(PayRemove, 2, [](const PaidArgs& a) { GetMainPlayer()->DelBuilding(a[0], a.credits);
//     });
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

enum E_PayAlertType {
    PayBuild = 1,  // building, its time, column, row
    PayUpgrade = 2,
    PayRemove = 3,
    PayEvolve = 4,
    PayTrain = 7,  // barracks, soldier, how many
    PayBuilder = 9,
    PayFinishWork = 10,
    PayFinishTraining = 11,
    PayHeroPlace = 14,
    PayFillStore = 15,
    PayProtection = 16,
    PayDungeon = 17,
    PayUpgradeWalls = 18,
    PayDraw = 36,  // 1, or 2 for ten
    PayRefreshShop = 37,
    PayBagCells = 38,
    PaySandTableStamina = 40,
    PayHeroPromotion = 45,  // hero
    PayPedlarTwice = 67,
    PayTreasure = 69,
};

struct PaidArgs {
    std::vector<int64_t> values;
    bool credits = false;  // they covered a part of the price
    int64_t operator[](size_t i) const { return i < values.size() ? values[i] : 0; }
};

namespace PaidActions {

using Action = std::function<void(const PaidArgs&)>;
// A call with fewer values does nothing.
void on(int action, size_t leastValues, Action run);
void run(int action, const PaidArgs& args);

// What is asked instead of the general question, given the price. Empty: that one.
using Question = std::function<std::string(const PaidArgs& args, int price)>;
void ask(int action, Question question);
std::string question(int action, const PaidArgs& args, int price);

}  // namespace PaidActions
