// The page of the daily sign-in in `CashRewardFrame`: seven days and their rewards.
#pragma once

#include <string>
#include <vector>

#include "Classes/Data/Goods.h"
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
    void showChosen();
    void showExtra();  // shows the extra reward for enough signed days
    void showItems(const std::string& path, const std::vector<Goods>& rewards);
    void sign();       // signs the chosen day; if that day was missed, asks whether to pay for it
    void takeExtra();  // requests the extra reward for enough signed days

    CashRewardFrame* m_screen = nullptr;
    int m_day = 0;     // the chosen day, from 0
    int m_today = -1;  // the current day when the page was last refreshed; -1: the page has just been opened
};
