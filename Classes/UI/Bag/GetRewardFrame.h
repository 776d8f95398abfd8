// Presents what was won: a box opens, and what was in it flies out, one thing after the other. Further
// rewards wait for their turn.
#pragma once

#include <deque>

#include "Classes/UI/Bag/Reward.h"
#include "Classes/UI/Base/BaseFrame.h"

class Message;

class GetRewardFrame : public BaseFrame {
public:
    GetRewardFrame();
    static GetRewardFrame* Instance() { return single<GetRewardFrame>(); }
    void GoShowItem(const Message& gift);
    void GoShowItemLottery(const Message& draw);
    void GoShowSepcialItemLottery(const Message& draw);
    // For the stars of a valley: the gifts from one place in its list to another.
    void GoShowEctypeReward(uint16_t valley, int first, int last);
    // Whatever a feature gives; nothing is offered afterwards.
    void GoShowRewards(std::vector<Reward> rewards) { add({Nobody, 0, 0, std::move(rewards)}); }

    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    enum Source { Nobody, OneDraw, TenDraws, SpecialDraw, Gift, Valley };
    struct Won {
        Source source = Nobody;
        uint16_t gift = 0, left = 0;
        std::vector<Reward> rewards;
    };
    void add(Won won);
    void next();
    void openBox();
    void _launch(float);
    void landed();
    void offerMore();
    void _cellClick(D_Control* cell);
    void _exitClick(D_Control*);
    void _againClick(D_Control*);
    static void followUp(Source source);

    std::deque<Won> m_waiting;
    Won m_won;
    enum { Idle, Flying, Landed } m_state = Idle;
    size_t m_launched = 0;
    std::vector<D_Canvas*> m_cells;
    std::vector<engine::Point> m_homes;  // of their middles
    D_Canvas *m_area = nullptr, *m_box = nullptr, *m_exit = nullptr, *m_again = nullptr;
};
