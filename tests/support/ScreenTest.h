// The game's screens without a game: a window, the shipped layouts, a finger and frames stepped by hand.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class ScreenTest : public testing::Test {
protected:
    ScreenTest();
    ~ScreenTest() override;

    static void frames(int count = 1);
    static void seconds(float time) { frames(int(time * 30 + 0.5f)); }
    static void tap(BaseFrame* screen, const std::string& control);
    static void tap(D_Control* control);
    // A thumb, at points from the bottom left of the window. No frame passes but in `tap`.
    static void tap(engine::Point at);
    static void down(engine::Point at, int thumb = 0);
    static void move(engine::Point to);
    static void up(engine::Point at, int thumb = 0);
    template <class T>
    static T* control(BaseFrame* screen, const std::string& path) {
        return dynamic_cast<T*>(screen->layout()->GetControl(path));
    }
    static std::string textOf(BaseFrame* screen, const std::string& label);
    // The player sees it; or he sees where it would be, and not the control.
    static bool isShown(BaseFrame* screen, const std::string& path);
    static bool isHidden(BaseFrame* screen, const std::string& path);
};
