// The main tasks. Only the partner's edition has an icon for them. As the game has no table of them, only a
// note opens: all of them are done.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class MainTaskFrame : public FormBase, public Refreshable {
public:
    MainTaskFrame() : FormBase("MainTaskFrame.xml") {}
    static MainTaskFrame* Instance() { return single<MainTaskFrame>(); }

    void Show() override;  // opens `GuideFrameMainTaskCompleted` in place of this window
    // Called when the progress of tasks has changed.
    void Refresh() override;

protected:
    void _setText() override;
};
