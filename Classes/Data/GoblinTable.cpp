#include "Classes/Data/GoblinTable.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"

static void readGoblins(const Row& root, GoblinTable& table) {
    table.numbers = groups<2>(root.text("GoblinEvent"), Count::Exactly,
                              [](const auto& n) { return std::pair(int8_t(n[0]), int8_t(n[1])); });
    const auto price = exactly<2>(root.text("SpeedUpCash"));
    table.priceDivisor = price[0] ? uint32_t(price[0]) : 1;
    table.basePrice = uint32_t(price[1]);
    for (Row row : root) {
        T_GoblinEvent g;
        row.read({{"Type", &g.Type},
                  {"ListId", &g.ListId},
                  {"BuildingId", &g.BuildingId},
                  {"BaseYield", &g.BaseYield},
                  {"DoubleCash", &g.DoubleCash},
                  {"ProductionTime", &g.ProductionTime}});
        g.Item = groups<2>(row.text("Item"), Count::Exactly, [](const auto& n) {
            return ItemInfo{uint16_t(n[0]), uint16_t(n[1])};
        });
        table.events.add(g.ListId, std::move(g));
    }
}

const GoblinTable& goblinTable() {
    static OwnTable<GoblinTable> table("qz_data/GoblinEvent.xml", readGoblins);
    return *table;
}

int GoblinTable::GetGoblinEventNum(int32_t builders) const {
    int most = 0;
    for (auto [needed, events] : numbers)
        if (int8_t(builders) >= needed) most = std::max(most, int(events));
    return most;
}

int32_t GoblinTable::GoblinTimeExchange(int32_t seconds) const {
    // Calculated with `float`, as on the server.
    return int32_t(float(seconds) / float(priceDivisor) + 0.9999f + float(basePrice));
}
