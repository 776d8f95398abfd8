#include "Classes/Data/MissedDays.h"

#include <vector>

#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"

int32_t GetRetroactiveCost(int32_t index) {
    static OwnTable<std::vector<int32_t>> table(
        "qz_data/Daily.xml",
        [](const Row& root, std::vector<int32_t>& prices) { prices = numbers(root.text("CashCost")); });
    const std::vector<int32_t>& prices = *table;
    if (prices.empty()) return 0;
    return index >= 0 && size_t(index) < prices.size() ? prices[size_t(index)] : prices[0];
}
