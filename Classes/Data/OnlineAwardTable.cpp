#include "Classes/Data/OnlineAwardTable.h"

#include <vector>

#include "Classes/Data/OwnTable.h"

using Awards = std::vector<T_OnlineAwardInfo>;

static OwnTable<Awards> table("qz_data/OnlineAward.xml", [](const Row& root, Awards& awards) {
    for (Row row : root)
        awards.push_back({.Time = row.i32("Time"), .TextID = row.u32("TextID"), .Gold = row.i32("Gold")});
});

const T_OnlineAwardInfo* GetOnlineAwardInfo(int step) {
    const Awards& awards = *table;
    return step >= 0 && size_t(step) < awards.size() ? &awards[size_t(step)] : nullptr;
}
