// Moves a layout's controls to where the other reading direction wants them.
#pragma once

#include <string>

class D_Frame;

class D_LayoutSwitch {
public:
    // Screens call it whenever they set their texts; it acts only when the frame stands in the other
    // direction.
    static void SwitchLayout(const std::string& file, D_Frame* frame);
};
