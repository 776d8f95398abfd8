// Layouts for readers from left to right and from right to left.
#pragma once

#include <string>

class D_Frame;

class D_LayoutSwitch {
public:
    // A new frame, laid out for the reader of today before anybody sees it.
    static D_Frame* CreateFrame(const std::string& file);

    // Moves the controls to where the other direction wants them, once the player has chosen another language.
    // Screens call it whenever they set their texts; it acts only when the frame stands in the other
    // direction.
    static void SwitchLayout(const std::string& file, D_Frame* frame);
};
