// The goods of the town's shop and the buildings for the guild's domain, by tab, and the skins for the town's
// map.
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
    bool SkinHaved = false;     // whether all players own it
    bool SkinFree = false;      // not used
    struct {
        int32_t spare = 0, item = 0, amount = 0;  // `spare` isn't used
    } SkinPrice;                                  // price to own it for ever
    struct {
        int32_t item = 0, amount = 0, days = 0;
    } SkinTimes;  // price to own it for `days`
    std::string Icon;
};

// An article that isn't a building.
struct T_PayData {
    enum Kind : uint8_t { Money, Crystal, Gems, GiftBag, Builder, Shield };
    Kind kind = Money;
    int32_t NameId2 = 0, TextId = 0;
    int32_t id = 0;    // of the gift bag, or of the store's product
    float value = 0;   // the price in credits, or for gems in real money; 0 for stores and builders
    float amount = 0;  // the part of the store that is filled, hours of protection, or gems or bags
    std::string Icon;
};

struct T_ShopData {
    int32_t Type = 0;  // the tab
    int32_t NameId = 0;
    std::string Img1;  // its picture
    std::vector<uint16_t> buildings;
    std::vector<T_PayData> entries;  // articles that aren't buildings; see also `guildTabs`
};

class ShopConfig {
public:
    static ShopConfig* Instance();

    // Returns null for an unknown tab.
    const T_ShopData* GetShopData(int type);
    const std::map<int, T_ShopData>& shelves();
    const std::map<int, T_SceneSkinData>& sceneSkins();
    // Buildings for the guild's domain, by tab. Each building has an entry with its picture.
    const std::map<int, T_ShopData>& guildTabs();

    // Returns null for an unknown skin. Reads the file if necessary.
    const T_SceneSkinData* GetSceneSkinData(int skin);
    // Called after a change of language: everything is read again.
    void Forget() { m_loaded = false; }

private:
    void load();
    void readSceneSkin(const Row& row);
    void readGuildTab(const Row& tab);

    bool m_loaded = false;
    std::map<int, T_SceneSkinData> m_sceneSkins;
    std::map<int, T_ShopData> m_shelves, m_guildTabs;
};
