// A small window inside a window, or the menu of a row: bounces when it opens, and a tap on its shade closes
// it.
//
//     m_buy.attach(this, "BuyCanvas", "BuyShade");
//     m_buy.show();
//     m_menu.attach(this, "MenuCanvas", "MenuShade");
//     m_menu.showBelow(row);
#pragma once

#include <string>
#include <vector>

#include "engine/base/Ref.h"

class BaseFrame;
class D_Canvas;
class D_Control;

// Before `attach`, all calls do nothing: messages can arrive for a screen that was never open.
class InnerPop {
public:
    InnerPop() = default;
    ~InnerPop();
    InnerPop(const InnerPop&) = delete;
    InnerPop& operator=(const InnerPop&) = delete;

    // Hides the pop-ups of a window. `BaseFrame::Show` calls it.
    static void hideAll(const D_Canvas* window);
    // Hides the front pop-up of a window; false if there is none.
    static bool hideLast(const D_Canvas* window);

    // Hides the pop-up and its shade at first. The shade, if there is one, takes all touches beside the
    // pop-up, and the lists below it are disabled. A "CloseImg" in the pop-up closes it, too. A pop-up without
    // one is also closed by a tap between its buttons, unless its canvas has `Touch="1"` in the layout.
    void attach(BaseFrame* frame, const std::string& canvas, const std::string& shade = {});
    void show();
    // Shows the pop-up below a control of the same window, or above it if there is no space.
    void showBelow(const D_Control* control);
    void hide();
    bool isShown() const;
    D_Canvas* canvas() const { return m_canvas; }

private:
    void disableLists(D_Canvas* window);

    D_Canvas* m_canvas = nullptr;
    D_Control* m_shade = nullptr;
    const D_Canvas* m_window = nullptr;  // null while the pop-up is hidden
    std::vector<engine::Weak<D_Control>> m_disabledLists;
};
