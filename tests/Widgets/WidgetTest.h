// A window that isn't displayed, with one frame, and functions for touches.
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/scene/Host.h"

class WidgetTest : public testing::Test {
protected:
    explicit WidgetTest(int width = 1024, int height = 768);
    // Also restores the language, which a test may have changed.
    ~WidgetTest() override;

    // Shows a layout from tests/Widgets/assets/ui.
    D_Frame* open(const std::string& layout);
    // A shown frame of the window's size, to add controls to.
    D_Frame* empty();
    // Priority for touches, as ordinary windows of the game have it.
    static constexpr int WindowPriority = -1;

    // Adds a control to the shown frame, or to an empty one if there is none.
    template <class T>
    T* append(T* control) {
        if (!m_frame) empty();
        m_frame->Append(control, "Control" + std::to_string(m_frame->GetRoot()->controls().size()));
        return control;
    }
    template <class T, class... Args>
    T* add(Args&&... args) {
        return append(makeControl<T>(std::forward<Args>(args)...));
    }
    // Creates a canvas that takes touches, for `append` or another canvas.
    static D_Canvas* touchable(engine::Rect place);

    static constexpr int FramesPerSecond = 30;
    static void frames(int count = 1) {
        for (int i = 0; i < count; ++i) engine::hostFrame(1.f / FramesPerSecond);
    }
    // Runs frames for a second: until nothing moves any more, and the next tap doesn't belong to the last
    // one.
    static void pause() { frames(FramesPerSecond); }

    // Touches. Points are counted from the bottom left of the window.
    void down(engine::Point at);
    void move(engine::Point to);
    void up(engine::Point at);
    void tap(engine::Point at);
    // Moves a finger in `steps` steps, one each frame.
    void drag(engine::Point from, engine::Point to, int steps = 10);
    static engine::Point middle(engine::Node* node);

    std::unique_ptr<D_Frame> m_frame;
    int m_height;  // height of the window

private:
    D_Frame* show(D_Frame* frame);
};

// Records the events of a control, by kind.
struct Events : engine::Ref {
    std::vector<int> seen;

    void listen(D_Control* control) {
        for (int kind = EvtTouchDown; kind <= EvtMovedOut; ++kind)
            control->AppendEvent(kind,
                                 engine::bind(this, [this, kind](D_Control*) { seen.push_back(kind); }));
    }
    int count(int kind) const { return int(std::ranges::count(seen, kind)); }
};
