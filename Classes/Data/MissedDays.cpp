#include "Classes/Data/MissedDays.h"

#include <vector>

#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"

int32_t GetRetroactiveCost(int32_t paidDays) {
    static OwnTable<std::vector<int32_t>> table(
        "qz_data/Daily.xml",
        [](const Row& root, std::vector<int32_t>& prices) { prices = numbers(root.text("CashCost")); });
    const std::vector<int32_t>& prices = *table;
    if (prices.empty()) return 0;
    const bool isListed = paidDays >= 0 && size_t(paidDays) < prices.size();
    return isListed ? prices[size_t(paidDays)] : prices[0];
}
