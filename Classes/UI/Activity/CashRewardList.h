// The first page of `CashRewardFrame`: the tasks of the day, small tasks such as rating the game, whose
// rewards can be taken once, and hidden goals, which aren't listed among the achievements.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/UI/Activity/CashRewardFrame.h"

class D_Canvas;
class D_ListBox;

class CashRewardList : public RewardPage {
public:
    void attach(CashRewardFrame& screen) override;
    void open() override { m_opens = true; }
    void refresh() override;
    void update() override;
    int waiting() const override;

private:
    struct Row {
        std::string picture, comment, progress;
        Goods reward;
        uint32_t button = 0;  // the button's text; 0: there is no button
        bool enabled = true;  // the button can be tapped
        bool done = false;    // a tick is shown in place of the button
        std::function<void()> tapped;
        // How often the reward has been taken. If the number grows after a tap, the reward flies away.
        std::function<int()> paid = {};
    };
    D_Canvas* add(const Row& row);  // returns the row's canvas
    void addTasksOfTheDay();
    void addHiddenGoals();
    void takeGoal(uint8_t goal);    // requests the reward of a hidden goal if there is room for it
    void showRebate(uint8_t goal);  // lists the rewards of a goal that pays more for a while
    void addOutsideTask(int id);    // a `CashRewards::Task`, if it is to be shown

    CashRewardFrame* m_screen = nullptr;
    D_ListBox* m_list = nullptr;
    bool m_opens = false;    // the page has just opened: the list scrolls to `m_firstToTake`
    int m_firstToTake = -1;  // the first row whose reward can be taken; -1: none
    // The rows and ids of goals that pay more for a while.
    std::vector<std::pair<D_Canvas*, uint8_t>> m_limited;
};
