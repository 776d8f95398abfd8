// A small window inside a window, or the menu of a row: bounces when it opens, and a tap beside it closes it.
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

// Like its neighbours, it does nothing until it is attached: news can come for a screen that was never open.
class InnerPop {
public:
    InnerPop() = default;
    ~InnerPop();
    InnerPop(const InnerPop&) = delete;
    InnerPop& operator=(const InnerPop&) = delete;

    // A window that opens anew has none, whatever was open when it closed.
    static void hideAll(const D_Canvas* window);
    // The one in front; false without any.
    static bool hideLast(const D_Canvas* window);

    // Both hidden at first. The shade, if there is one, takes all touches beside the pop-up, and the lists
    // below it rest; a "CloseImg" in the pop-up closes it, too.
    void attach(BaseFrame* frame, const std::string& canvas, const std::string& shade = {});
    void show();
    // Under a control of the same window, or above it where the window ends.
    void showBelow(const D_Control* control);
    void hide();
    bool isShown() const;
    D_Canvas* canvas() const { return m_canvas; }

private:
    void rest(D_Canvas* window);

    D_Canvas* m_canvas = nullptr;
    D_Control* m_shade = nullptr;
    const D_Canvas* m_window = nullptr;  // while it is shown
    std::vector<engine::Weak<D_Control>> m_resting;
};
