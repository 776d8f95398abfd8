// On phones of one maker its own application sends players here, for tasks that are achievements of the game.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class CorvastTaskFrame : public FormBase, public Refreshable {
public:
    CorvastTaskFrame() : FormBase("CorvastTask.xml") {}
    static CorvastTaskFrame* Instance() { return single<CorvastTaskFrame>(); }

    void Refresh() override;
    // The application has seen that it is done.
    static void TaskCompleted();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
};
