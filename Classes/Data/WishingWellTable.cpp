#include "Classes/Data/WishingWellTable.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"

namespace {

constexpr uint16_t TrialVersion = 10000;  // marks wishes that are being tried out

void readThemes(const Row& root, WishingWellTable& well) {
    root.read({{"TotalTime", &well.wishesPerTheme},
               {"SecondTime", &well.secondPrice},
               {"ThirdTime", &well.thirdPrice}});
    for (Row group : root) {
        T_WishingWellTheme theme{
            .Id = group.u8("Id"), .ItemNum = group.u8("ItemNum"), .Text1 = group.i32("Text1"), .items = {}};
        for (Row row : group) {
            const uint16_t version = row.u16("Version");
            if (version != TrialVersion) well.version = std::max(well.version, version);
            // The catalogue leaves out wishes that are being tried out.
            if (version == TrialVersion && theme.Id == WishingWellTable::ChosenTheme) continue;
            const auto limit = exactly<2>(row.text("Limit"));
            theme.items.push_back({.Type = row.u8("Type"),
                                   .Mark = row.u8("Mark"),
                                   .BaseNum = row.u8("BaseNum"),
                                   .PropId = row.u16("PropId"),
                                   .SoulId = row.u16("SoulId"),
                                   .Limit = {uint16_t(limit[0]), uint16_t(limit[1])}});
        }
        well.themes.add(theme.Id, std::move(theme));
    }
}

OwnTable<WishingWellTable> table("qz_data/WishingWell.xml", readThemes);

}  // namespace

const WishingWellTable& wishingWellTable() { return *table; }

const T_WishingWellItem* WishingWellTable::GetWishingWellItem(uint8_t theme, uint8_t mark) const {
    if (const T_WishingWellTheme* row = GetWishingWellTheme(theme))
        for (const T_WishingWellItem& item : row->items)
            if (item.Mark == mark) return &item;
    return nullptr;
}

uint8_t WishingWellTable::GetWishingPropNum(int32_t wishes) const {
    if (wishes == 0) return 0;
    return wishes == 1 ? secondPrice : thirdPrice;
}
