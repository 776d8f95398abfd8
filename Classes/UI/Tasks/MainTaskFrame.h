// The main tasks, one after another. They belong to the partner's edition: here none is ever left, so the
// window closes as soon as it is opened.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class MainTaskFrame : public FormBase {
public:
    MainTaskFrame() : FormBase("MainTaskFrame.xml") {}
    static MainTaskFrame* Instance() { return single<MainTaskFrame>(); }

    void Show() override { Close(false); }
    // The server counts a task further.
    void taskChanged();

protected:
    void _setText() override;
};
