// The game's screens without a running game: a window, the shipped layouts, touches, and frames that the test
// runs one by one.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class ScreenTest : public testing::Test {
protected:
    ScreenTest();
    ~ScreenTest() override;

    static void frames(int count = 1);  // runs frames, 30 for a second
    static void seconds(float time) { frames(int(time * 30 + 0.5f)); }
    static void tap(BaseFrame* screen, const std::string& control);
    static void tap(D_Control* control);
    // Touches, at points from the bottom left of the window. Only `tap` runs frames. `thumb`: number of the
    // finger, from 0.
    static void tap(engine::Point at);
    static void down(engine::Point at, int thumb = 0);
    static void move(engine::Point to);
    static void up(engine::Point at, int thumb = 0);
    // Null if the screen has no such control, or one of another type.
    template <class T>
    static T* control(BaseFrame* screen, const std::string& path) {
        return dynamic_cast<T*>(screen->layout()->GetControl(path));
    }
    static std::string textOf(BaseFrame* screen, const std::string& label);
    // `isShown`: the player sees the control. `isHidden`: he sees the part of the screen that it belongs to,
    // but not the control.
    static bool isShown(BaseFrame* screen, const std::string& path);
    static bool isHidden(BaseFrame* screen, const std::string& path);
};
