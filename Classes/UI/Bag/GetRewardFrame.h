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

struct Won {
    std::vector<Goods> rewards;  // at most ten are shown
    std::string box = "ui/res/bag/box.png", opened = "ui/res/bag/box_open.png";
    bool bigBox = false;
    std::function<void()> after = {};  // called when the player leaves, unless more rewards follow
    // A second button, mostly to draw or open more: its text, its price in sparks, and what it does. `again`
    // returns false if it has requested nothing; then the button can be tapped again.
    std::string more = {};
    int price = 0;
    std::function<bool()> again = {};
    bool grows = false;  // the contents of further parcels are added until the box opens
};

class GetRewardFrame : public BaseFrame {
public:
    GetRewardFrame();
    static GetRewardFrame* Instance();

    void Show(Won won);
    // Opens parcels that have just come into the bag, and shows their contents. Parcels with a hero, who
    // needs a free place, and those that can't be opened now are shown closed, with a button to open them.
    void ShowParcels(std::vector<ItemInfo> parcels);
    // Opens parcels that are in the bag, without showing the bag. Returns false if they can't be opened;
    // mostly a message says why.
    bool open(ItemInfo parcel);
    void GoShowItem(const MSG_RESP_GETITEMGIFT& gift);         // a parcel or keepsake was opened
    void GoShowItemLottery(const MSG_RESP_ITEMLOTTERY& draw);  // one or ten draws, with a button for more
    // A draw without a button for more draws.
    void GoShowSepcialItemLottery(const MSG_RESP_SPECIALITEMLOTTERY& draw);
    // Shows the gifts for the stars of a valley, from index `first` to `last` of its list.
    void GoShowEctypeReward(uint16_t valley, int first, int last);
    // Lets the player tap the "again" button again.
    void ResetBuyBtn() { m_buys.release(); }

    void Close(bool animated = false) override;
    void onBackKey() override { leave(); }

protected:
    void _initUI() override;
    void _initData() override;

private:
    using BaseFrame::Show;
    void unpack(const std::vector<Goods>& things);
    void present(Won won);
    void next();
    void openBox();
    void _launch(float);
    D_Canvas* fill(size_t place);
    void landed(D_Canvas* cell, const Goods& reward);
    void allLanded();
    void offerMore();
    void leave();

    std::deque<Won> m_waiting;
    Won m_won;
    std::vector<ItemInfo> m_unpacked;  // parcels whose contents are awaited, and how many are still closed
    enum { Idle, Flying, Landed } m_state = Idle;
    size_t m_launched = 0;
    int m_idle = 0;  // ticks since the last reward flew out
    std::vector<D_Canvas*> m_cells;
    std::vector<LayoutPosition> m_homes;  // positions of the cells in the layout
    LayoutPosition m_heroHome;
    Effects m_shine, m_stage;
    RequestLock m_buys{[this] { enable("AgainBtn", !m_buys.isTaken()); }};
    D_Canvas *m_area = nullptr, *m_box = nullptr;
    D_Canvas* m_hero = nullptr;  // shows a hero who is the only reward
};
