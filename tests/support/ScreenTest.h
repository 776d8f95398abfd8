// The game's screens without a running game: a window, the shipped layouts, touches, and frames that the test
// runs one by one.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class ScreenTest : public testing::Test {
protected:
    ScreenTest();
    ~ScreenTest() override;

    static constexpr int WindowWidth = 1024, WindowHeight = 768;
    static constexpr int FramesASecond = 30;
    static void frames(int count = 1);
    static void seconds(float time) { frames(int(time * FramesASecond + 0.5f)); }
    // Tap the middle of a control, once it no longer moves. The first function fails if the player can't
    // reach the control.
    static void tap(BaseFrame* screen, const std::string& path);
    static void tap(D_Control* control);
    // Touches, at points from the bottom left of the window. Only `tap` runs frames. `thumb`: number of the
    // finger, from 0.
    static void tap(engine::Point at);
    static void down(engine::Point at, int thumb = 0);
    static void move(engine::Point to);
    static void up(engine::Point at, int thumb = 0);
    // Returns a control of the screen; null if there is no control of this type at `path`.
    template <class T>
    static T* control(BaseFrame* screen, const std::string& path) {
        return dynamic_cast<T*>(screen->layout()->GetControl(path));
    }
    // Returns the text of a label. The test fails if the player doesn't see it.
    static std::string textOf(BaseFrame* screen, const std::string& path);
    // `isShown`: the player sees the control. `isHidden`: he sees the part of the screen that it belongs to,
    // but not the control.
    static bool isShown(BaseFrame* screen, const std::string& path);
    static bool isHidden(BaseFrame* screen, const std::string& path);
    // Returns whether a picture of this control is drawn paler than usual.
    static bool isPale(const engine::Node* control);
};
