// What the player missed: half of it for nothing, or all of it for sparks.
#pragma once

#include "Classes/UI/Activity/CashRewardFrame.h"

class D_ListBox;
struct ResourcesBackReward;

class RecoveryPage : public RewardPage {
public:
    void attach(CashRewardFrame& screen) override;
    void open() override;
    void refresh() override;
    int waiting() const override;
    void fly(int activity);  // what he gets for it, as long as it still lies there

private:
    void showOffer(D_Canvas* row, const ResourcesBackReward& offer);
    void take(int activity, bool half);

    CashRewardFrame* m_screen = nullptr;
    D_ListBox* m_list = nullptr;
    bool m_warned = false;  // that something would be lost; once is enough
};
