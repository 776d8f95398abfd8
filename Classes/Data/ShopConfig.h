// What the shop in the town sells, shelf by shelf. The looks of the home hill are needed wherever the hill is
// shown.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class Row;

// The shelves, by the numbers that lead to them: Screens::show("ShopFrame", {.tab = ShopSparks}).
enum E_SHOPTYPE {
    ShopOverview = 0,
    ShopHouses = 1,
    ShopDefence = 2,
    ShopNiceThings = 3,
    ShopSparks = 4,
    ShopShields = 5,
    ShopOrnaments = 6,  // an overview of its own
    ShopSkins = 7,
    ShopStores = 8,
    ShopBaskets = 9,  // and megaphones
    ShopFirstOrnaments = 10,
    ShopLastOrnaments = 15,
};

// A look of the home hill. Its id is also that of its map.
struct T_SceneSkinData {
    uint8_t SkinId = 0;
    int32_t SkinNameText = 0, TipText = 0;
    uint16_t SkinMusicPos = 1;
    bool SkinHaved = false;  // from the start
    bool SkinFree = false;
    struct {
        int32_t spare = 0, item = 0, amount = 0;
    } SkinPrice;  // for ever
    struct {
        int32_t item = 0, amount = 0, days = 0;
    } SkinTimes;  // for a while
    std::string Icon;
};

// Something on a shelf that isn't a building.
struct T_PayData {
    enum Kind : uint8_t { Money, Crystal, Gems, GiftBag, Builder, Shield };
    Kind kind = Money;
    int32_t NameId2 = 0, TextId = 0;
    int32_t id = 0;    // of the gift bag, or of the store's product
    float value = 0;   // in credits; gems: in real money
    float amount = 0;  // the part of the store that it fills, gems, or hours
    std::string Icon;
};

struct T_ShopData {
    int32_t Type = 0;
    int32_t NameId = 0;
    std::string Img1;
    std::vector<uint16_t> buildings;
    std::vector<T_PayData> entries;
};

class ShopConfig {
public:
    static ShopConfig* Instance();

    // Null for a shelf that isn't there.
    const T_ShopData* GetShopData(int type);
    const std::map<int, T_ShopData>& shelves();
    const std::map<int, T_SceneSkinData>& sceneSkins();
    // What can be built on the guild's hill, by tab; each building has an entry with its picture.
    const std::map<int, T_ShopData>& guildTabs();

    // Null for a look that nobody sells. Reads the file when it is first asked.
    const T_SceneSkinData* GetSceneSkinData(int skin);
    // Another language, or new files.
    void Forget() { m_loaded = false; }

private:
    void load();
    void readSceneSkin(const Row& row);
    void readGuildTab(const Row& tab);

    bool m_loaded = false;
    std::map<int, T_SceneSkinData> m_sceneSkins;
    std::map<int, T_ShopData> m_shelves, m_guildTabs;
};
