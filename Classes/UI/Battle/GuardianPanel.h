// The guardian who joins a line-up: his picture and level, and in battles his rage (MP). Grey while the
// player has none. The canvas contains ImgBkg and Info with Img, Num and, in battles, Pro.
#pragma once

#include <vector>

#include "Classes/UI/Base/Effects.h"
#include "Classes/Widgets/D_Control.h"

class Hero;

class GuardianPanel {
public:
    void attach(D_Control* canvas);  // once, in _initUI; null if the layout has no such panel
    // Shows the guardian whom these heroes bring, if he may take part in the game state `state`.
    void show(const std::vector<const Hero*>& heroes, int state);
    void setVisible(bool visible);

private:
    D_Control* visibleInfo() const;  // null while the guardian isn't shown
    void setRage(int value);
    void showCall();  // called when the guardian acts in the battle

    engine::Weak<D_Control> m_canvas;
    int m_raceEffect = 0;  // is played on his picture when he acts
    Effects m_call;
};
