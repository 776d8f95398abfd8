// Presents what was won: a box opens, and what was in it flies out, one thing after the other. Further
// rewards wait for their turn.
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
    std::vector<Goods> rewards;  // ten are shown
    std::string box = "ui/res/bag/box.png", opened = "ui/res/bag/box_open.png";
    bool bigBox = false;
    std::function<void()> after = {};  // once the player has seen all of it
    // One more of the same: what the button says, its price in sparks, and what it does. False: nothing came
    // of it, and the button stays alive.
    std::string more = {};
    int price = 0;
    std::function<bool()> again = {};
    bool grows = false;  // with what was in the next parcel, until the box is open
};

class GetRewardFrame : public BaseFrame {
public:
    GetRewardFrame();
    static GetRewardFrame* Instance() { return single<GetRewardFrame>(); }

    void Show(Won won);
    // Parcels that have just come into the bag. All that is in them comes out together; those in which a hero sits,
    // who wants a bed, are opened when the player says so.
    void ShowParcels(std::vector<ItemInfo> parcels);
    // One that lies in the bag, without the bag. False: it can't be opened, and he has read why.
    bool open(ItemInfo parcel);
    void GoShowItem(const MSG_RESP_GETITEMGIFT& gift);
    void GoShowItemLottery(const MSG_RESP_ITEMLOTTERY& draw);
    void GoShowSepcialItemLottery(const MSG_RESP_SPECIALITEMLOTTERY& draw);
    // For the stars of a valley: the gifts from one place in its list to another.
    void GoShowEctypeReward(uint16_t valley, int first, int last);
    // What was asked for once more has been answered, or refused.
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
    std::vector<ItemInfo> m_unpacked;  // parcels whose contents are on their way, and how many more come after them
    enum { Idle, Flying, Landed } m_state = Idle;
    size_t m_launched = 0;
    int m_idle = 0;  // ticks since the last one flew
    std::vector<D_Canvas*> m_cells;
    std::vector<LayoutPosition> m_homes;
    LayoutPosition m_heroHome;
    Effects m_shine, m_stage;
    RequestLock m_buys{[this] { enable("AgainBtn", !m_buys.isTaken()); }};
    D_Canvas *m_area = nullptr, *m_box = nullptr;
    D_Canvas* m_hero = nullptr;  // where one stands who has come alone
};
