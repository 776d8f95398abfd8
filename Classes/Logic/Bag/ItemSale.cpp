#include "Classes/Logic/Bag/ItemSale.h"

#include <algorithm>
#include <iterator>

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

namespace {

constexpr uint32_t TextRibbons = 23, TextNoRoomForMore = 34568;

// What items are sold for, by `E_SellType`. `name` is the text that names the resource when it is full;
// keepsakes have no limit.
struct Currency {
    int resource;
    uint32_t name;
};
constexpr Currency currencies[] = {{},
                                   {Resource::Coins, Texts::Coins},
                                   {Resource::Dew, Texts::Dew},
                                   {Resource::Ribbons, TextRibbons},
                                   {Resource::Keepsakes, 0},
                                   {Resource::RedInk, Texts::RedInk},
                                   {Resource::BlueInk, Texts::BlueInk}};
static_assert(std::size(currencies) == SellTypes);

}  // namespace

int resourceOfSale(const T_ItemInfo& item) {
    return item.SellType < std::size(currencies) ? currencies[item.SellType].resource : 0;
}

int mostToSell(uint16_t id) {
    const CItemMgr& bag = *CItemMgr::Instance();
    const ItemInfo* owned = bag.GetItemByID(id);
    if (!owned) owned = bag.GetRunesByID(id);
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!owned || !owned->count || !item || !item->SellValue) return -1;
    const int resource = resourceOfSale(*item);
    if (!resource) return -1;
    const PlayerResource held = GetPlayerRes(resource);
    if (held.cap < 0) return owned->count;  // the player can have any amount
    if (!held.isFull())
        return std::min(ItemUse::itemsToFill(held.room(), item->SellValue), int(owned->count));
    say(engine::formatText(GetTextInfo(TextNoRoomForMore), GetTextInfo(currencies[item->SellType].name)));
    return -1;
}
