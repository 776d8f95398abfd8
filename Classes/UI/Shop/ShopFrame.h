// The main shop as its neighbours open it. Not built yet.
#pragma once

#include <cstdint>

class BaseFrame;

// A look of the home hill.
struct SceneSkinData {
    int map;
    uint16_t music;
};

class ShopFrame {
public:
    static ShopFrame* Instance();

    void Show(int tab = 0, BaseFrame* caller = nullptr);  // E_SHOPTYPE
    void Close() {}
    bool IsShow() const { return false; }

    // Null for a skin that isn't on sale.
    const SceneSkinData* GetSceneSkinData(int) const { return nullptr; }
    // The shop's own configuration, once the tables are there.
    void LoadConfig();
    void RefreshCashShop();
    void RefreshAll();
    void RespBuyShopItemEx(uint16_t good);  // a cash good was bought
    // How many of each building the player may still place.
    void RefreshBuildNum(bool all);
};
