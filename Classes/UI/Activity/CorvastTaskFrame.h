// Tasks for players who have Corvast, another application, on the same phone. Each task is an achievement of
// the game. The screen shows one at a time.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class CorvastTaskFrame : public FormBase, public Refreshable {
public:
    CorvastTaskFrame() : FormBase("CorvastTask.xml") {}
    static CorvastTaskFrame* Instance() { return single<CorvastTaskFrame>(); }

    void Refresh() override;
    // Called when Corvast reports that the current task is done: takes the reward.
    static void TaskCompleted();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
};
