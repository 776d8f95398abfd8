// The page of rewards that the player has missed while he was away: he gets half of each for free, or all for
// sparks.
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
    // Lets the rewards of an offer fly to their counters. Called before the offer is removed.
    void fly(int activity);

private:
    void showOffer(D_Canvas* row, const ResourcesBackReward& offer);
    void take(int activity, bool half);

    CashRewardFrame* m_screen = nullptr;
    D_ListBox* m_list = nullptr;
    bool m_warned = false;  // whether he was warned that coins or dew won't fit
};
