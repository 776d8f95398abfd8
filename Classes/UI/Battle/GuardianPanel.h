// The guardian who joins a line-up: his picture and level, and in battles his rage. Grey while the player
// has none. The canvas contains ImgBkg and Info with Img, Num and, in battles, Pro.
#pragma once

#include <vector>

#include "Classes/UI/Base/Effects.h"
#include "Classes/Widgets/D_Control.h"

class Hero;

class GuardianPanel {
public:
    void attach(D_Control* canvas);  // once, in _initUI
    // `state` is the game state of the battle.
    void show(const std::vector<const Hero*>& heroes, int state);
    void setVisible(bool visible);

private:
    D_Control* shownInfo() const;  // null while the guardian isn't shown
    void setRage(int value);
    void calls();

    engine::Weak<D_Control> m_canvas;
    int m_effect = 0;  // the effect of his race
    Effects m_call;
};
