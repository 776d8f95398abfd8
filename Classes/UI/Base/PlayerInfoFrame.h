// A screen that can show the player's resource bar: coins and dew with their stores, sparks, ribbons, and a
// panel with further resources.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountingLabel.h"

class D_Image;
class D_Label;

class PlayerInfoFrame : public BaseFrame {
public:
    // Shows the present value of `type`, an `E_UpdatePlayerType`. If `animated`, the numbers of coins and dew
    // count up or down to it.
    virtual void UpdatePlayerInfoData(int type, bool animated);
    void UpdateResInfo();     // shows the present values in the panel
    void ShowRes(bool show);  // opens or folds the panel
    // Shows the button that opens the shop if a store is less than half full, and hides it otherwise.
    void SetShowGoldVisible();

protected:
    using BaseFrame::BaseFrame;
    void _initUI() override;
    // For screens without the common bar: the paths of their own canvases for coins and dew.
    void bindStores(const std::string& money, const std::string& crystal);
    void _initData() override;

private:
    // Shows how many coins or how much dew the player has, and how much his stores can hold.
    struct Store {
        D_Canvas* canvas = nullptr;  // null if the screen has no bar
        D_Label *label = nullptr, *maxLabel = nullptr;
        D_Image *icon = nullptr, *bar = nullptr;
        CountingLabel number;  // lets the number in `label` count up or down
        int (*amount)() = nullptr;
        int (*capacity)() = nullptr;
    };
    void bindStore(Store& store, const std::string& canvas, int resource);
    void update(Store& store, bool animated);
    void updateCapacity(Store& store);
    void _showResClick(D_Control*);   // opens or folds the panel
    void _showGoldClick(D_Control*);  // opens the shop

    Store m_money, m_crystal;
    // These are null if the layout lacks them.
    D_Canvas* m_shopButton = nullptr;
    D_Canvas* m_panel = nullptr;
    D_Image* m_panelButton = nullptr;  // opens and folds the panel
};
