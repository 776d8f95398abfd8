// The main shop as its neighbours open it. Not built yet.
#pragma once

#include <cstdint>

class BaseFrame;

class ShopFrame {
public:
    static ShopFrame* Instance();

    void Show(int tab = 0, BaseFrame* caller = nullptr);  // E_SHOPTYPE
    void Close() {}
    bool IsShow() const { return false; }

    // The shop's own configuration, once the tables are there.
    void LoadConfig();
    void RefreshCashShop();
    void RefreshAll();
    void RespBuyShopItemEx(uint16_t good);  // a cash good was bought
    // How many of each building the player may still place.
    void RefreshBuildNum(bool all);
};
