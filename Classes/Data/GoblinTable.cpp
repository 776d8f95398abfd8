#include "Classes/Data/GoblinTable.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"

static void readGoblins(const Row& root, GoblinTable& table) {
    table.limits = groups<2>(root.text("GoblinEvent"), Count::Exactly, [](const auto& n) {
        return GoblinTable::Limit{.builders = int8_t(n[0]), .tents = int8_t(n[1])};
    });
    const auto [secondsPerCredit, basePrice] = exactly<2>(root.text("SpeedUpCash"));
    table.secondsPerCredit = secondsPerCredit ? uint32_t(secondsPerCredit) : 1;
    table.basePrice = uint32_t(basePrice);
    for (Row row : root) {
        T_GoblinEvent g;
        row.read({{"Type", &g.Type},
                  {"ListId", &g.ListId},
                  {"BuildingId", &g.BuildingId},
                  {"BaseYield", &g.BaseYield},
                  {"DoubleCash", &g.DoubleCash},
                  {"ProductionTime", &g.ProductionTime}});
        g.Item = groups<2>(row.text("Item"), Count::Exactly, [](const auto& n) {
            return ItemInfo{.id = uint16_t(n[0]), .count = uint16_t(n[1])};
        });
        table.events.add(g.ListId, std::move(g));
    }
}

static OwnTable<GoblinTable> table("qz_data/GoblinEvent.xml", readGoblins);
const GoblinTable& goblinTable() { return *table; }

int GoblinTable::GetGoblinEventNum(int32_t builders) const {
    int most = 0;
    for (const Limit& limit : limits)
        if (int8_t(builders) >= limit.builders) most = std::max(most, int(limit.tents));
    return most;
}

int32_t GoblinTable::GoblinTimeExchange(int32_t seconds) const {
    // Calculated with `float`, as on the server.
    constexpr float roundUp = 0.9999f;
    return int32_t(float(seconds) / float(secondsPerCredit) + roundUp + float(basePrice));
}
