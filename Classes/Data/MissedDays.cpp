#include "Classes/Data/MissedDays.h"

#include <vector>

#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"

using Prices = std::vector<int32_t>;

static OwnTable<Prices> table("qz_data/Daily.xml", [](const Row& root, Prices& prices) {
    prices = numbers(root.text("CashCost"));
});

int32_t GetRetroactiveCost(int32_t paidDays) {
    const Prices& prices = *table;
    if (prices.empty()) return 0;
    const bool isListed = paidDays >= 0 && size_t(paidDays) < prices.size();
    return isListed ? prices[size_t(paidDays)] : prices[0];
}
