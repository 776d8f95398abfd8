// The window of a new player's first week: a tab for each of its first five days, and the goals and rewards
// of the chosen day.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Common/RewardFlights.h"

class D_ListBox;
struct AchievementTask;
struct SevenDayVecInfo;

class SevenDayFrame : public FormBase, public Refreshable {
public:
    SevenDayFrame() : FormBase("SevenDay.xml") {}
    static SevenDayFrame* Instance() { return single<SevenDayFrame>(); }

    void Refresh() override;
    void RefreshDay();   // called when another day has begun
    void rewardTaken();  // if the chosen day has no reward left, opens the next day that has one
    void Update(float);  // shows the time until the next day; doesn't need the parameter
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    // Days count from 1.
    D_Canvas* tabOf(int day) const;
    int firstChoice() const;  // the day on which the window opens
    static bool hasReward(int day);
    void showDays();
    void showDay(int day);
    enum Growth { AtOnce, Slowly };  // how the tab of the chosen day gets larger
    void choose(int day, Growth growth);
    void showTasks();
    void fillTask(D_Canvas* row, const SevenDayVecInfo& task, const AchievementTask& state);
    void _itemClick(D_Control* tab);    // chooses a day, or shows the rewards of a later one
    void _goReward(D_Control* button);  // takes a reward
    void _goClick(D_Control* button);   // leads to where the goal can be reached

    D_ListBox* m_tasks = nullptr;
    int m_chosen = 1;                     // the chosen day
    Effects m_rewardGlows, m_choiceGlow;  // glows on the tabs
    RewardFlights m_flights;              // flights of rewards to the bag
};
