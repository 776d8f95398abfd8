// The main tasks, one after another. Only the partner's edition has an icon for them, and its own table: without
// one none is ever left, and the window only says so.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class MainTaskFrame : public FormBase, public Refreshable {
public:
    MainTaskFrame() : FormBase("MainTaskFrame.xml") {}
    static MainTaskFrame* Instance() { return single<MainTaskFrame>(); }

    void Show() override;
    // The server counts a task further.
    void Refresh() override;

protected:
    void _setText() override;
};
