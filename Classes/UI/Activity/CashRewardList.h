// The first page: small things outside the game that bring sparks once.
#pragma once

#include "Classes/Data/Goods.h"
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/UI/Activity/CashRewardFrame.h"

class D_ListBox;

class CashRewardList : public RewardPage {
public:
    void attach(CashRewardFrame& screen) override;
    void refresh() override;
    int waiting() const override;

private:
    void addRow(int kind);
    void take(int kind, CashRewards::Status status);
    void leadOut(int kind);

    CashRewardFrame* m_screen = nullptr;
    D_ListBox* m_list = nullptr;
};
