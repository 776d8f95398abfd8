#include "Classes/Data/ItemFiles.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/Items.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/OwnTable.h"

namespace {

// Returns the attribute with the id of a gift's content.
const char* idAttribute(int32_t giftType) {
    switch (E_GiftType(giftType)) {
        case GiftHero: return "HeroId";
        case GiftPetEgg: return "EggId";
        case GiftHeroSoul: return "SoulId";
        case GiftPet: return "PetId";
        case GiftItem:
        // Resources have no id.
        case GiftCoins:
        case GiftDew:
        case GiftRibbons:
        case GiftKeepsakes:
        case GiftThanks:
        case GiftRedInk:
        case GiftBlueInk:
        case GiftReceipts:
        case GiftCredits: break;
    }
    return "ItemId";
}

void readGifts(const Row& root, std::map<uint16_t, T_Gift>& gifts) {
    for (Row row : root.child()) {
        const uint16_t id = row.u16("GiftId");
        if (!id) continue;
        T_Gift gift;
        row.read({{"Whether", &gift.Whether},
                  {"Unchanged", &gift.Unchanged},
                  {"Change", &gift.Change},
                  {"Herospace", &gift.Herospace},
                  {"Eggspace", &gift.Eggspace},
                  {"Tiptype", &gift.Tiptype}});
        gift.Openbag = row.i32("Openbag") == 1;
        for (Row content : row) {
            const int32_t type = content.i32("GiftType");
            gift.contents.push_back(
                {.GiftType = type, .id = content.u16(idAttribute(type)), .Num = content.i16("Num")});
        }
        gifts[id] = std::move(gift);
    }
}

void readShops(const Row& root, ItemShopFile& shops) {
    const Row score = root.child("ScoreShop");
    shops.scoreShopLimited = score.i32("Limit") != 0;
    for (Row row : score)
        shops.scoreShop[row.u16("Id")] = {.count = std::max(row.u8("Number"), uint8_t(1)),
                                          .price = row.i32("Value")};
    for (Row row : root.child("CashShop"))
        shops.cashShop[row.u16("Id")] = {.price = row.i32("Value"),
                                         .NameId = row.i32("NameId"),
                                         .TextId = row.i32("TextId"),
                                         .DayMax = row.i32("DayMax"),
                                         .Icon = row.text("Icon")};
    for (Row group : root.child("Consortia"))
        for (Row row : group) {
            // Unless the attribute has exactly two numbers, the item's id is 0.
            const auto [item, count] = exactly<2>(row.text("Item"));
            shops.guildShop[row.i32("Id")] = {.id = row.i32("Id"),
                                              .pledges = row.i32("UnitPrice"),
                                              .points = row.i32("UnitPrice1"),
                                              .limit = row.i32("limited"),
                                              .building = group.i32("Building"),
                                              .item = {uint16_t(item), uint16_t(count)}};
        }
}

using HeroProps = std::map<uint16_t, uint16_t>;

OwnTable<std::map<uint16_t, T_Gift>> giftTable("qz_data/QZgift.xml", readGifts);
OwnTable<ItemShopFile> shopTable("qz_data/ItemShop.xml", readShops);
OwnTable<HeroProps> propsTable("qz_data/HeroMatchProps.xml", [](const Row& root, HeroProps& props) {
    for (Row row : root.child()) props[row.u16("Id")] = row.u16("PropsId");
});

}  // namespace

const T_Gift* GetGiftInfo(uint16_t id) {
    const auto& gifts = *giftTable;
    auto gift = gifts.find(id);
    return gift == gifts.end() ? nullptr : &gift->second;
}

const T_Gift* giftIn(const T_ItemInfo& item) { return item.GiftId ? GetGiftInfo(item.GiftId) : nullptr; }

const ItemShopFile& itemShopFile() { return *shopTable; }

const T_Cash_Good_Info* GetCashGoodInfo(uint16_t item) {
    auto good = itemShopFile().cashShop.find(item);
    return good == itemShopFile().cashShop.end() ? nullptr : &good->second;
}

const T_Consortia_Good_Info* GetConsortiaGoodInfo(int32_t id) {
    auto good = itemShopFile().guildShop.find(id);
    return good == itemShopFile().guildShop.end() ? nullptr : &good->second;
}

const std::map<uint16_t, uint16_t>& heroProps() { return *propsTable; }
