#include "Classes/Data/OnlineAwardTable.h"

#include "Classes/Data/OwnTable.h"

const T_OnlineAwardInfo* GetOnlineAwardInfo(int step) {
    static OwnTable<OnlineAwardTable> table(
        "qz_data/OnlineAward.xml", [](const Row& root, OnlineAwardTable& steps) {
            for (Row row : root) steps.push_back({row.i32("Time"), row.u32("TextID"), row.i32("Gold")});
        });
    const OnlineAwardTable& steps = *table;
    return step >= 0 && size_t(step) < steps.size() ? &steps[size_t(step)] : nullptr;
}
