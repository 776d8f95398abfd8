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
        T_WishingWellTheme theme{group.u8("Id"), group.u8("ItemNum"), group.i32("Text1"), {}};
        for (Row row : group) {
            const uint16_t version = row.u16("Version");
            if (version != TrialVersion) well.version = std::max(well.version, version);
            // The catalogue leaves out wishes that are being tried out.
            if (version == TrialVersion && theme.Id == WishingWellTable::ChosenTheme) continue;
            const auto limit = exactly<2>(row.text("Limit"));
            theme.items.push_back({row.u8("Type"),
                                   row.u8("Mark"),
                                   row.u8("BaseNum"),
                                   row.u16("PropId"),
                                   row.u16("SoulId"),
                                   {uint16_t(limit[0]), uint16_t(limit[1])}});
        }
        well.themes.add(theme.Id, std::move(theme));
    }
}

}  // namespace

const WishingWellTable& wishingWellTable() {
    static OwnTable<WishingWellTable> table("qz_data/WishingWell.xml", readThemes);
    return *table;
}

const T_WishingWellItem* WishingWellTable::GetWishingWellItem(uint8_t type, uint8_t mark) const {
    if (const T_WishingWellTheme* theme = GetWishingWellTheme(type))
        for (const T_WishingWellItem& item : theme->items)
            if (item.Mark == mark) return &item;
    return nullptr;
}

uint8_t WishingWellTable::GetWishingPropNum(int32_t draw) const {
    return draw == 0 ? uint8_t(0) : draw == 1 ? secondPrice : thirdPrice;
}
