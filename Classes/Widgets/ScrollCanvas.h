// The base of controls whose content scrolls vertically.
#pragma once

#include "Classes/Widgets/D_Canvas.h"
#include "engine/views/ScrollView.h"

class ScrollCanvas : public D_Canvas {
public:
    ~ScrollCanvas() override;
    bool IsScrollable() const { return m_scrollable; }  // whether `ScrollStep` moves the content
    // Scrolls by the height of the view, towards the end or back.
    void ScrollStep(bool forward);

    void setVisible(bool visible) override;
    void onEnter() override;
    void onExit() override;

protected:
    // `type` is a `D_CtrlType`.
    ScrollCanvas(float width, float height, int type);
    // Shows the top of content of this size, and makes the view wide enough for it. `scrollable`: whether the
    // content can be pulled beyond its ends, and whether `ScrollStep` moves it.
    void showTop(engine::Size content, bool scrollable);

    engine::Ptr<engine::ScrollView> m_view;

private:
    bool m_scrollable = false;
};
