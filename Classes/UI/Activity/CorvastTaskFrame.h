// Tasks for players who have another application on the same phone. Each task is an achievement of the game.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class CorvastTaskFrame : public FormBase, public Refreshable {
public:
    CorvastTaskFrame() : FormBase("CorvastTask.xml") {}
    static CorvastTaskFrame* Instance() { return single<CorvastTaskFrame>(); }

    void Refresh() override;
    // Called when that application reports that the current task is done.
    static void TaskCompleted();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
};
