// The page of the daily sign-in: seven days and their rewards.
#pragma once

#include "Classes/UI/Activity/CashRewardFrame.h"

class SignInPage : public RewardPage {
public:
    void attach(CashRewardFrame& screen) override;
    void open() override;
    void refresh() override;
    void update() override;
    int waiting() const override;

private:
    void showDay(int day);
    void showExtra();
    void sign();
    void takeExtra();

    CashRewardFrame* m_screen = nullptr;
    int m_day = 0;     // the chosen day
    int m_today = -1;  // the current day when the page was last refreshed; -1: the page has just been opened
};
