// Layouts for languages that are read from left to right, and from right to left.
#pragma once

#include <string>

class D_Frame;

class D_LayoutSwitch {
public:
    // Creates a frame, laid out for the present language.
    static D_Frame* CreateFrame(const std::string& file);

    // After the player has chosen another language, moves the controls to their positions for its reading
    // direction. Screens call this whenever they set their texts; it does nothing if the direction is the
    // same.
    static void SwitchLayout(const std::string& file, D_Frame* frame);
};
