// Presents rewards: a box opens, and they fly out one after the other. Rewards that arrive meanwhile are
// shown next.
//     GetRewardFrame::Instance()->Show({.rewards = {{RewardItem, item, 3}}, .after = [] { … }});
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlaceBehind.h"

struct MSG_RESP_GETITEMGIFT;
struct MSG_RESP_ITEMLOTTERY;
struct MSG_RESP_SPECIALITEMLOTTERY;

// A second button, mostly to draw or open more. There is none without a `request`.
struct RewardButton {
    std::string text;
    int price = 0;  // in sparks
    // Returns false if it has sent nothing; then the button can be tapped again.
    std::function<bool()> request;
};

// Rewards that are presented together.
struct Won {
    std::vector<Goods> rewards;  // at most ten are shown
    std::string box = "ui/res/bag/box.png", openBox = "ui/res/bag/box_open.png";
    bool bigBox = false;
    std::function<void()> after = {};  // called when the player leaves, unless more rewards follow
    RewardButton again = {};
    bool grows = false;  // the contents of further parcels are added until the box opens
};

class GetRewardFrame : public BaseFrame {
public:
    GetRewardFrame();
    static GetRewardFrame* Instance();

    // --- What was won (GetRewardFrameSources.cpp)
    void Show(Won won);
    // Opens parcels that have just come into the bag, and shows their contents. Parcels with a hero, who
    // needs a free place, and those that can't be opened now are shown closed, with a button to open them.
    void ShowParcels(const std::vector<ItemInfo>& parcels);
    // Opens parcels that are in the bag, without showing the bag. Returns false if they can't be opened;
    // mostly a message says why.
    bool open(ItemInfo parcel);
    void GoShowItem(const MSG_RESP_GETITEMGIFT& gift);         // a parcel or keepsake was opened
    void GoShowItemLottery(const MSG_RESP_ITEMLOTTERY& draw);  // one or ten draws, with a button for more
    // A draw without a button for more draws.
    void GoShowSepcialItemLottery(const MSG_RESP_SPECIALITEMLOTTERY& draw);
    // Shows the gifts for the stars of a valley, from index `first` to `last` of its list.
    void GoShowEctypeReward(uint16_t valley, int first, int last);

    // --- The window (GetRewardFrame.cpp)
    // Lets the player tap the "again" button again.
    void ResetBuyBtn() { m_buys.release(); }

    void Close(bool animated = false) override;
    void onBackKey() override { leave(); }

protected:
    void _initUI() override;
    void _initData() override;

private:
    using BaseFrame::Show;
    void addContents(const std::vector<Goods>& things);
    void present(Won won);
    void next();
    void openBox();
    void _launch(float);
    D_Canvas* fill(size_t index);
    void landed(D_Canvas* cell, const Goods& reward);
    void allLanded();
    void showButtons();
    void leave();

    std::deque<Won> m_waiting;         // rewards that are shown next
    Won m_won;                         // the rewards that are shown now
    std::vector<ItemInfo> m_askedFor;  // parcels whose contents are awaited, and how many are still closed
    enum { Idle, Flying, Landed } m_state = Idle;  // of the rewards in `m_won`
    size_t m_launched = 0;                         // how many of them have flown out
    int m_ticksAfterLast = 0;                      // ticks since the last reward flew out
    std::vector<D_Canvas*> m_cells;
    std::vector<LayoutPosition> m_homes;  // positions of the cells in the layout
    LayoutPosition m_heroHome;
    Effects m_shine;                                                        // of the box and the rewards
    Effects m_stage;                                                        // on which a hero is shown
    RequestLock m_buys{[this] { enable("AgainBtn", !m_buys.isTaken()); }};  // while a paid request is open
    D_Canvas *m_area = nullptr, *m_box = nullptr;
    D_Canvas* m_hero = nullptr;  // shows a hero who is the only reward
};
