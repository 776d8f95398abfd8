// The window of the wishing well: today's wishes, and the box that collects their rewards.
#pragma once

#include <string>

#include "Classes/Logic/WishingWell/WishingWell.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/WishingWell/WishShow.h"

struct T_WishingWellItem;

// Converts a wish of the table to goods.
Goods goodsOf(const T_WishingWellItem& item);
std::string nameOfWish(const T_WishingWellItem& item);
std::string tipOfWish(const T_WishingWellItem& item);

class WishingWellFrame : public FormBase, public Refreshable {
public:
    WishingWellFrame() : FormBase("WishingWell.xml") {}
    static WishingWellFrame* Instance() { return single<WishingWellFrame>(); }

    void Close(bool animated = false) override;
    void Refresh() override;
    void Update();  // shows how long the theme lasts, and when the rewards can be taken
    void RespWishingWellWishing(const MSG_RESP_WISHING& answer);
    // Opens the window with a wish that was chosen in the catalogue. `mark` is its number.
    void ShowSelectWishingItem(uint8_t theme, uint8_t mark);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    // Cells for wishes, and for the additional ones that the player gets with his first wishes.
    static constexpr int Wishes = 6, Extras = 2;

    void showTheme();
    void showTimes();
    void showBottom();  // shows the wishes to choose from, or the button for the catalogue
    // Shows the additional wishes, which follow the first `normalWishes`: one for each wish that the player
    // has made. Returns false if none is shown.
    bool showExtras(int normalWishes);
    void showWishes(int count, bool hasExtras);
    // How far the wishes move to the middle of the board if there are no additional ones, for which the layout
    // leaves space.
    float distanceToMiddle() const;
    void showWish(const std::string& cell, uint8_t mark);  // `mark`: the number of a wish in its theme
    void wishClick(D_Control* cell);
    void openWish(uint8_t mark);
    void closeWish();
    void wish();  // makes the wish that is open
    void boxClick();
    void showWaiting();  // shows the rewards in the closed box
    void takeRewards();

    WishShow m_animations;
    // The three pop-ups show an opened wish, the rewards in the box when it can be opened, and the rewards in
    // the closed box.
    InnerPop m_wishPop, m_rewardsPop, m_waitingPop;
    uint8_t m_mark = 0;                   // the wish in `m_wishPop`
    LayoutPosition m_wishPlaces[Wishes];  // where the layout places the wishes
    Effects m_extraGlows;
};
