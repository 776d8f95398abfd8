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
    template <class T>
    static T* control(BaseFrame* screen, const std::string& path) {
        return dynamic_cast<T*>(screen->layout()->GetControl(path));
    }
    static std::string textOf(BaseFrame* screen, const std::string& label);
};
