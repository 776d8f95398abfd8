// What qz_data/Shop_config.xml lists: the goods of the town's shop and the buildings for the guild's domain,
// by tab, and the skins for the town's map.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class Row;

// The tabs of the shop. To open one: Screens::show("ShopFrame", {.tab = ShopSparks}).
enum E_SHOPTYPE {
    ShopOverview = 0,
    ShopHouses = 1,
    ShopDefence = 2,
    ShopNiceThings = 3,
    ShopSparks = 4,
    ShopShields = 5,
    ShopOrnaments = 6,  // an overview of the ornament tabs
    ShopSkins = 7,
    ShopStores = 8,
    ShopBaskets = 9,  // baskets and megaphones
    ShopFirstOrnaments = 10,
    ShopLastOrnaments = 15,
};

// The tabs with buildings for the guild's domain.
constexpr int GuildHouses = 101, GuildNiceThings = 102;

// A skin for the town's map. Its id is also the id of the map.
struct T_SceneSkinData {
    uint8_t SkinId = 0;
    int32_t SkinNameText = 0, TipText = 0;
    uint16_t SkinMusicPos = 1;  // number in the sound table
    bool SkinHaved = false;     // whether all players own the skin from the start
    bool SkinFree = false;      // not used
    // What the player pays to own the skin for ever, and to own it for `days` days. `item`: the id of the
    // item.
    struct {
        int32_t spare = 0, item = 0, amount = 0;  // `spare` isn't used
    } SkinPrice;
    struct {
        int32_t item = 0, amount = 0, days = 0;
    } SkinTimes;
    std::string Icon;
};

// An article that isn't a building.
struct T_PayData {
    enum Kind : uint8_t { Money, Crystal, Gems, GiftBag, Builder, Shield };
    Kind kind = Money;
    int32_t NameId2 = 0, TextId = 0;
    int32_t id = 0;  // of the gift bag, or for `Gems` of the product that the platform's store sells
    // In credits, or for `Gems` in real money. 0 if the price depends on the player (ShopGoods.cpp).
    float price = 0;
    // `Money`, `Crystal`: the part of the player's storage that is filled; 1 fills it up. `Shield`: hours of
    // protection. `Gems`, `GiftBag`: how many.
    float amount = 0;
    std::string Icon;
};

// A tab of the shop, or of the shop for the guild's domain.
struct T_ShopData {
    int32_t Type = 0;  // an `E_SHOPTYPE`, or `GuildHouses` or `GuildNiceThings`
    int32_t NameId = 0;
    std::string Img1;                 // its picture
    std::vector<uint16_t> buildings;  // ids of the buildings that it sells
    // Articles that aren't buildings. The guild's tabs have an entry for each building instead, which
    // contains only its picture.
    std::vector<T_PayData> entries;
};

// Reads the file when its data is first needed.
class ShopConfig {
public:
    static ShopConfig* Instance();

    // The tabs of the town's shop, by `E_SHOPTYPE`. `GetShopData` returns null for a tab that the file lacks.
    const std::map<int, T_ShopData>& shelves();
    const T_ShopData* GetShopData(int tab);
    // The tabs with buildings for the guild's domain: `GuildHouses` and `GuildNiceThings`.
    const std::map<int, T_ShopData>& guildTabs();

    // The skins by id. `GetSceneSkinData` returns null for an unknown one.
    const std::map<int, T_SceneSkinData>& sceneSkins();
    const T_SceneSkinData* GetSceneSkinData(int skin);

    // Called after a change of language or an update: lets the file be read again, which deletes all rows.
    void Forget() { m_loaded = false; }

private:
    void load();
    void readSceneSkin(const Row& row);
    void readGuildTab(const Row& tab);

    bool m_loaded = false;
    std::map<int, T_SceneSkinData> m_sceneSkins;
    std::map<int, T_ShopData> m_shelves, m_guildTabs;
};
