// The window of achievements: categories, and the tasks and rewards of the chosen one.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_Canvas;
class D_ListBox;
struct AchievementTask;
struct ExtendTaskInfo;

class AchievementFrame : public FormBase, public Refreshable {
public:
    AchievementFrame() : FormBase("Achievement.xml") {}
    static AchievementFrame* Instance() { return single<AchievementFrame>(); }

    void Refresh() override;
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    enum Scrolling { ToTop, InPlace };

    void fillMenu();    // lists the categories
    void showCounts();  // shows the counts in the title, and marks categories with a reward to take
    void choose(int category, Scrolling scrolling);
    void fillTask(D_Canvas* row, const ExtendTaskInfo& task, const AchievementTask& state);
    void _menuClick(D_Control* entry);
    void _rewardClick(D_Control* button);

    D_ListBox *m_menu = nullptr, *m_tasks = nullptr;
    int m_category = 1;  // a `TaskTitle::BaseKind`
    Effects m_taken;     // plays on the reward that was taken last
};
