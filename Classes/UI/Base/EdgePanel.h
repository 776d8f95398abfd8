// A panel beyond the right edge of the screen, in Arabic the left one. Only its tab is visible until it
// slides in. Its layout contains "Panel", and in it the tab, "CanvasTip".
#pragma once

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"

class EdgePanel : public BaseFrame, public SidePanel {
public:
    void DoExpand(bool open);  // slides the panel in or out. If it slides in, other panels and menus fold.
    bool IsExpanded() override { return m_expanded; }
    void Fold() override { DoExpand(false); }
    void Close(bool animated = false) override;
    void ScreenOffsetChanged(int left, int right) override;

protected:
    using BaseFrame::BaseFrame;
    void _initUI() override;
    void _initData() override;
    virtual void tipClick() { DoExpand(!m_expanded); }  // called for a tap on the tab
    virtual void slides(bool /*in*/) {}                 // called when the panel begins to slide in or out

private:
    float place() const;  // the panel's X position, open or closed as `m_expanded` says

    D_Canvas* m_panel = nullptr;
    bool m_expanded = false;
};
