// A panel behind the far edge of the screen, the right one unless one reads towards the left, of which only a tab is
// seen until it slides in. Its layout holds "Panel" with "Panel.CanvasTip", the tab.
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
    virtual void slides(bool) {}  // in, or out again

private:
    float place() const;

    D_Canvas* m_panel = nullptr;
    bool m_expanded = false;
};
