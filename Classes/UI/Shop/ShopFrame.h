// The main shop as its neighbours open it. Not built yet.
#pragma once

class BaseFrame;

class ShopFrame {
public:
    static ShopFrame* Instance();

    void Show(int tab = 0, BaseFrame* caller = nullptr);  // E_SHOPTYPE
    void Close() {}
    bool IsShow() const { return false; }
};
