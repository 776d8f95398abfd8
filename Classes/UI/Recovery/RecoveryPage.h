// The page of rewards that the player has missed while he was away: he gets half of each for free, or all for
// sparks.
#pragma once

#include "Classes/Net/NetCenter/RecoveryMessages.h"
#include "Classes/UI/Activity/CashRewardFrame.h"

class D_ListBox;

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
    // Requests the rewards. Asks the player first if he has to pay and, the first time, if coins or dew won't
    // fit.
    void take(int activity, MissedShare share);

    CashRewardFrame* m_screen = nullptr;
    D_ListBox* m_list = nullptr;
    bool m_warned = false;  // whether he was warned that coins or dew won't fit
};
