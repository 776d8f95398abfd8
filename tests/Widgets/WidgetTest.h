// A window that isn't displayed, with one frame, and functions for touches.
#pragma once

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/scene/Host.h"

class WidgetTest : public testing::Test {
protected:
    explicit WidgetTest(int width = 1024, int height = 768);
    ~WidgetTest() override;

    // Shows a layout from tests/Widgets/assets/ui.
    D_Frame* open(const std::string& layout);
    // A shown frame of the window's size, to add controls to.
    D_Frame* empty();

    static void frames(int count = 1) {
        for (int i = 0; i < count; ++i) engine::hostFrame(1 / 30.f);
    }
    // Points are counted from the bottom left of the window.
    void down(engine::Point at);
    void move(engine::Point to);
    void up(engine::Point at);
    void tap(engine::Point at);
    void drag(engine::Point from, engine::Point to, int steps = 10);
    static engine::Point middle(engine::Node* node);

    std::unique_ptr<D_Frame> m_frame;
    int m_height;
};

// Records the events of a control, by kind.
struct Events : engine::Ref {
    std::vector<int> seen;

    void listen(D_Control* control) {
        for (int kind = EvtTouchDown; kind <= EvtMovedOut; ++kind)
            control->AppendEvent(kind,
                                 engine::bind(this, [this, kind](D_Control*) { seen.push_back(kind); }));
    }
    int count(int kind) const { return int(std::count(seen.begin(), seen.end(), kind)); }
};
