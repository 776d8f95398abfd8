// A panel beyond the right edge of the screen, in Arabic the left one. Only its tab is visible until it
// slides in. Its layout contains "Panel", and in it the tab, "CanvasTip".
#pragma once

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"

class EdgePanel : public BaseFrame, public SidePanel {
public:
    void DoExpand(bool open);
    bool IsExpanded() override { return m_expanded; }
    void Fold() override { DoExpand(false); }
    void Close(bool animated = false) override;
    void ScreenOffsetChanged(int left, int right) override;

protected:
    using BaseFrame::BaseFrame;
    void _initUI() override;
    void _initData() override;
    virtual void tipClick() { DoExpand(!m_expanded); }
    virtual void slides(bool) {}  // called when the panel slides in (true) or out

private:
    float place() const;

    D_Canvas* m_panel = nullptr;
    bool m_expanded = false;
};
