// The guardian whom a line-up of one folk brings along: his picture and level, and in a battle how full his
// rage is. Greyed while the player has none. The canvas holds ImgBkg and Info with Img, Num and, in battles,
// Pro.
#pragma once

#include <vector>

#include "Classes/UI/Base/Effects.h"
#include "Classes/Widgets/D_Control.h"

class Hero;

class GuardianPanel {
public:
    void attach(D_Control* canvas);  // once, in _initUI
    // `state` is the game state whose battle it is.
    void show(const std::vector<const Hero*>& heroes, int state);
    void setVisible(bool visible);

private:
    D_Control* shownInfo() const;  // null while he isn't there to be seen
    void setRage(int value);
    void calls();

    engine::Weak<D_Control> m_canvas;
    int m_effect = 0;  // of his folk
    Effects m_call;
};
